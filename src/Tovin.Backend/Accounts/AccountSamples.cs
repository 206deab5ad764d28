namespace Tovin.Backend;

/// <summary>The sample people. Léa is the one whose data is complete.</summary>
static class AccountSamples
{
    private const string Password = "bienvenue";

    /// <summary>Those whose picture lies in the folder, under their pseudo.</summary>
    private static readonly string[] Pictured = ["lea", "hugo", "ines", "camille", "nadia", "paul", "samir", "julie", "theo"];

    private static readonly string[] Classmates =
    [
        "Adèle Fontaine", "Amine Benali", "Anaïs Girard", "Baptiste Leroy", "Chloé Marchand", "Clément Robin", "Élise Caron",
        "Farid Mansour", "Gabriel Dumas", "Jade Lefort", "Karim Saidi", "Lina Brunet", "Louis Charpentier", "Maël Guérin",
        "Manon Picard", "Nina Rousseau", "Océane Millet", "Rayan Toumi", "Sacha Vidal", "Zoé Aubry",
    ];

    public static async Task AddAsync(Samples samples)
    {
        var hash = Passwords.Hash(Password); // one for all: the password is no secret
        Account[] people =
        [
            Lea(samples),
            new() { Pseudo = "hugo", FirstName = "Hugo", LastName = "Bernard", CanTalk = "Open", Emotion = "Happy;Fit" },
            new() { Pseudo = "ines", FirstName = "Inès", LastName = "Faure", CanTalk = "WrittenOnly", Emotion = "Neutral;Tired" },
            new() { Pseudo = "camille", FirstName = "Camille", LastName = "Roux", Roles = [Role.Teacher] },
            new() { Pseudo = "nadia", FirstName = "Nadia", LastName = "Lambert", Roles = [Role.Staff], CanTalk = "Open" },
            new() { Pseudo = "paul", FirstName = "Paul", LastName = "Moreau" },
            new() { Pseudo = "samir", FirstName = "Samir", LastName = "Haddad" },
            new() { Pseudo = "julie", FirstName = "Julie", LastName = "Perrin" },
            new() { Pseudo = "theo", FirstName = "Théo", LastName = "Garnier" },
            new() { Pseudo = "admin", FirstName = "Alix", LastName = "Martin", Roles = [Role.Staff, Role.Developer], IsAdmin = true },
            new() { Pseudo = "demo", FirstName = "Dominique", LastName = "Petit", IsDemo = true },
            new() { Pseudo = "nouveau", FirstName = "Noé", LastName = "Lemoine" },
            .. Classmates.Select(Classmate),
        ];
        foreach (var account in people)
        {
            account.Email = account.PseudoKey + "@example.org";
            account.EmailConfirmed = true;
            account.PasswordHash = hash;
            account.IsSample = true;
            account.CreatedAt = samples.Now.AddDays(-400);
            account.FirstSignInAt = account.Pseudo == "nouveau" ? null : account.CreatedAt;
        }
        samples.Db.Accounts.AddRange(people);
        await samples.Db.SaveChangesAsync();

        foreach (var account in Pictured.Select(samples.Account))
        {
            account.AvatarUrl = await samples.SaveFileAsync(account.Pseudo + ".jpg", account);
            account.AvatarUpdatedAt = samples.Now;
        }
        await InviteAsync(samples);
    }

    private static Account Lea(Samples samples)
    {
        var place = samples.Db.Establishments.Local.First();
        return new()
        {
            Pseudo = "lea",
            FirstName = "Léa",
            LastName = "Moreau",
            BirthDate = samples.Today.AddYears(-20).AddDays(-75),
            Gender = "she",
            University = place.Name,
            Formation = "Licence de psychologie, 2e année",
            Hobbies = "Piscine, photo, romans policiers",
            Emotion = "Happy;Tired",
            CanTalk = "Open",
            Phone = "+33639980112",
            SmsConsent = true,
            EstablishmentId = place.Id,
            CampusIds = [place.Campuses[0].Id],
            Widgets = ["ToDoLists", "TimeTimer", "MyInfos", "CampusInfos", "MyEnergy", "MyGarden", "ActivityReport", "MyAmbiances"],
        };
    }

    private static Account Classmate(string name)
    {
        var (first, last) = (name.Split(' ')[0], name.Split(' ')[1]);
        return new() { Pseudo = PlainLetters(first) + "." + PlainLetters(last), FirstName = first, LastName = last };
    }

    private static string PlainLetters(string name) =>
        string.Concat(name.Normalize(System.Text.NormalizationForm.FormD).Where(char.IsAsciiLetter)).ToLowerInvariant();

    /// <summary>For the screen on which invited people make their account.</summary>
    private static async Task InviteAsync(Samples samples)
    {
        const string Token = "INVITATION";
        samples.Db.Invitations.Add(new Invitation
        {
            TokenHash = Secret.Hash(Token),
            Email = "manon@example.org",
            FirstName = "Manon",
            LastName = "Delorme",
            EndsAt = samples.Now.AddYears(1),
        });
        await samples.Db.SaveChangesAsync();
        await samples.Outbox.SendAsync(new Mail(
            "invitation",
            "manon@example.org",
            "Tu es invitée à rejoindre Tovin",
            $"Ouvre Tovin, choisis « J’ai une invitation » et entre ce code : {Token}"));
    }
}
