using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A person with all that the profile, the energy budget and the sign-in need.</summary>
[Index(nameof(Email), IsUnique = true)]
[Index(nameof(PseudoKey), IsUnique = true)]
[Index(nameof(GoogleId), IsUnique = true)]
sealed class Account
{
    private string _pseudo = "";

    public int Id { get; set; }

    /// <summary>In lower case.</summary>
    public string Email { get; set; } = "";

    public bool EmailConfirmed { get; set; }

    /// <summary>Null for people who only ever came with Google.</summary>
    public string? PasswordHash { get; set; }

    public string? GoogleId { get; set; }

    public DateTime CreatedAt { get; set; }

    public DateTime? FirstSignInAt { get; set; }

    /// <summary>Hidden since then; a sign-in takes it back for 30 days.</summary>
    public DateTime? DeletedAt { get; set; }

    /// <summary>An invented person, whose password everybody knows: signs in from the same computer only.</summary>
    public bool IsSample { get; set; }

    public bool IsDemo { get; set; }

    public bool IsAdmin { get; set; }

    public List<string> Roles { get; set; } = [Role.Student];

    public bool IsDeveloper => Roles.Contains(Role.Developer);

    public string Pseudo
    {
        get => _pseudo;
        set => (_pseudo, PseudoKey) = (value, Key(value));
    }

    /// <summary>Two pseudos that differ in letter case only are one.</summary>
    public string PseudoKey { get; private set; } = "";

    public string FirstName { get; set; } = "";

    public string LastName { get; set; } = "";

    /// <summary>How others see the person.</summary>
    public string DisplayName => NameOf(FirstName, LastName, Pseudo);

    public DateOnly? BirthDate { get; set; }

    public string Gender { get; set; } = "";

    public string University { get; set; } = "";

    public string Formation { get; set; } = "";

    public string Hobbies { get; set; } = "";

    /// <summary>Names of emotions, joined with a semicolon.</summary>
    public string Emotion { get; set; } = "";

    public string Calendar { get; set; } = "";

    public string CanTalk { get; set; } = "None";

    public string? AvatarUrl { get; set; }

    public DateTime? AvatarUpdatedAt { get; set; }

    public int EnergyMaxPerDay { get; set; } = 20;

    public int EnergyMaxPerEvent { get; set; } = 8;

    public int EnergyThresholdPerDay { get; set; } = 5;

    public int EnergyThresholdPerWeek { get; set; } = 35;

    public bool EnergyInAgenda { get; set; } = true;

    public int PauseRemindersPerDay { get; set; } = 3;

    public int? EstablishmentId { get; set; }

    public List<int> CampusIds { get; set; } = [];

    /// <summary>In E.164 form.</summary>
    public string? Phone { get; set; }

    public bool SmsConsent { get; set; }

    /// <summary>The IANA name of the time zone from which the program reported last, for what the server does by itself.</summary>
    public string? ZoneId { get; set; }

    /// <summary>Visible home widgets; null until they are first set.</summary>
    public List<string>? Widgets { get; set; }

    /// <summary>The answers of the first questionnaire, as they came.</summary>
    public string? Onboarding { get; set; }

    /// <summary>The form in which mail addresses and pseudos are compared.</summary>
    public static string Key(string text) => text.Trim().Replace('\uFFFE', '\uFFFD').Normalize().ToLowerInvariant(); // U+FFFE has no normal form

    public static string NameOf(string first, string last, string pseudo) => $"{first} {last}".Trim() is { Length: > 0 } name ? name : pseudo;
}

static class Role
{
    public const string Student = "student";
    public const string Teacher = "teacher";
    public const string Staff = "staff";
    public const string Developer = "developer";
}

partial class Database
{
    public DbSet<Account> Accounts => Set<Account>();
}
