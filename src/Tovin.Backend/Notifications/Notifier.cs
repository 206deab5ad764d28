using System.Text.Json;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>
/// Tells users things: a row in their list and a push to their devices, in the caller's transaction.
/// It takes the same few commands for one person as for a thousand.
/// </summary>
sealed class Notifier(Database db, PushChannels channels, TimeProvider time)
{
    private const int KeptRows = 200;
    private const int KeptPushes = 100;
    private static readonly TimeSpan PushLife = TimeSpan.FromDays(7);

    public async Task TellAsync(Notice notice, params IEnumerable<int> accountIds)
    {
        var (accounts, now) = (JsonSerializer.Serialize(accountIds), time.GetUtcNow().UtcDateTime);
        if (notice.OnlyUntil is null)
            await ListAsync(notice, accounts, now);
        await PushAsync(notice, accounts, now);
        channels.Wake();
    }

    /// <summary>
    /// Takes somebody's name and words out of what others were told. Their alerts stay as long as the account can come back:
    /// who calls for help and then leaves is the last to be overlooked.
    /// </summary>
    public async Task ForgetAsync(Account account)
    {
        var id = $"{account.Id}";
        await db.Database.ExecuteSqlAsync($"""
            DELETE FROM Notifications WHERE MessageId IN (SELECT Id FROM Messages WHERE AccountId = {account.Id})
                OR Data ->> 'relationship_id' IN (SELECT CAST(Id AS TEXT) FROM Relationships WHERE FromId = {account.Id}) OR Data ->> 'user_id' = {id}
            """);
        await db.Database.ExecuteSqlAsync($"""
            DELETE FROM WaitingPushes WHERE Frame ->> 'message_id' IN (SELECT CAST(Id AS TEXT) FROM Messages WHERE AccountId = {account.Id})
                OR Frame ->> 'relationship_id' IN (SELECT CAST(Id AS TEXT) FROM Relationships WHERE FromId = {account.Id}) OR Frame ->> 'user_id' = {id}
            """);
    }

    private async Task ListAsync(Notice notice, string accounts, DateTime now)
    {
        await db.Database.ExecuteSqlAsync($"""
            INSERT INTO Notifications (AccountId, Kind, Title, Body, Data, ConversationId, MessageId, CreatedAt, IsRead)
            SELECT value, {notice.Kind}, {notice.Title}, {notice.Body}, {JsonSerializer.Serialize(notice.Ids)},
                {notice.Message?.ConversationId}, {notice.Message?.Id}, {now}, 0
            FROM json_each({accounts}) WHERE true
            ON CONFLICT (AccountId, ConversationId) DO UPDATE SET Title = excluded.Title, Body = excluded.Body, Data = excluded.Data,
                MessageId = excluded.MessageId, CreatedAt = excluded.CreatedAt, IsRead = 0
            """);
        await db.Database.ExecuteSqlAsync($"""
            DELETE FROM Notifications WHERE Id IN (
                SELECT old.Id FROM json_each({accounts}) account CROSS JOIN Notifications old WHERE old.Id IN (
                    SELECT Id FROM Notifications WHERE AccountId = account.value ORDER BY CreatedAt DESC, Id DESC LIMIT -1 OFFSET {KeptRows}))
            """);
    }

    /// <summary>The time goes along with what may wait for days: it must not look new then.</summary>
    private async Task PushAsync(Notice notice, string accounts, DateTime now)
    {
        var (frame, endsAt) = (new Dictionary<string, string>(notice.Ids), notice.OnlyUntil ?? now + PushLife);
        (frame["kind"], frame["title"], frame["body"]) = (notice.Kind, notice.Title, notice.Body);
        if (notice.OnlyUntil is null)
            frame["sent_at"] = $"{now:s}Z";
        await db.Database.ExecuteSqlAsync($"""
            INSERT INTO WaitingPushes (AccountId, DeviceId, IsUrgent, EndsAt, Frame)
            SELECT device.AccountId, device.Id, {notice.IsUrgent}, {endsAt}, json_patch({JsonSerializer.Serialize(frame)}, json_object('notification_id', (
                SELECT CAST(max(Id) AS TEXT) FROM Notifications
                WHERE {notice.OnlyUntil is null} AND AccountId = device.AccountId AND ConversationId IS {notice.Message?.ConversationId})))
            FROM PushDevices device WHERE device.Enabled AND device.AccountId IN (SELECT value FROM json_each({accounts}))
            """);
        await db.Database.ExecuteSqlAsync($"""
            DELETE FROM WaitingPushes WHERE Id IN (
                SELECT old.Id FROM PushDevices device CROSS JOIN WaitingPushes old
                WHERE device.AccountId IN (SELECT value FROM json_each({accounts})) AND old.Id IN (
                    SELECT Id FROM WaitingPushes WHERE DeviceId = device.Id ORDER BY IsUrgent DESC, Id DESC LIMIT -1 OFFSET {KeptPushes}))
            """);
    }
}
