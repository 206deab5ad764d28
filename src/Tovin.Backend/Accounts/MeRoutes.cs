using System.Globalization;
using System.Text.Json;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>What signed-in users see and change of their own account.</summary>
static class MeRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/me", GetAsync);
        routes.MapPatch("/api/me", ChooseEstablishmentAsync).InOneTransaction();
        routes.MapPost("/api/profile", SaveProfileAsync).InOneTransaction(); // nobody takes the pseudo in between
        routes.MapPost("/api/media/avatar", SaveAvatarAsync).TakesFile(Limits.AvatarBytes).InOneTransaction(beginsLater: true);
        routes.MapPut("/api/me/onboarding", SaveOnboarding).InOneTransaction();
        routes.MapDelete("/api/account", DeleteAsync).InOneTransaction();
    }

    internal sealed record EstablishmentRequest(Optional<int?> EstablishmentId = default, List<int>? CampusIds = null);

    /// <summary>The program sends all keys; null leaves a value.</summary>
    internal sealed record ProfileRequest(
        string? Pseudo = null,
        string? Firstname = null,
        string? Lastname = null,
        string? Birthdate = null,
        string? Gender = null,
        string? University = null,
        string? Formation = null,
        string? Hobbies = null,
        string? Emotion = null,
        string? Calendar = null,
        string? CanTalk = null);

    internal sealed record AddressAnswer(string Url);

    internal sealed record OnboardingRequest(
        int Version,
        int? ScaleMin = null,
        int? ScaleMax = null,
        Dictionary<string, int>? Scales = null,
        List<string>? Wishes = null,
        bool Skipped = false);

    private static Task<UserAnswer> GetAsync(Caller caller, Accounts accounts) => accounts.DescribeAsync(caller.Account);

    private static async Task<UserAnswer> ChooseEstablishmentAsync(EstablishmentRequest request, Caller caller, Accounts accounts, Database db)
    {
        var account = caller.Account;
        var chosen = request.EstablishmentId.Or(account.EstablishmentId);
        var campuses = request.CampusIds ?? (chosen == account.EstablishmentId ? account.CampusIds : []);
        if (chosen is not null && !await db.Establishments.AnyAsync(place => place.Id == chosen))
            throw Failure.NotFound("Cet établissement n’existe pas.");
        if (await db.Campuses.CountAsync(campus => campus.EstablishmentId == chosen && campuses.Contains(campus.Id)) != campuses.Distinct().Count())
            throw Failure.Invalid("Ce campus n’est pas de cet établissement.");
        account.EstablishmentId = chosen;
        account.CampusIds = [.. campuses.Distinct()];
        return await accounts.DescribeAsync(account);
    }

    private static async Task<NoContent> SaveProfileAsync(ProfileRequest request, Caller caller, Accounts accounts)
    {
        var account = caller.Account;
        if (request.Pseudo is { } pseudo)
            await accounts.SetPseudoAsync(account, pseudo);
        account.FirstName = request.Firstname.AtMost(Limits.Name) ?? account.FirstName;
        account.LastName = request.Lastname.AtMost(Limits.Name) ?? account.LastName;
        account.BirthDate = request.Birthdate is { } date ? ReadBirthDate(date) : account.BirthDate;
        account.Gender = request.Gender.AtMost(Limits.Name) ?? account.Gender;
        account.University = request.University.AtMost(Limits.Name) ?? account.University;
        account.Formation = request.Formation.AtMost(Limits.Name) ?? account.Formation;
        account.Hobbies = request.Hobbies.AtMost(Limits.Notes) ?? account.Hobbies;
        account.Emotion = request.Emotion.AtMost(Limits.Name) ?? account.Emotion;
        account.Calendar = request.Calendar.AtMost(Limits.Notes) ?? account.Calendar;
        account.CanTalk = request.CanTalk is null or "None" or "Open" or "Close" or "WrittenOnly" ? request.CanTalk ?? account.CanTalk : throw Failure.Invalid();
        return TypedResults.NoContent();
    }

    /// <summary>A moment in the clock of the device, of which the day counts. The year 1 stands for a date not given.</summary>
    private static DateOnly? ReadBirthDate(string text) =>
        text.Length >= 10 && DateOnly.TryParseExact(text[..10], "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out var date)
            ? date.Year > 1 ? date : null
            : throw Failure.Invalid("Cette date de naissance n’est pas valable.");

    private static async Task<AddressAnswer> SaveAvatarAsync(HttpRequest request, Caller caller, MediaStore media, Database db, TimeProvider time)
    {
        var avatar = (await request.ReadUploadAsync(Limits.AvatarBytes)).Files["avatar"] ?? throw Failure.Invalid("Il faut une image.");
        await using var upload = avatar.OpenReadStream();
        var picture = await Pictures.RedrawAsync(upload, maxSide: 1024, caller, request.HttpContext.RequestAborted);
        var url = await media.SaveAsync(picture, "avatar.jpg", caller.Id);

        var account = caller.Account;
        await db.BeginInTurnAsync();
        await db.Entry(account).ReloadAsync(); // another picture may have come meanwhile
        await media.DeleteAsync(account.AvatarUrl);
        account.AvatarUrl = url;
        // The program knows a new picture by this time, which travels to the second.
        account.AvatarUpdatedAt = new[] { time.GetUtcNow().UtcDateTime, account.AvatarUpdatedAt?.AddSeconds(1) }.Max();
        return new(url);
    }

    private static NoContent SaveOnboarding(OnboardingRequest request, Caller caller)
    {
        if (request.Version != 1 || (!request.Skipped && request.Scales is null))
            throw Failure.Invalid();
        caller.Account.Onboarding = JsonSerializer.Serialize(request, Json.Options);
        return TypedResults.NoContent();
    }

    /// <summary>Signing in again takes the deletion back for 30 days. Then <see cref="Housekeeping"/> erases the account.</summary>
    private static async Task<NoContent> DeleteAsync(Caller caller, Sessions sessions, Departure departure, Database db, TimeProvider time)
    {
        await departure.TellOthersAsync(caller.Account);
        caller.Account.DeletedAt = time.GetUtcNow().UtcDateTime;
        await db.SaveChangesAsync();
        await db.PassOnGroupsAsync();
        await sessions.EndAllAsync(caller.Account);
        return TypedResults.NoContent();
    }
}
