using System.Text.Json.Serialization;

namespace Tovin.Backend;

/// <summary>An open session. A renewal leaves <c>user</c> out, so that it puts no older values back into open screens.</summary>
sealed record SignInAnswer(
    string Token,
    string RefreshToken,
    int TokenTtlSeconds,
    [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] UserAnswer? User = null,
    bool AccountRecovered = false,
    bool FirstLogin = false,
    bool NewAccount = false);

sealed record UserAnswer(
    int Id,
    string Email,
    ProfileAnswer Profile,
    AvatarAnswer Avatar,
    EnergySettings EnergySettings,
    EstablishmentAnswer? Establishment,
    IReadOnlyList<string> GlobalRoles,
    bool IsAdmin,
    bool IsDeveloper,
    string? Phone,
    bool PhoneVerified,
    bool SmsConsent)
{
    public static UserAnswer Of(Account account, Establishment? establishment) => new(
        account.Id,
        account.Email,
        ProfileAnswer.Of(account),
        new(account.AvatarUpdatedAt, account.AvatarUrl),
        EnergySettings.Of(account),
        establishment is null ? null : EstablishmentAnswer.Of(establishment, account.CampusIds),
        account.Roles,
        account.IsAdmin,
        account.IsDeveloper,
        account.Phone,
        account.Phone is not null,
        account.SmsConsent);
}

sealed record ProfileAnswer(
    string Pseudo,
    string Firstname,
    string Lastname,
    DateOnly? Birthdate,
    string? AvatarUrl,
    string Gender,
    string University,
    string Formation,
    string Hobbies,
    string Emotion,
    string Calendar,
    string CanTalk)
{
    public static ProfileAnswer Of(Account account) => new(
        account.Pseudo,
        account.FirstName,
        account.LastName,
        account.BirthDate,
        account.AvatarUrl,
        account.Gender,
        account.University,
        account.Formation,
        account.Hobbies,
        account.Emotion,
        account.Calendar,
        account.CanTalk);
}

sealed record AvatarAnswer(DateTime? UpdatedAt, string? Url);
