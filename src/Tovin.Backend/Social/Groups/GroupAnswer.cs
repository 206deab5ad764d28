using System.Text.Json;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A group as one of its members sees it.</summary>
sealed record GroupAnswer(
    int Id,
    string Name,
    string Type,
    int? EstablishmentId,
    int CreatedBy,
    JsonElement? Metadata,
    DateTime CreatedAt,
    DateTime UpdatedAt,
    int MemberCount,
    int? ResponsibleTeacherId,
    string? ResponsibleTeacherName,
    int ConversationId)
{
    /// <summary>The groups of these seats, by id.</summary>
    public static Task<PageAnswer<GroupAnswer>> ReadAsync(Database db, IQueryable<Member> seats, PageRequest page) => (
        from seat in seats.AsNoTracking()
        let row = seat.Conversation.Group!
        from peer in db.Accounts.Where(account => account.Id == seat.PeerId).DefaultIfEmpty()
        from teacher in db.Accounts.Where(account => account.Id == row.TeacherId).DefaultIfEmpty()
        select new { Group = row, peer, teacher, seat.ConversationId, Count = db.Members.Count(member => member.ConversationId == seat.ConversationId) })
        .OrderBy(found => found.Group.Id)
        .ToPageAsync(page, found => new GroupAnswer(
            found.Group.Id,
            found.peer?.DisplayName ?? found.Group.Name,
            found.Group.Type,
            found.Group.EstablishmentId,
            found.Group.CreatedBy,
            found.Group.Metadata is { } metadata ? JsonElement.Parse(metadata) : null,
            found.Group.CreatedAt,
            found.Group.UpdatedAt,
            found.Count,
            found.teacher?.Id,
            found.teacher?.DisplayName,
            found.ConversationId));
}
