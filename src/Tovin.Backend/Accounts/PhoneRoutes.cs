using System.Globalization;
using System.Security.Cryptography;
using System.Text.RegularExpressions;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The last code sent to a number that an account wants to use.</summary>
[Index(nameof(AccountId), IsUnique = true)]
sealed class PhoneCode : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Phone { get; set; } = "";

    public string CodeHash { get; set; } = "";

    public int Tries { get; set; }

    public DateTime EndsAt { get; set; }
}

partial class Database
{
    public DbSet<PhoneCode> PhoneCodes => Set<PhoneCode>();
}

/// <summary>The phone number, proved with a code, and the leave to write to it.</summary>
static partial class PhoneRoutes
{
    public const int MaxTries = 5;

    public static readonly TimeSpan CodeLife = TimeSpan.FromMinutes(30);

    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapPost("/api/me/phone", SendCodeAsync).InOneTransaction();
        routes.MapPost("/api/me/phone/verify", VerifyAsync).InOneTransaction();
        routes.MapPut("/api/me/sms-consent", SaveConsent).InOneTransaction();
    }

    internal sealed record PhoneRequest(string Phone);

    internal sealed record PhoneAnswer(string ToMasked);

    internal sealed record CodeRequest(string Code);

    internal sealed record CodeAnswer(bool Verified);

    internal sealed record ConsentRequest(bool Enabled);

    public static bool IsMobile(string phone) => E164().IsMatch(phone) && !FrenchLandline().IsMatch(phone);

    public static string CreateCode() => RandomNumberGenerator.GetInt32(1_000_000).ToString("000000", CultureInfo.InvariantCulture);

    [GeneratedRegex(@"^\+[1-9][0-9]{7,14}\z")]
    private static partial Regex E164();

    [GeneratedRegex(@"^\+33(?![67])")]
    private static partial Regex FrenchLandline();

    private static async Task<PhoneAnswer> SendCodeAsync(
        PhoneRequest request, Caller caller, Database db, OutboxFolder outbox, RateLimits limits, TimeProvider time)
    {
        var phone = request.Phone;
        if (!E164().IsMatch(phone))
            throw Failure.Invalid("Ce numéro de téléphone n’est pas valable.");
        if (FrenchLandline().IsMatch(phone))
            throw Failure.Conflict("Ce numéro ne reçoit pas de SMS.");
        if (!limits.TryTake(RateLimit.PhoneCodes, caller.Account.Email))
            throw Failure.TooMany();

        var code = CreateCode();
        await db.PhoneCodes.Of(caller).ExecuteDeleteAsync();
        db.PhoneCodes.Add(new PhoneCode { AccountId = caller.Id, Phone = phone, CodeHash = Secret.Hash(code), EndsAt = time.GetUtcNow().UtcDateTime + CodeLife });
        await db.SaveChangesAsync();
        await outbox.SendSmsAsync("code", phone, $"Ton code Tovin : {code}. Il est valable 30 minutes.");
        return new("…" + phone[^2..]);
    }

    private static async Task<CodeAnswer> VerifyAsync(CodeRequest request, Caller caller, Database db, TimeProvider time)
    {
        var now = time.GetUtcNow().UtcDateTime;
        if (await db.PhoneCodes.Of(caller).FirstOrDefaultAsync(sent => sent.EndsAt > now) is not { } sent)
            return new(false);
        // Counted by the database before the code is looked at, so that tries at the same moment count too.
        if (await db.PhoneCodes.Where(row => row.Id == sent.Id && row.Tries < MaxTries).ExecuteUpdateAsync(set => set.SetProperty(row => row.Tries, row => row.Tries + 1)) == 0)
            throw Failure.TooMany();
        if (sent.CodeHash != Secret.Hash(request.Code))
            return new(false);
        caller.Account.Phone = sent.Phone;
        db.PhoneCodes.Remove(sent);
        return new(true);
    }

    private static NoContent SaveConsent(ConsentRequest request, Caller caller)
    {
        caller.Account.SmsConsent = request.Enabled;
        return TypedResults.NoContent();
    }
}
