/*
 * Builds the tables and indexes that an empty database starts with, and takes them down again. Up
 * creates a table before those whose foreign keys point at it, then adds the indexes; Down drops
 * the pointing tables first, and each index goes with its table. EarlyDatabase.ReadAsync migrates
 * to exactly this step, by the name of the class, and then copies an older file's rows into these
 * tables, so names and nullability here steer that copy. A database that has recorded this
 * migration does not run it again: a change of the schema needs a migration of its own.
 */
using System;
using Microsoft.EntityFrameworkCore.Migrations;

#nullable disable

namespace Tovin.Backend.Data.Migrations
{
    /// <inheritdoc />
    public partial class First : Migration
    {
        /// <inheritdoc />
        protected override void Up(MigrationBuilder migrationBuilder)
        {
            // Autoincrement makes SQLite keep the highest number given so far in sqlite_sequence
            // and not hand it out again, which a plain integer key does not promise.
            // DatabaseFile.NumberAccountsAsync builds on that: after two lost databases it writes
            // 2 * 1,000,000 there, and the first account becomes 2,000,001. It writes nothing once
            // sqlite_sequence has a row for Accounts, so it has to run before the first account is
            // stored, and it needs the name of this table as it stands.
            migrationBuilder.CreateTable(
                name: "Accounts",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    Email = table.Column<string>(type: "TEXT", nullable: false),
                    EmailConfirmed = table.Column<bool>(type: "INTEGER", nullable: false),
                    PasswordHash = table.Column<string>(type: "TEXT", nullable: true),
                    GoogleId = table.Column<string>(type: "TEXT", nullable: true),
                    CreatedAt = table.Column<DateTime>(type: "TEXT", nullable: false),
                    FirstSignInAt = table.Column<DateTime>(type: "TEXT", nullable: true),
                    DeletedAt = table.Column<DateTime>(type: "TEXT", nullable: true),
                    IsSample = table.Column<bool>(type: "INTEGER", nullable: false),
                    IsDemo = table.Column<bool>(type: "INTEGER", nullable: false),
                    IsAdmin = table.Column<bool>(type: "INTEGER", nullable: false),
                    Roles = table.Column<string>(type: "TEXT", nullable: false),
                    Pseudo = table.Column<string>(type: "TEXT", nullable: false),
                    PseudoKey = table.Column<string>(type: "TEXT", nullable: false),
                    FirstName = table.Column<string>(type: "TEXT", nullable: false),
                    LastName = table.Column<string>(type: "TEXT", nullable: false),
                    BirthDate = table.Column<DateOnly>(type: "TEXT", nullable: true),
                    Gender = table.Column<string>(type: "TEXT", nullable: false),
                    University = table.Column<string>(type: "TEXT", nullable: false),
                    Formation = table.Column<string>(type: "TEXT", nullable: false),
                    Hobbies = table.Column<string>(type: "TEXT", nullable: false),
                    Emotion = table.Column<string>(type: "TEXT", nullable: false),
                    Calendar = table.Column<string>(type: "TEXT", nullable: false),
                    CanTalk = table.Column<string>(type: "TEXT", nullable: false),
                    AvatarUrl = table.Column<string>(type: "TEXT", nullable: true),
                    AvatarUpdatedAt = table.Column<DateTime>(type: "TEXT", nullable: true),
                    EnergyMaxPerDay = table.Column<int>(type: "INTEGER", nullable: false),
                    EnergyMaxPerEvent = table.Column<int>(type: "INTEGER", nullable: false),
                    EnergyThresholdPerDay = table.Column<int>(type: "INTEGER", nullable: false),
                    EnergyThresholdPerWeek = table.Column<int>(type: "INTEGER", nullable: false),
                    EnergyInAgenda = table.Column<bool>(type: "INTEGER", nullable: false),
                    PauseRemindersPerDay = table.Column<int>(type: "INTEGER", nullable: false),
                    EstablishmentId = table.Column<int>(type: "INTEGER", nullable: true),
                    CampusIds = table.Column<string>(type: "TEXT", nullable: false),
                    Phone = table.Column<string>(type: "TEXT", nullable: true),
                    SmsConsent = table.Column<bool>(type: "INTEGER", nullable: false),
                    Widgets = table.Column<string>(type: "TEXT", nullable: true),
                    Onboarding = table.Column<string>(type: "TEXT", nullable: true)
                },
                constraints: table =>
                {
                    // An INTEGER primary key is the rowid of the table itself, so it needs no
                    // index of its own. Rows that EarlyDatabase copies bring their old numbers
                    // along, and the counter of SQLite follows the highest of them; the copy can
                    // therefore leave sqlite_sequence out.
                    table.PrimaryKey("PK_Accounts", x => x.Id);
                });

            // Has no parent and can stand among the first tables. Campuses and
            // EstablishmentDocuments hang on it by cascading keys. The EstablishmentId of
            // Accounts, Groups and Documents is a bare number instead: it stays in those rows when
            // the establishment is deleted.
            migrationBuilder.CreateTable(
                name: "Establishments",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    Name = table.Column<string>(type: "TEXT", nullable: false),
                    Slug = table.Column<string>(type: "TEXT", nullable: false),
                    City = table.Column<string>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    // Deleting one row here reaches far. Its campuses go, with them their
                    // subjects, then the courses of these, and with the courses their enrolments
                    // and conversations, all within the one statement.
                    table.PrimaryKey("PK_Establishments", x => x.Id);
                });

            // EstablishmentId, CreatedBy and TeacherId have no foreign keys, so SQLite accepts
            // numbers without a row behind them, and no deleted account takes a group along.
            // DatabaseTurns.DeleteOwnedAsync goes by the keys that point at Account and has none
            // to follow here.
            migrationBuilder.CreateTable(
                name: "Groups",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    Name = table.Column<string>(type: "TEXT", nullable: false),
                    Type = table.Column<string>(type: "TEXT", nullable: false),
                    EstablishmentId = table.Column<int>(type: "INTEGER", nullable: true),
                    CreatedBy = table.Column<int>(type: "INTEGER", nullable: false),
                    Metadata = table.Column<string>(type: "TEXT", nullable: true),
                    TeacherId = table.Column<int>(type: "INTEGER", nullable: true),
                    CreatedAt = table.Column<DateTime>(type: "TEXT", nullable: false),
                    UpdatedAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    // Conversations.GroupId points at this key and cascades: a deleted group takes
                    // its conversation with it, and with that the members, messages and
                    // notifications of the conversation.
                    table.PrimaryKey("PK_Groups", x => x.Id);
                });

            // No key binds an invitation to an account, so the deletion of an account does not
            // touch this table. EndsAt has no effect of its own either: SQLite keeps a row past
            // that time until some statement deletes it, and whoever looks one up has to compare
            // the time.
            migrationBuilder.CreateTable(
                name: "Invitations",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    TokenHash = table.Column<string>(type: "TEXT", nullable: false),
                    Email = table.Column<string>(type: "TEXT", nullable: false),
                    FirstName = table.Column<string>(type: "TEXT", nullable: false),
                    LastName = table.Column<string>(type: "TEXT", nullable: false),
                    EndsAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Invitations", x => x.Id);
                });

            // The key is a text, so there is no number that SQLite could give: whoever adds a row
            // brings a Key that is not taken yet. AccountId is optional and has no foreign key.
            // The row therefore stays when its account is deleted, and nothing in the database
            // clears it away.
            migrationBuilder.CreateTable(
                name: "MediaFiles",
                columns: table => new
                {
                    Key = table.Column<string>(type: "TEXT", nullable: false),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: true),
                    Name = table.Column<string>(type: "TEXT", nullable: false),
                    ContentType = table.Column<string>(type: "TEXT", nullable: false),
                    OpensInBrowser = table.Column<bool>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    // Unlike the integer keys, a text key gets an index beside the table. It
                    // compares byte by byte, so two keys that differ in nothing but upper and
                    // lower case are two rows.
                    table.PrimaryKey("PK_MediaFiles", x => x.Key);
                });

            // ReporterId, ReportedId and MessageId are numbers without foreign keys, and
            // MessageContent is held in the row itself. A report thus keeps all that it says when
            // rows of other tables are deleted; a join from it has to reckon with finding nobody.
            migrationBuilder.CreateTable(
                name: "Reports",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    ReporterId = table.Column<int>(type: "INTEGER", nullable: false),
                    ReportedId = table.Column<int>(type: "INTEGER", nullable: false),
                    Reason = table.Column<string>(type: "TEXT", nullable: false),
                    MessageId = table.Column<int>(type: "INTEGER", nullable: true),
                    MessageContent = table.Column<string>(type: "TEXT", nullable: true),
                    CreatedAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Reports", x => x.Id);
                });

            // Each column is required. Where the table of an early database lacks one,
            // EarlyDatabase.FirstValue makes a new object of the entity class and takes the value
            // that it has there. For that the class must be creatable without arguments, and a
            // required column must not be null in a fresh object, else the copy of the table
            // fails.
            migrationBuilder.CreateTable(
                name: "UsefulApps",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    Theme = table.Column<string>(type: "TEXT", nullable: false),
                    Name = table.Column<string>(type: "TEXT", nullable: false),
                    DescriptionFr = table.Column<string>(type: "TEXT", nullable: false),
                    DescriptionEn = table.Column<string>(type: "TEXT", nullable: false),
                    IconUrl = table.Column<string>(type: "TEXT", nullable: false),
                    Url = table.Column<string>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_UsefulApps", x => x.Id);
                });

            // Needs Accounts to stand already. SessionId has no foreign key: deleting a session
            // leaves the tokens that carry its number, and they stay until code removes them or
            // their account is deleted.
            migrationBuilder.CreateTable(
                name: "AccessTokens",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    SessionId = table.Column<int>(type: "INTEGER", nullable: false),
                    Hash = table.Column<string>(type: "TEXT", nullable: false),
                    EndsAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_AccessTokens", x => x.Id);
                    // The key is written into CREATE TABLE because SQLite cannot add one to a
                    // column that exists; to change it later, Entity Framework has to build the
                    // table anew and copy its rows. SQLite checks such keys just on connections
                    // where foreign_keys is on. EarlyDatabase turns that off for its copy, as rows
                    // may come before their parents, and on again afterwards.
                    table.ForeignKey(
                        name: "FK_AccessTokens_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // What ReferentIds holds is one text to SQLite. No key checks what it names, and
            // deleting something that it names leaves the text unchanged, so a reader has to cope
            // with names that lead nowhere. NULL is refused: a row without any referents still
            // needs a text.
            migrationBuilder.CreateTable(
                name: "AlertDefaults",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Type = table.Column<string>(type: "TEXT", nullable: false),
                    ReferentIds = table.Column<string>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    // The Id plays no part in what may exist twice. That is settled by the unique
                    // index over AccountId and Type, so a changed default is an update of the row
                    // that is there and not a second one.
                    table.PrimaryKey("PK_AlertDefaults", x => x.Id);
                    table.ForeignKey(
                        name: "FK_AlertDefaults_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // By the counting of DatabaseTurns.DepthOf this table has depth 1. AlertRecipient has
            // no key to Accounts, so DeleteOwnedAsync does not visit it; its rows leave by the
            // cascade from here, on top of the 1,000 alerts that one turn deletes.
            migrationBuilder.CreateTable(
                name: "Alerts",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Type = table.Column<string>(type: "TEXT", nullable: false),
                    Title = table.Column<string>(type: "TEXT", nullable: false),
                    CreatedAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Alerts", x => x.Id);
                    table.ForeignKey(
                        name: "FK_Alerts_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Two keys of Ambiances lead here, ImageId and SoundId. SQLite checks that the asset
            // exists, but it compares neither its Kind nor its AccountId with the ambiance, so
            // whoever writes an ambiance has to look at both.
            migrationBuilder.CreateTable(
                name: "AmbianceAssets",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Kind = table.Column<string>(type: "TEXT", nullable: false),
                    Title = table.Column<string>(type: "TEXT", nullable: false),
                    Url = table.Column<string>(type: "TEXT", nullable: false),
                    Mime = table.Column<string>(type: "TEXT", nullable: false),
                    Width = table.Column<int>(type: "INTEGER", nullable: true),
                    Height = table.Column<int>(type: "INTEGER", nullable: true),
                    CreatedAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_AmbianceAssets", x => x.Id);
                    table.ForeignKey(
                        name: "FK_AmbianceAssets_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // The root of all that a calendar brings: series and events cascade from a source, and
            // reminders from those in turn. NextSyncAt may be NULL, and a comparison with NULL is
            // not true in SQL. A query for the sources whose NextSyncAt lies before some moment
            // thus passes over those that have none.
            migrationBuilder.CreateTable(
                name: "CalendarSources",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Provider = table.Column<string>(type: "TEXT", nullable: false),
                    DisplayName = table.Column<string>(type: "TEXT", nullable: false),
                    Url = table.Column<string>(type: "TEXT", nullable: false),
                    Enabled = table.Column<bool>(type: "INTEGER", nullable: false),
                    DisabledReason = table.Column<string>(type: "TEXT", nullable: true),
                    Color = table.Column<string>(type: "TEXT", nullable: true),
                    LastSyncedAt = table.Column<DateTime>(type: "TEXT", nullable: true),
                    NextSyncAt = table.Column<DateTime>(type: "TEXT", nullable: true),
                    LastEffectiveUrl = table.Column<string>(type: "TEXT", nullable: true),
                    LastError = table.Column<string>(type: "TEXT", nullable: true),
                    FirstFailedAt = table.Column<DateTime>(type: "TEXT", nullable: true),
                    FailedTries = table.Column<int>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_CalendarSources", x => x.Id);
                    table.ForeignKey(
                        name: "FK_CalendarSources_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // The column Order bears a word of the SQL language. Entity Framework quotes the names
            // that it writes, and EarlyDatabase.CopyRows puts them into brackets. SQL written by
            // hand must do the same, since ORDER BY Order is a syntax error.
            migrationBuilder.CreateTable(
                name: "Categories",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Filed = table.Column<int>(type: "INTEGER", nullable: false),
                    Kind = table.Column<string>(type: "TEXT", nullable: false),
                    Name = table.Column<string>(type: "TEXT", nullable: false),
                    Order = table.Column<int>(type: "INTEGER", nullable: false),
                    Color = table.Column<string>(type: "TEXT", nullable: true),
                    ShowBadge = table.Column<bool>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Categories", x => x.Id);
                    table.ForeignKey(
                        name: "FK_Categories_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // FirstDay and LastDay are days without a clock time. As text they have the year
            // first, then month and day with leading zeros, so that the order of the texts is the
            // order of the days and a range can be compared in SQL. ClosedAt is optional, and the
            // row stays when it is set.
            migrationBuilder.CreateTable(
                name: "CompanionSessions",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    FirstDay = table.Column<DateOnly>(type: "TEXT", nullable: false),
                    LastDay = table.Column<DateOnly>(type: "TEXT", nullable: false),
                    Prefs = table.Column<string>(type: "TEXT", nullable: false),
                    Figures = table.Column<string>(type: "TEXT", nullable: false),
                    Turns = table.Column<int>(type: "INTEGER", nullable: false),
                    CreatedAt = table.Column<DateTime>(type: "TEXT", nullable: false),
                    UpdatedAt = table.Column<DateTime>(type: "TEXT", nullable: false),
                    ClosedAt = table.Column<DateTime>(type: "TEXT", nullable: true)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_CompanionSessions", x => x.Id);
                    table.ForeignKey(
                        name: "FK_CompanionSessions_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // The unique index on AccountId allows at most one row for an account, and nothing in
            // the database creates that row together with the account. A reader must therefore be
            // ready for an account that has none.
            migrationBuilder.CreateTable(
                name: "CompanionSettings",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Prefs = table.Column<string>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_CompanionSettings", x => x.Id);
                    table.ForeignKey(
                        name: "FK_CompanionSettings_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // MediaUrl, ExternalUrl and TextContent may all be NULL, and no check ties them
            // together: a document with none of them or with several is accepted. CampusId and
            // EstablishmentId have no foreign keys, so a document also outlives the campus that it
            // names. It ends with its account.
            migrationBuilder.CreateTable(
                name: "Documents",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Name = table.Column<string>(type: "TEXT", nullable: false),
                    Description = table.Column<string>(type: "TEXT", nullable: false),
                    Context = table.Column<string>(type: "TEXT", nullable: false),
                    MediaUrl = table.Column<string>(type: "TEXT", nullable: true),
                    MediaMime = table.Column<string>(type: "TEXT", nullable: true),
                    ExternalUrl = table.Column<string>(type: "TEXT", nullable: true),
                    PreviewImageUrl = table.Column<string>(type: "TEXT", nullable: true),
                    PreviewTitle = table.Column<string>(type: "TEXT", nullable: true),
                    PreviewDescription = table.Column<string>(type: "TEXT", nullable: true),
                    TextContent = table.Column<string>(type: "TEXT", nullable: true),
                    CampusId = table.Column<int>(type: "INTEGER", nullable: true),
                    EstablishmentId = table.Column<int>(type: "INTEGER", nullable: true),
                    UpdatedAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Documents", x => x.Id);
                    table.ForeignKey(
                        name: "FK_Documents_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Weights is one text that SQLite stores without looking into it. A change of its
            // inner form needs no new column, but no migration converts the rows that exist by
            // itself: the code that reads them must still understand the old form, or they have to
            // be rewritten.
            migrationBuilder.CreateTable(
                name: "Gardens",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Enabled = table.Column<bool>(type: "INTEGER", nullable: false),
                    Weights = table.Column<string>(type: "TEXT", nullable: false),
                    WindowDays = table.Column<int>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Gardens", x => x.Id);
                    table.ForeignKey(
                        name: "FK_Gardens_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Of its columns, Hash is unique while AccountId and Page are not. An account can thus
            // have several links for the same page at once, and a new one does not push out those
            // from before.
            migrationBuilder.CreateTable(
                name: "MailLinks",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Page = table.Column<string>(type: "TEXT", nullable: false),
                    Hash = table.Column<string>(type: "TEXT", nullable: false),
                    EndsAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_MailLinks", x => x.Id);
                    table.ForeignKey(
                        name: "FK_MailLinks_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Enabled has three states: 1, 0 and NULL. SQL keeps the last apart from both others,
            // so WHERE Enabled = 0 does not find a row in which nothing is chosen. That an account
            // has no row for a Type at all is a fourth case.
            migrationBuilder.CreateTable(
                name: "NotificationChoices",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Type = table.Column<string>(type: "TEXT", nullable: false),
                    Enabled = table.Column<bool>(type: "INTEGER", nullable: true),
                    Time = table.Column<string>(type: "TEXT", nullable: true)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_NotificationChoices", x => x.Id);
                    table.ForeignKey(
                        name: "FK_NotificationChoices_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Nothing makes Label unique, not even within one account; rows with the same text
            // differ by their Id. The Type of Alerts and AlertDefaults is text without a key to
            // this table, so deleting a row here leaves it as it is in both.
            migrationBuilder.CreateTable(
                name: "OwnAlertTypes",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Label = table.Column<string>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_OwnAlertTypes", x => x.Id);
                    table.ForeignKey(
                        name: "FK_OwnAlertTypes_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Two unique indexes belong to this table: an account has at most one feed, and a Key
            // leads to at most one account. A new Key therefore replaces the old one in the same
            // row, or the old row is deleted first; a second row for the account is refused.
            migrationBuilder.CreateTable(
                name: "PersonalFeeds",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Key = table.Column<string>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_PersonalFeeds", x => x.Id);
                    table.ForeignKey(
                        name: "FK_PersonalFeeds_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // One row for an account, by its unique index, so a further code cannot stand beside
            // the last one. Tries lies in the same row: when the row is overwritten and not
            // replaced, the count goes on from where it was unless it is set as well.
            migrationBuilder.CreateTable(
                name: "PhoneCodes",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Phone = table.Column<string>(type: "TEXT", nullable: false),
                    CodeHash = table.Column<string>(type: "TEXT", nullable: false),
                    Tries = table.Column<int>(type: "INTEGER", nullable: false),
                    EndsAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_PhoneCodes", x => x.Id);
                    table.ForeignKey(
                        name: "FK_PhoneCodes_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // DeviceId is unique in the whole table and not just within an account. When the same
            // device turns up under a second account, its row has to change its AccountId or be
            // deleted before a new one is added. SessionId is a bare number, and deleting a
            // session does not remove the device.
            migrationBuilder.CreateTable(
                name: "PushDevices",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    SessionId = table.Column<int>(type: "INTEGER", nullable: false),
                    DeviceId = table.Column<string>(type: "TEXT", nullable: false),
                    TokenHash = table.Column<string>(type: "TEXT", nullable: false),
                    Enabled = table.Column<bool>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_PushDevices", x => x.Id);
                    table.ForeignKey(
                        name: "FK_PushDevices_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // CodeHash and CodeEndsAt may be NULL, CodeTries may not: the count is a number even
            // where there is no code, and can be raised without a look at NULL. There are two ends
            // to compare, EndsAt, which each row has, and CodeEndsAt, which goes with the optional
            // columns.
            migrationBuilder.CreateTable(
                name: "ReferentInvites",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Name = table.Column<string>(type: "TEXT", nullable: false),
                    Email = table.Column<string>(type: "TEXT", nullable: false),
                    ReferentType = table.Column<string>(type: "TEXT", nullable: false),
                    Status = table.Column<string>(type: "TEXT", nullable: false),
                    TokenHash = table.Column<string>(type: "TEXT", nullable: false),
                    EndsAt = table.Column<DateTime>(type: "TEXT", nullable: false),
                    Phone = table.Column<string>(type: "TEXT", nullable: true),
                    CodeHash = table.Column<string>(type: "TEXT", nullable: true),
                    CodeTries = table.Column<int>(type: "INTEGER", nullable: false),
                    CodeEndsAt = table.Column<DateTime>(type: "TEXT", nullable: true)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_ReferentInvites", x => x.Id);
                    table.ForeignKey(
                        name: "FK_ReferentInvites_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // There is no AccountId here but two keys to Accounts. The row ends as soon as either
            // of the two accounts is deleted. DeleteOwnedAsync loops over foreign keys and not
            // over tables, so that it comes by twice, once for FromId and once for ToId.
            migrationBuilder.CreateTable(
                name: "Relationships",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    FromId = table.Column<int>(type: "INTEGER", nullable: false),
                    ToId = table.Column<int>(type: "INTEGER", nullable: false),
                    Type = table.Column<string>(type: "TEXT", nullable: false),
                    Status = table.Column<string>(type: "TEXT", nullable: false),
                    IsAssigned = table.Column<bool>(type: "INTEGER", nullable: false),
                    CreatedAt = table.Column<DateTime>(type: "TEXT", nullable: false),
                    UpdatedAt = table.Column<DateTime>(type: "TEXT", nullable: false),
                    RespondedAt = table.Column<DateTime>(type: "TEXT", nullable: true)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Relationships", x => x.Id);
                    // Deleting a relationship, from this side or the other, also removes its rows
                    // in Filing, which cascade from here. Filing has no key to Accounts and is
                    // reached in no other way than over its two parents.
                    table.ForeignKey(
                        name: "FK_Relationships_Accounts_FromId",
                        column: x => x.FromId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    // The same account may stand in FromId and ToId as far as SQLite is concerned,
                    // for no check compares the two. Both columns are required, so a relationship
                    // with one end missing cannot be stored.
                    table.ForeignKey(
                        name: "FK_Relationships_Accounts_ToId",
                        column: x => x.ToId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // EventId has no foreign key, so the row outlasts the event and goes with the account.
            // As CalendarEvents does not reuse its numbers, a row that is left over cannot be
            // taken for one of a later event. Start is a time as text here, while
            // CalendarEvents.Start is a whole number: SQL cannot compare the two without a
            // conversion.
            migrationBuilder.CreateTable(
                name: "SentReminders",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    EventId = table.Column<int>(type: "INTEGER", nullable: false),
                    Start = table.Column<DateTime>(type: "TEXT", nullable: false),
                    OffsetMinutes = table.Column<int>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_SentReminders", x => x.Id);
                    table.ForeignKey(
                        name: "FK_SentReminders_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // EndedAt lets a session end while its row stays. No foreign key of this migration
            // points here, although AccessTokens and PushDevices have a SessionId as well. The
            // SessionId of CompanionMessages and Syntheses is something else: it belongs to
            // CompanionSessions.
            migrationBuilder.CreateTable(
                name: "Sessions",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    RefreshHash = table.Column<string>(type: "TEXT", nullable: false),
                    UsedAt = table.Column<DateTime>(type: "TEXT", nullable: false),
                    EndedAt = table.Column<DateTime>(type: "TEXT", nullable: true)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Sessions", x => x.Id);
                    table.ForeignKey(
                        name: "FK_Sessions_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Not to be confused with Categories. Tags.CategoryId points here, Filing.CategoryId
            // points there, and the two count their numbers separately, so that 5 may well exist
            // in both. Joined with the wrong one of them, a query finds rows that have nothing to
            // do with each other.
            migrationBuilder.CreateTable(
                name: "TagCategories",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Name = table.Column<string>(type: "TEXT", nullable: false),
                    Description = table.Column<string>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_TagCategories", x => x.Id);
                    table.ForeignKey(
                        name: "FK_TagCategories_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // EventId is optional and has no foreign key. Deleting an event leaves its number in
            // the list, and an inner join with CalendarEvents then drops the list from the result;
            // a left join keeps it. Position has no unique index, so lists may share a value, for
            // instance halfway through a reordering that writes row by row.
            migrationBuilder.CreateTable(
                name: "TodoLists",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Title = table.Column<string>(type: "TEXT", nullable: false),
                    Description = table.Column<string>(type: "TEXT", nullable: true),
                    EventId = table.Column<int>(type: "INTEGER", nullable: true),
                    Position = table.Column<int>(type: "INTEGER", nullable: false),
                    IsImportant = table.Column<bool>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_TodoLists", x => x.Id);
                    table.ForeignKey(
                        name: "FK_TodoLists_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            migrationBuilder.CreateTable(
                name: "TodoTemplates",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Title = table.Column<string>(type: "TEXT", nullable: false),
                    Description = table.Column<string>(type: "TEXT", nullable: true),
                    IsImportant = table.Column<bool>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_TodoTemplates", x => x.Id);
                    table.ForeignKey(
                        name: "FK_TodoTemplates_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // OccurredAt is stored as text with the year first and without a zone. The order of
            // such texts is the order of the moments as long as all of them are UTC, which
            // Database.UtcConverter takes for granted when it marks each time that it reads. A
            // time of another zone would be stored without complaint and sort in the wrong place.
            migrationBuilder.CreateTable(
                name: "UsageEvents",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Type = table.Column<string>(type: "TEXT", nullable: false),
                    Data = table.Column<string>(type: "TEXT", nullable: false),
                    OccurredAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_UsageEvents", x => x.Id);
                    table.ForeignKey(
                        name: "FK_UsageEvents_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Has no flag and no time, so the presence of a row is all that it can say about an
            // account and an Indicator. To undo it means to delete the row.
            migrationBuilder.CreateTable(
                name: "WithdrawnConsents",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Indicator = table.Column<string>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_WithdrawnConsents", x => x.Id);
                    table.ForeignKey(
                        name: "FK_WithdrawnConsents_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // The first step of a chain: Establishments has depth 0 by DepthOf, Campuses 1,
            // Subject 2 and Courses 3. Enrolments and Conversations hang on courses and come out
            // at 4. Accounts.CampusIds is text without a key, so a deleted campus stays named
            // there.
            migrationBuilder.CreateTable(
                name: "Campuses",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    EstablishmentId = table.Column<int>(type: "INTEGER", nullable: false),
                    Name = table.Column<string>(type: "TEXT", nullable: false),
                    City = table.Column<string>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Campuses", x => x.Id);
                    table.ForeignKey(
                        name: "FK_Campuses_Establishments_EstablishmentId",
                        column: x => x.EstablishmentId,
                        principalTable: "Establishments",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // EstablishmentId is a foreign key and CampusId is not. Deleting the establishment
            // removes the document; deleting the campus leaves it, with a number that has no row
            // any more. Nor does SQLite check that the campus belongs to the establishment of the
            // document.
            migrationBuilder.CreateTable(
                name: "EstablishmentDocuments",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    EstablishmentId = table.Column<int>(type: "INTEGER", nullable: false),
                    CampusId = table.Column<int>(type: "INTEGER", nullable: true),
                    Position = table.Column<int>(type: "INTEGER", nullable: false),
                    Title = table.Column<string>(type: "TEXT", nullable: false),
                    Description = table.Column<string>(type: "TEXT", nullable: false),
                    ExternalUrl = table.Column<string>(type: "TEXT", nullable: true),
                    FileUrl = table.Column<string>(type: "TEXT", nullable: true),
                    ImageUrl = table.Column<string>(type: "TEXT", nullable: true),
                    TextContent = table.Column<string>(type: "TEXT", nullable: true),
                    CreatedAt = table.Column<DateTime>(type: "TEXT", nullable: false),
                    UpdatedAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_EstablishmentDocuments", x => x.Id);
                    table.ForeignKey(
                        name: "FK_EstablishmentDocuments_Establishments_EstablishmentId",
                        column: x => x.EstablishmentId,
                        principalTable: "Establishments",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // ReferentId is text and has no key, so it is not checked against any table. Name and
            // Channel are held in the row, which can thus still be shown when nothing answers to
            // ReferentId any more. There is no AccountId: whose row it is can be learned from the
            // alert alone.
            migrationBuilder.CreateTable(
                name: "AlertRecipient",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AlertId = table.Column<int>(type: "INTEGER", nullable: false),
                    ReferentId = table.Column<string>(type: "TEXT", nullable: false),
                    Name = table.Column<string>(type: "TEXT", nullable: false),
                    Channel = table.Column<string>(type: "TEXT", nullable: false),
                    Delivered = table.Column<bool>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_AlertRecipient", x => x.Id);
                    table.ForeignKey(
                        name: "FK_AlertRecipient_Alerts_AlertId",
                        column: x => x.AlertId,
                        principalTable: "Alerts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Has depth 2, one more than AmbianceAssets. That difference is needed and not just
            // tidy, since the two keys to the assets do not cascade.
            migrationBuilder.CreateTable(
                name: "Ambiances",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Title = table.Column<string>(type: "TEXT", nullable: false),
                    ImageId = table.Column<int>(type: "INTEGER", nullable: true),
                    SoundId = table.Column<int>(type: "INTEGER", nullable: true),
                    CreatedAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Ambiances", x => x.Id);
                    table.ForeignKey(
                        name: "FK_Ambiances_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    // Without onDelete the key means NO ACTION: SQLite refuses to delete an asset
                    // while an ambiance points at it. DeleteOwnedAsync gets along with that since
                    // it takes depth 2 before depth 1, ambiances before assets. Deleting the
                    // account itself works too, because SQLite checks such a key at the end of the
                    // statement, when the cascades have removed both.
                    table.ForeignKey(
                        name: "FK_Ambiances_AmbianceAssets_ImageId",
                        column: x => x.ImageId,
                        principalTable: "AmbianceAssets",
                        principalColumn: "Id");
                    // Image and sound are bound separately, and a NULL is not checked at all, so
                    // an ambiance may have the one without the other. To delete an asset that is
                    // in use, set the column to NULL or delete the ambiance first.
                    table.ForeignKey(
                        name: "FK_Ambiances_AmbianceAssets_SoundId",
                        column: x => x.SoundId,
                        principalTable: "AmbianceAssets",
                        principalColumn: "Id");
                });

            // Length is a TimeSpan held as text. One day reads 1.00:00:00 and ten hours read
            // 10:00:00, and as texts the day comes first, because a full stop sorts before a
            // digit. Lengths must therefore be compared in C# and not in SQL. FirstDay and Time
            // name a day and a clock time without a zone.
            migrationBuilder.CreateTable(
                name: "CalendarSeries",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    SourceId = table.Column<int>(type: "INTEGER", nullable: false),
                    ExternalId = table.Column<string>(type: "TEXT", nullable: true),
                    Title = table.Column<string>(type: "TEXT", nullable: false),
                    Location = table.Column<string>(type: "TEXT", nullable: false),
                    Description = table.Column<string>(type: "TEXT", nullable: false),
                    FirstDay = table.Column<DateOnly>(type: "TEXT", nullable: false),
                    Time = table.Column<TimeOnly>(type: "TEXT", nullable: false),
                    Length = table.Column<TimeSpan>(type: "TEXT", nullable: false),
                    AllDay = table.Column<bool>(type: "INTEGER", nullable: false),
                    Rule = table.Column<string>(type: "TEXT", nullable: false),
                    LastDay = table.Column<DateOnly>(type: "TEXT", nullable: true),
                    RowsFrom = table.Column<DateOnly>(type: "TEXT", nullable: true),
                    RowsTo = table.Column<DateOnly>(type: "TEXT", nullable: true)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_CalendarSeries", x => x.Id);
                    // The account is stored here although the source has one too. OwnedRows.Of can
                    // thus filter the rows without a join, and DeleteOwnedAsync can find them by
                    // themselves. SQLite does not check that both name the same account; whoever
                    // adds a series has to take it from the source.
                    table.ForeignKey(
                        name: "FK_CalendarSeries_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    // Deleting a source deletes its series and, over them, events and reminders.
                    // An import that replaces the source row instead of updating it would
                    // therefore lose all that people have attached to its events.
                    table.ForeignKey(
                        name: "FK_CalendarSeries_CalendarSources_SourceId",
                        column: x => x.SourceId,
                        principalTable: "CalendarSources",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Kind is a number here, while AmbianceAssets, Categories and Notifications hold
            // theirs as text. The rows keep the number that was written, so the values that the
            // code gives to its kinds must not change their meaning while there are rows.
            migrationBuilder.CreateTable(
                name: "CompanionMessages",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    SessionId = table.Column<int>(type: "INTEGER", nullable: false),
                    Kind = table.Column<int>(type: "INTEGER", nullable: false),
                    Content = table.Column<string>(type: "TEXT", nullable: false),
                    Action = table.Column<string>(type: "TEXT", nullable: true),
                    CreatedAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_CompanionMessages", x => x.Id);
                    table.ForeignKey(
                        name: "FK_CompanionMessages_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    // By its depth of 2 this table is emptied before CompanionSessions with its 1.
                    // If the sessions went first, each would take all its messages along within
                    // the same statement, however many there are.
                    table.ForeignKey(
                        name: "FK_CompanionMessages_CompanionSessions_SessionId",
                        column: x => x.SessionId,
                        principalTable: "CompanionSessions",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // A session can have several rows here, told apart by Version. Title, PeriodLabel,
            // Body and Lists are all required and lie in each row, so every version is complete
            // and can be read without the others.
            migrationBuilder.CreateTable(
                name: "Syntheses",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    SessionId = table.Column<int>(type: "INTEGER", nullable: false),
                    Version = table.Column<int>(type: "INTEGER", nullable: false),
                    Title = table.Column<string>(type: "TEXT", nullable: false),
                    PeriodLabel = table.Column<string>(type: "TEXT", nullable: false),
                    Body = table.Column<string>(type: "TEXT", nullable: false),
                    Lists = table.Column<string>(type: "TEXT", nullable: false),
                    CreatedAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Syntheses", x => x.Id);
                    table.ForeignKey(
                        name: "FK_Syntheses_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    table.ForeignKey(
                        name: "FK_Syntheses_CompanionSessions_SessionId",
                        column: x => x.SessionId,
                        principalTable: "CompanionSessions",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // DeviceId is the number of a row in PushDevices, its Id, and not the text column of
            // that table that is called DeviceId as well. EndsAt does not remove anything by
            // itself: a push past its time waits on until it is deleted.
            migrationBuilder.CreateTable(
                name: "WaitingPushes",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    DeviceId = table.Column<int>(type: "INTEGER", nullable: false),
                    Frame = table.Column<string>(type: "TEXT", nullable: false),
                    IsUrgent = table.Column<bool>(type: "INTEGER", nullable: false),
                    EndsAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_WaitingPushes", x => x.Id);
                    table.ForeignKey(
                        name: "FK_WaitingPushes_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    // When a device is deleted, all that waits for it goes too. If a device is
                    // deleted and added again with the same text, it has a new Id, and the pushes
                    // of its old row are gone.
                    table.ForeignKey(
                        name: "FK_WaitingPushes_PushDevices_DeviceId",
                        column: x => x.DeviceId,
                        principalTable: "PushDevices",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Links relationships and categories, many to many, and has neither an Id nor an
            // AccountId. It cannot be an IOwned, so the filters of OwnedRows do not apply to it:
            // whether a caller may see or change a row has to be asked of the relationship or the
            // category. SQLite does not check that both belong to the same account.
            migrationBuilder.CreateTable(
                name: "Filing",
                columns: table => new
                {
                    RelationshipId = table.Column<int>(type: "INTEGER", nullable: false),
                    CategoryId = table.Column<int>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    // The pair is the key, so that a relationship is filed at most once in the
                    // same category. The index of the key begins with RelationshipId and helps to
                    // find the categories of a relationship; for the other direction there is an
                    // index on CategoryId.
                    table.PrimaryKey("PK_Filing", x => new { x.RelationshipId, x.CategoryId });
                    // Deleting a category removes the filing and leaves the relationship. Likewise
                    // a deleted relationship does not touch the category: the cascade runs from
                    // the parents to this table and not through it.
                    table.ForeignKey(
                        name: "FK_Filing_Categories_CategoryId",
                        column: x => x.CategoryId,
                        principalTable: "Categories",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    table.ForeignKey(
                        name: "FK_Filing_Relationships_RelationshipId",
                        column: x => x.RelationshipId,
                        principalTable: "Relationships",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Deleting a tag category takes its tags along. CalendarEvents and SeriesLayer have a
            // column Tags too, but it is text without a key: what it holds stays as it is when a
            // tag is deleted or renamed here.
            migrationBuilder.CreateTable(
                name: "Tags",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    CategoryId = table.Column<int>(type: "INTEGER", nullable: false),
                    Label = table.Column<string>(type: "TEXT", nullable: false),
                    Color = table.Column<string>(type: "TEXT", nullable: false),
                    Energy = table.Column<int>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Tags", x => x.Id);
                    table.ForeignKey(
                        name: "FK_Tags_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    table.ForeignKey(
                        name: "FK_Tags_TagCategories_CategoryId",
                        column: x => x.CategoryId,
                        principalTable: "TagCategories",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // There is no flag beside DoneAt, so NULL or a time is all that tells whether an item
            // is done. An item has no AccountId; its owner is that of the list, which must be
            // checked first, and with an account its items go by way of the list.
            migrationBuilder.CreateTable(
                name: "TodoItems",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    TodoListId = table.Column<int>(type: "INTEGER", nullable: false),
                    DoneAt = table.Column<DateTime>(type: "TEXT", nullable: true),
                    Title = table.Column<string>(type: "TEXT", nullable: false),
                    Notes = table.Column<string>(type: "TEXT", nullable: true),
                    Position = table.Column<int>(type: "INTEGER", nullable: false),
                    IsImportant = table.Column<bool>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_TodoItems", x => x.Id);
                    table.ForeignKey(
                        name: "FK_TodoItems_TodoLists_TodoListId",
                        column: x => x.TodoListId,
                        principalTable: "TodoLists",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            migrationBuilder.CreateTable(
                name: "TodoTemplateItems",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    TodoTemplateId = table.Column<int>(type: "INTEGER", nullable: false),
                    Title = table.Column<string>(type: "TEXT", nullable: false),
                    Notes = table.Column<string>(type: "TEXT", nullable: true),
                    Position = table.Column<int>(type: "INTEGER", nullable: false),
                    IsImportant = table.Column<bool>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_TodoTemplateItems", x => x.Id);
                    table.ForeignKey(
                        name: "FK_TodoTemplateItems_TodoTemplates_TodoTemplateId",
                        column: x => x.TodoTemplateId,
                        principalTable: "TodoTemplates",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // The name is in the singular, as it is for AlertRecipient and SeriesLayer. It matters
            // to the letter: EarlyDatabase finds the tables to copy by intersecting the names of
            // both files, and a table that is spelled differently there, such as Subjects, is
            // passed over without an error.
            migrationBuilder.CreateTable(
                name: "Subject",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    CampusId = table.Column<int>(type: "INTEGER", nullable: false),
                    Code = table.Column<string>(type: "TEXT", nullable: false),
                    Name = table.Column<string>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Subject", x => x.Id);
                    table.ForeignKey(
                        name: "FK_Subject_Campuses_CampusId",
                        column: x => x.CampusId,
                        principalTable: "Campuses",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Start, End, ShownStart and RuleStart are whole numbers, of the type that
            // Days.Seconds yields, so they compare and subtract in SQL as numbers. SeriesId is
            // optional: an event can stand without a series. Title, Location and Description may
            // be NULL here although CalendarSeries requires them, so whoever reads an event has to
            // provide for that.
            migrationBuilder.CreateTable(
                name: "CalendarEvents",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    SourceId = table.Column<int>(type: "INTEGER", nullable: false),
                    ExternalId = table.Column<string>(type: "TEXT", nullable: true),
                    SeriesId = table.Column<int>(type: "INTEGER", nullable: true),
                    RuleStart = table.Column<long>(type: "INTEGER", nullable: true),
                    Title = table.Column<string>(type: "TEXT", nullable: true),
                    Location = table.Column<string>(type: "TEXT", nullable: true),
                    Description = table.Column<string>(type: "TEXT", nullable: true),
                    Start = table.Column<long>(type: "INTEGER", nullable: false),
                    End = table.Column<long>(type: "INTEGER", nullable: false),
                    AllDay = table.Column<bool>(type: "INTEGER", nullable: false),
                    IsGap = table.Column<bool>(type: "INTEGER", nullable: false),
                    IsAnnotated = table.Column<bool>(type: "INTEGER", nullable: false),
                    ActualEnergy = table.Column<int>(type: "INTEGER", nullable: true),
                    Thumb = table.Column<string>(type: "TEXT", nullable: true),
                    Override = table.Column<string>(type: "TEXT", nullable: true),
                    ShownStart = table.Column<long>(type: "INTEGER", nullable: false),
                    Color = table.Column<string>(type: "TEXT", nullable: true),
                    PlannedEnergy = table.Column<int>(type: "INTEGER", nullable: true),
                    Tags = table.Column<string>(type: "TEXT", nullable: true)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_CalendarEvents", x => x.Id);
                    // An event can end in three ways: with its account, with its source and with
                    // its series. By the keys it has depth 3, after sources with 1 and series with
                    // 2, and DeleteOwnedAsync therefore clears the events in turns before it gets
                    // to either.
                    table.ForeignKey(
                        name: "FK_CalendarEvents_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    // For an event without a series the column is NULL and nothing is checked. For
                    // the others the series has to be stored before its events, unless both are
                    // saved in one go by Entity Framework, which orders the inserts by the keys.
                    table.ForeignKey(
                        name: "FK_CalendarEvents_CalendarSeries_SeriesId",
                        column: x => x.SeriesId,
                        principalTable: "CalendarSeries",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    table.ForeignKey(
                        name: "FK_CalendarEvents_CalendarSources_SourceId",
                        column: x => x.SourceId,
                        principalTable: "CalendarSources",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // To may be NULL and From may not, so a layer has a beginning but need not have an
            // end. In SQL a comparison with NULL is neither true nor false, and a condition on To
            // needs a case of its own for it. From and To are words of SQL as well and have to be
            // quoted in statements written by hand.
            migrationBuilder.CreateTable(
                name: "SeriesLayer",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    SeriesId = table.Column<int>(type: "INTEGER", nullable: false),
                    From = table.Column<long>(type: "INTEGER", nullable: false),
                    To = table.Column<long>(type: "INTEGER", nullable: true),
                    CalendarSeriesId = table.Column<int>(type: "INTEGER", nullable: true),
                    Color = table.Column<string>(type: "TEXT", nullable: true),
                    PlannedEnergy = table.Column<int>(type: "INTEGER", nullable: true),
                    Tags = table.Column<string>(type: "TEXT", nullable: true)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_SeriesLayer", x => x.Id);
                    table.ForeignKey(
                        name: "FK_SeriesLayer_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    // Does not cascade. A series cannot be deleted while a layer points at it by
                    // CalendarSeriesId, and neither can its source, whose cascade would delete the
                    // series. The layer has to go first or have the column set to NULL. In
                    // DeleteOwnedAsync the depths see to it: 3 for the layers, 2 for the series.
                    table.ForeignKey(
                        name: "FK_SeriesLayer_CalendarSeries_CalendarSeriesId",
                        column: x => x.CalendarSeriesId,
                        principalTable: "CalendarSeries",
                        principalColumn: "Id");
                });

            // TeacherId is optional and has no foreign key, so a course stays when that account is
            // deleted and keeps the number. No index makes Code unique, not even within a subject;
            // a search by Code can yield more than one course.
            migrationBuilder.CreateTable(
                name: "Courses",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    SubjectId = table.Column<int>(type: "INTEGER", nullable: false),
                    Code = table.Column<string>(type: "TEXT", nullable: false),
                    Name = table.Column<string>(type: "TEXT", nullable: false),
                    Description = table.Column<string>(type: "TEXT", nullable: true),
                    TeacherId = table.Column<int>(type: "INTEGER", nullable: true)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Courses", x => x.Id);
                    // The last link of the chain from the establishment. What hangs on a course
                    // belongs to people, their enrolments and conversations, so a subject that is
                    // deleted and added anew costs more than a line in a catalogue.
                    table.ForeignKey(
                        name: "FK_Courses_Subject_SubjectId",
                        column: x => x.SubjectId,
                        principalTable: "Subject",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // EventId, SeriesId and From may each be NULL, and no check says which of them go
            // together. SQLite accepts a reminder with both an event and a series or with neither,
            // so the code that writes Scope has to keep the columns in accord with it. With depth
            // 4 this table is cleared before events, series and sources.
            migrationBuilder.CreateTable(
                name: "Reminders",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    EventId = table.Column<int>(type: "INTEGER", nullable: true),
                    SeriesId = table.Column<int>(type: "INTEGER", nullable: true),
                    From = table.Column<long>(type: "INTEGER", nullable: true),
                    OffsetMinutes = table.Column<int>(type: "INTEGER", nullable: false),
                    Scope = table.Column<string>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Reminders", x => x.Id);
                    table.ForeignKey(
                        name: "FK_Reminders_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    // Reminders go with the event row. Code that refreshes events must therefore
                    // update the rows that it finds; if it deletes them and inserts the same
                    // events again, they have new numbers and their reminders are lost.
                    table.ForeignKey(
                        name: "FK_Reminders_CalendarEvents_EventId",
                        column: x => x.EventId,
                        principalTable: "CalendarEvents",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    table.ForeignKey(
                        name: "FK_Reminders_CalendarSeries_SeriesId",
                        column: x => x.SeriesId,
                        principalTable: "CalendarSeries",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // GroupId, CourseId, ParentId and InitiatorId are all optional, so one table holds
            // conversations of several kinds, and a reader must not count on any of the four.
            // MessageCount is a stored figure. No trigger keeps it in step with the table
            // Messages, so whoever adds or deletes messages has to change it too, best in the same
            // transaction.
            migrationBuilder.CreateTable(
                name: "Conversations",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    GroupId = table.Column<int>(type: "INTEGER", nullable: true),
                    CourseId = table.Column<int>(type: "INTEGER", nullable: true),
                    ParentId = table.Column<int>(type: "INTEGER", nullable: true),
                    InitiatorId = table.Column<int>(type: "INTEGER", nullable: true),
                    IsBroadcast = table.Column<bool>(type: "INTEGER", nullable: false),
                    CreatedAt = table.Column<DateTime>(type: "TEXT", nullable: false),
                    UpdatedAt = table.Column<DateTime>(type: "TEXT", nullable: false),
                    MessageCount = table.Column<int>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Conversations", x => x.Id);
                    // Where InitiatorId is set, deleting that account deletes the whole
                    // conversation, including what others have written in it. A conversation that
                    // must outlive the one who began it has to have NULL there. The table has
                    // depth 4, as the courses that it may point at have depth 3.
                    table.ForeignKey(
                        name: "FK_Conversations_Accounts_InitiatorId",
                        column: x => x.InitiatorId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    // Points at the table itself: a deleted conversation takes along those below
                    // it, and these the ones below them. DatabaseTurns.DepthOf leaves out keys of
                    // a table to itself, since it would otherwise call itself without end.
                    table.ForeignKey(
                        name: "FK_Conversations_Conversations_ParentId",
                        column: x => x.ParentId,
                        principalTable: "Conversations",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    // Removing a course therefore removes its conversation and all messages there.
                    // For conversations that have no course the column is NULL, and neither this
                    // check nor this cascade concerns them.
                    table.ForeignKey(
                        name: "FK_Conversations_Courses_CourseId",
                        column: x => x.CourseId,
                        principalTable: "Courses",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    table.ForeignKey(
                        name: "FK_Conversations_Groups_GroupId",
                        column: x => x.GroupId,
                        principalTable: "Groups",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Joins accounts and courses, many to many, with a number of its own and the time
            // EnrolledAt. It has an AccountId that is required, unlike Filing, so the rows of one
            // account can be found here directly.
            migrationBuilder.CreateTable(
                name: "Enrolments",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    CourseId = table.Column<int>(type: "INTEGER", nullable: false),
                    EnrolledAt = table.Column<DateTime>(type: "TEXT", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Enrolments", x => x.Id);
                    table.ForeignKey(
                        name: "FK_Enrolments_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    // Courses has depth 3, so this table has 4, although its key to Accounts alone
                    // would give 1: DepthOf takes the longest way. When a course is deleted, the
                    // enrolments of all accounts in it go at once.
                    table.ForeignKey(
                        name: "FK_Enrolments_Courses_CourseId",
                        column: x => x.CourseId,
                        principalTable: "Courses",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // UnreadCount, like Conversations.MessageCount, is a stored figure that nothing in the
            // database adjusts. ReadId and PeerId have no foreign keys: SQLite accepts any number
            // there, also one without a row behind it. ReadId is required, so a new member needs a
            // value from the start, while PeerId may stay NULL.
            migrationBuilder.CreateTable(
                name: "Members",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    ConversationId = table.Column<int>(type: "INTEGER", nullable: false),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    PeerId = table.Column<int>(type: "INTEGER", nullable: true),
                    Role = table.Column<string>(type: "TEXT", nullable: false),
                    JoinedAt = table.Column<DateTime>(type: "TEXT", nullable: false),
                    ReadId = table.Column<int>(type: "INTEGER", nullable: false),
                    UnreadCount = table.Column<int>(type: "INTEGER", nullable: false),
                    IsMuted = table.Column<bool>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Members", x => x.Id);
                    // Deleting an account takes it out of its conversations and leaves these
                    // standing, unless it also began them. A conversation can thus be left without
                    // any members, and the database does not clear it away.
                    table.ForeignKey(
                        name: "FK_Members_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    // Members have depth 5, the highest here together with Messages and
                    // Notifications. DeleteOwnedAsync removes the memberships of the account
                    // itself first; those of other people go by this cascade when a conversation
                    // is deleted.
                    table.ForeignKey(
                        name: "FK_Members_Conversations_ConversationId",
                        column: x => x.ConversationId,
                        principalTable: "Conversations",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // PostedInId may be NULL and has no foreign key, unlike ConversationId: a number there
            // can outlive its conversation. ClientKey is optional too. There is no column for a
            // deletion, so a deleted message is a deleted row.
            migrationBuilder.CreateTable(
                name: "Messages",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    ConversationId = table.Column<int>(type: "INTEGER", nullable: false),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Content = table.Column<string>(type: "TEXT", nullable: false),
                    CreatedAt = table.Column<DateTime>(type: "TEXT", nullable: false),
                    PostedInId = table.Column<int>(type: "INTEGER", nullable: true),
                    ClientKey = table.Column<string>(type: "TEXT", nullable: true)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Messages", x => x.Id);
                    // The messages of a deleted account disappear from the conversations of others
                    // as well. The cascade removes rows and nothing more:
                    // Conversations.MessageCount and Members.UnreadCount do not change with it,
                    // and code that depends on them has to count again.
                    table.ForeignKey(
                        name: "FK_Messages_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    table.ForeignKey(
                        name: "FK_Messages_Conversations_ConversationId",
                        column: x => x.ConversationId,
                        principalTable: "Conversations",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // ConversationId is optional and a foreign key, so a notification about a conversation
            // disappears with it. MessageId is a bare number and stays when the message is
            // deleted; the row holds Title and Body itself and can be shown without it.
            migrationBuilder.CreateTable(
                name: "Notifications",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Kind = table.Column<string>(type: "TEXT", nullable: false),
                    Title = table.Column<string>(type: "TEXT", nullable: false),
                    Body = table.Column<string>(type: "TEXT", nullable: false),
                    Data = table.Column<string>(type: "TEXT", nullable: false),
                    ConversationId = table.Column<int>(type: "INTEGER", nullable: true),
                    MessageId = table.Column<int>(type: "INTEGER", nullable: true),
                    CreatedAt = table.Column<DateTime>(type: "TEXT", nullable: false),
                    IsRead = table.Column<bool>(type: "INTEGER", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_Notifications", x => x.Id);
                    table.ForeignKey(
                        name: "FK_Notifications_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                    table.ForeignKey(
                        name: "FK_Notifications_Conversations_ConversationId",
                        column: x => x.ConversationId,
                        principalTable: "Conversations",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Each time a parent row is deleted, SQLite looks for the rows that point at it, and
            // without an index it would read the whole table for that. In this migration each
            // column with a foreign key therefore stands first in an index or in a primary key. A
            // new key needs the same. Accounts have many tables below them, so one missing index
            // slows down each deletion of an account.
            migrationBuilder.CreateIndex(
                name: "IX_AccessTokens_AccountId",
                table: "AccessTokens",
                column: "AccountId");

            // Unique over all accounts and not within one: a hash leads to at most one row, which
            // then tells the account. A token can thus be looked up by its hash before it is known
            // whose it is.
            migrationBuilder.CreateIndex(
                name: "IX_AccessTokens_Hash",
                table: "AccessTokens",
                column: "Hash",
                unique: true);

            // Text is compared byte by byte, so addresses that differ in upper and lower case
            // count as different here; the code must bring them into one form before it stores or
            // seeks them. An account with DeletedAt set still occupies its address. Queries with
            // the filter of Database.OnModelCreating do not show it, and yet a new row with the
            // same address is refused.
            migrationBuilder.CreateIndex(
                name: "IX_Accounts_Email",
                table: "Accounts",
                column: "Email",
                unique: true);

            // GoogleId is optional, and SQLite treats each NULL in a unique index as different
            // from the others. Any number of accounts can be without one, while a value that is
            // set belongs to a single account.
            migrationBuilder.CreateIndex(
                name: "IX_Accounts_GoogleId",
                table: "Accounts",
                column: "GoogleId",
                unique: true);

            // Pseudo itself is not unique, PseudoKey is. Which names are taken for the same is
            // thus decided by the code that makes the key out of the name, and a change of that
            // code does not touch the keys that are already stored.
            migrationBuilder.CreateIndex(
                name: "IX_Accounts_PseudoKey",
                table: "Accounts",
                column: "PseudoKey",
                unique: true);

            // At most one default for an account and a Type. As an index also serves a search by
            // its first column alone, the foreign key on AccountId needs no second one.
            migrationBuilder.CreateIndex(
                name: "IX_AlertDefaults_AccountId_Type",
                table: "AlertDefaults",
                columns: new[] { "AccountId", "Type" },
                unique: true);

            migrationBuilder.CreateIndex(
                name: "IX_AlertRecipient_AlertId",
                table: "AlertRecipient",
                column: "AlertId");

            migrationBuilder.CreateIndex(
                name: "IX_Alerts_AccountId",
                table: "Alerts",
                column: "AccountId");

            migrationBuilder.CreateIndex(
                name: "IX_AmbianceAssets_AccountId",
                table: "AmbianceAssets",
                column: "AccountId");

            migrationBuilder.CreateIndex(
                name: "IX_Ambiances_AccountId",
                table: "Ambiances",
                column: "AccountId");

            // Here the index helps above all when an asset is deleted: as the key does not
            // cascade, SQLite has to make sure that no ambiance uses it, and it looks once in
            // ImageId and once in SoundId.
            migrationBuilder.CreateIndex(
                name: "IX_Ambiances_ImageId",
                table: "Ambiances",
                column: "ImageId");

            migrationBuilder.CreateIndex(
                name: "IX_Ambiances_SoundId",
                table: "Ambiances",
                column: "SoundId");

            // The order of the columns matters: the account is given exactly and ShownStart as a
            // range, so that SQLite goes to the first event of the account in the range and reads
            // on from there in order of time. The other way round it would pass the events of all
            // accounts in that time. It is not unique, as events may start together.
            migrationBuilder.CreateIndex(
                name: "IX_CalendarEvents_AccountId_ShownStart",
                table: "CalendarEvents",
                columns: new[] { "AccountId", "ShownStart" });

            // Finds one occurrence by its series and RuleStart. Not unique: SQLite does not keep a
            // series from having the same RuleStart twice, so code that adds occurrences has to
            // look for the existing ones first. Events without a series lie together under NULL.
            migrationBuilder.CreateIndex(
                name: "IX_CalendarEvents_SeriesId_RuleStart",
                table: "CalendarEvents",
                columns: new[] { "SeriesId", "RuleStart" });

            // An ExternalId has meaning just within its source, so SourceId stands first; two
            // sources may use the same one. The index speeds up the search but is not unique, and
            // a lookup must be ready for more than one event, or for events whose ExternalId is
            // NULL.
            migrationBuilder.CreateIndex(
                name: "IX_CalendarEvents_SourceId_ExternalId",
                table: "CalendarEvents",
                columns: new[] { "SourceId", "ExternalId" });

            migrationBuilder.CreateIndex(
                name: "IX_CalendarSeries_AccountId",
                table: "CalendarSeries",
                column: "AccountId");

            // The same pair as for events, but in a table of its own. A series and an event of one
            // source may therefore bear the same ExternalId, and neither index notices.
            migrationBuilder.CreateIndex(
                name: "IX_CalendarSeries_SourceId_ExternalId",
                table: "CalendarSeries",
                columns: new[] { "SourceId", "ExternalId" });

            migrationBuilder.CreateIndex(
                name: "IX_CalendarSources_AccountId",
                table: "CalendarSources",
                column: "AccountId");

            // Has no AccountId, unlike most indexes of owned tables: it serves a search for
            // sources by time across all accounts. Each time that NextSyncAt is written, the entry
            // moves within the index.
            migrationBuilder.CreateIndex(
                name: "IX_CalendarSources_NextSyncAt",
                table: "CalendarSources",
                column: "NextSyncAt");

            migrationBuilder.CreateIndex(
                name: "IX_Campuses_EstablishmentId",
                table: "Campuses",
                column: "EstablishmentId");

            migrationBuilder.CreateIndex(
                name: "IX_Categories_AccountId",
                table: "Categories",
                column: "AccountId");

            migrationBuilder.CreateIndex(
                name: "IX_CompanionMessages_AccountId",
                table: "CompanionMessages",
                column: "AccountId");

            // Besides the cascade from the session it serves to read a conversation in order.
            // SQLite ends each entry of an index with the rowid, which is the Id here, so the
            // messages of one session already lie in the order in which they got their numbers.
            migrationBuilder.CreateIndex(
                name: "IX_CompanionMessages_SessionId",
                table: "CompanionMessages",
                column: "SessionId");

            migrationBuilder.CreateIndex(
                name: "IX_CompanionSessions_AccountId",
                table: "CompanionSessions",
                column: "AccountId");

            // Holds even when two requests run at the same time: both may find no row and try to
            // add one, and the second insert then fails. The code that adds settings has to expect
            // that or do both steps within one turn of writing.
            migrationBuilder.CreateIndex(
                name: "IX_CompanionSettings_AccountId",
                table: "CompanionSettings",
                column: "AccountId",
                unique: true);

            // A course has at most one conversation. The many conversations without a course do
            // not get in each other's way, since their NULLs do not count as equal.
            migrationBuilder.CreateIndex(
                name: "IX_Conversations_CourseId",
                table: "Conversations",
                column: "CourseId",
                unique: true);

            // The same rule for groups, in an index apart from that for courses, since each of the
            // two holds by itself. One index over both columns would not do: with the other column
            // NULL, no two entries would count as equal.
            migrationBuilder.CreateIndex(
                name: "IX_Conversations_GroupId",
                table: "Conversations",
                column: "GroupId",
                unique: true);

            migrationBuilder.CreateIndex(
                name: "IX_Conversations_InitiatorId",
                table: "Conversations",
                column: "InitiatorId");

            // Below one parent an account begins at most one conversation. With parent 7 and
            // initiator 3 stored, the pair 7 and 4 fits beside it, and so does 8 and 3, but a
            // second 7 and 3 is refused. Where either column is NULL the rule does not apply, so
            // conversations without a parent may share an initiator.
            migrationBuilder.CreateIndex(
                name: "IX_Conversations_ParentId_InitiatorId",
                table: "Conversations",
                columns: new[] { "ParentId", "InitiatorId" },
                unique: true);

            migrationBuilder.CreateIndex(
                name: "IX_Courses_SubjectId",
                table: "Courses",
                column: "SubjectId");

            // A document is told by its name within an account, so a rename can fail just as an
            // insert can. Upper and lower case make different names. Two accounts may use the same
            // name without trouble.
            migrationBuilder.CreateIndex(
                name: "IX_Documents_AccountId_Name",
                table: "Documents",
                columns: new[] { "AccountId", "Name" },
                unique: true);

            // An account is enrolled at most once in a course. To find the courses of an account
            // this index is enough; who is enrolled in a course is answered by the one on
            // CourseId, because CourseId stands second here.
            migrationBuilder.CreateIndex(
                name: "IX_Enrolments_AccountId_CourseId",
                table: "Enrolments",
                columns: new[] { "AccountId", "CourseId" },
                unique: true);

            migrationBuilder.CreateIndex(
                name: "IX_Enrolments_CourseId",
                table: "Enrolments",
                column: "CourseId");

            migrationBuilder.CreateIndex(
                name: "IX_EstablishmentDocuments_EstablishmentId",
                table: "EstablishmentDocuments",
                column: "EstablishmentId");

            migrationBuilder.CreateIndex(
                name: "IX_Filing_CategoryId",
                table: "Filing",
                column: "CategoryId");

            // SQLite checks a unique index with each row that it writes and not at the end of a
            // transaction. To replace the garden of an account, the old row has to be deleted
            // before the new one is inserted, even if both happen in one transaction.
            migrationBuilder.CreateIndex(
                name: "IX_Gardens_AccountId",
                table: "Gardens",
                column: "AccountId",
                unique: true);

            // Invitations have no account to narrow the search, so TokenHash is their one way in
            // beside the Id. That it is unique lets a lookup stop at the first match.
            migrationBuilder.CreateIndex(
                name: "IX_Invitations_TokenHash",
                table: "Invitations",
                column: "TokenHash",
                unique: true);

            migrationBuilder.CreateIndex(
                name: "IX_MailLinks_AccountId",
                table: "MailLinks",
                column: "AccountId");

            migrationBuilder.CreateIndex(
                name: "IX_MailLinks_Hash",
                table: "MailLinks",
                column: "Hash",
                unique: true);

            // No foreign key asks for this index. It serves searches by account, which are needed
            // for as long as the files of an account do not go by a cascade. Files without an
            // account are found under NULL.
            migrationBuilder.CreateIndex(
                name: "IX_MediaFiles_AccountId",
                table: "MediaFiles",
                column: "AccountId");

            // For one AccountId each PeerId occurs at most once: 5 with 9 can be stored a single
            // time, and 9 with 5 is another row. Members whose PeerId is NULL are exempt, so that
            // an account may be in any number of conversations without a peer. This keeps two
            // requests at the same moment from making two conversations for one pair.
            migrationBuilder.CreateIndex(
                name: "IX_Members_AccountId_PeerId",
                table: "Members",
                columns: new[] { "AccountId", "PeerId" },
                unique: true);

            // Nobody is a member of the same conversation twice. ConversationId comes first
            // because the members of one conversation are read together; the conversations of an
            // account are found by the index that begins with AccountId.
            migrationBuilder.CreateIndex(
                name: "IX_Members_ConversationId_AccountId",
                table: "Members",
                columns: new[] { "ConversationId", "AccountId" },
                unique: true);

            // When a message with a ClientKey comes a second time from the same account, the
            // insert is refused, and the first one can be looked up by the same pair. The key
            // counts within an account, so two accounts may pick the same. Messages without a
            // ClientKey are not compared, and a repeated one becomes a second row.
            migrationBuilder.CreateIndex(
                name: "IX_Messages_AccountId_ClientKey",
                table: "Messages",
                columns: new[] { "AccountId", "ClientKey" },
                unique: true);

            // Within a conversation the entries are in order of the Id, which SQLite adds at the
            // end of each. The last messages, or those before a given Id, can thus be read from
            // the index without sorting the whole conversation.
            migrationBuilder.CreateIndex(
                name: "IX_Messages_ConversationId",
                table: "Messages",
                column: "ConversationId");

            // Serves searches alone, for PostedInId is not a foreign key. Where the column is NULL
            // the rows are grouped together at the beginning of the index.
            migrationBuilder.CreateIndex(
                name: "IX_Messages_PostedInId_AccountId",
                table: "Messages",
                columns: new[] { "PostedInId", "AccountId" });

            // Keeps a choice single for each Type. To set one means to update the row if there is
            // one and to insert it otherwise; an insert without that look fails at the second
            // change.
            migrationBuilder.CreateIndex(
                name: "IX_NotificationChoices_AccountId_Type",
                table: "NotificationChoices",
                columns: new[] { "AccountId", "Type" },
                unique: true);

            // An account has at most one notification for a conversation, so news from a
            // conversation that already has one must go into the existing row. Notifications that
            // concern no conversation have NULL there and may be as many as they like.
            migrationBuilder.CreateIndex(
                name: "IX_Notifications_AccountId_ConversationId",
                table: "Notifications",
                columns: new[] { "AccountId", "ConversationId" },
                unique: true);

            // For a list by time: the account is given, and SQLite can read its entries from the
            // end to get the latest first. Type text compares as time here because the year stands
            // first. Not unique, since several notifications may be created at the same moment.
            migrationBuilder.CreateIndex(
                name: "IX_Notifications_AccountId_CreatedAt",
                table: "Notifications",
                columns: new[] { "AccountId", "CreatedAt" });

            // The unique index has ConversationId in second place and does not help when a
            // conversation is deleted. This one lets SQLite find the notifications of all accounts
            // about it.
            migrationBuilder.CreateIndex(
                name: "IX_Notifications_ConversationId",
                table: "Notifications",
                column: "ConversationId");

            migrationBuilder.CreateIndex(
                name: "IX_OwnAlertTypes_AccountId",
                table: "OwnAlertTypes",
                column: "AccountId");

            migrationBuilder.CreateIndex(
                name: "IX_PersonalFeeds_AccountId",
                table: "PersonalFeeds",
                column: "AccountId",
                unique: true);

            // Whoever has the Key finds the feed without naming an account. Since the Key is
            // required and unique, each new feed needs a fresh one.
            migrationBuilder.CreateIndex(
                name: "IX_PersonalFeeds_Key",
                table: "PersonalFeeds",
                column: "Key",
                unique: true);

            // Of two requests that ask for a code at the same time, one insert fails. The row that
            // stays holds a single CodeHash, so at most one code for an account can be valid.
            migrationBuilder.CreateIndex(
                name: "IX_PhoneCodes_AccountId",
                table: "PhoneCodes",
                column: "AccountId",
                unique: true);

            migrationBuilder.CreateIndex(
                name: "IX_PushDevices_AccountId",
                table: "PushDevices",
                column: "AccountId");

            migrationBuilder.CreateIndex(
                name: "IX_PushDevices_DeviceId",
                table: "PushDevices",
                column: "DeviceId",
                unique: true);

            // Not unique, unlike the TokenHash of Invitations and ReferentInvites: several devices
            // may bear the same hash, and a search by it can yield more than one row.
            migrationBuilder.CreateIndex(
                name: "IX_PushDevices_TokenHash",
                table: "PushDevices",
                column: "TokenHash");

            migrationBuilder.CreateIndex(
                name: "IX_ReferentInvites_AccountId",
                table: "ReferentInvites",
                column: "AccountId");

            // Leads from a hash to one invitation without knowing the account that made it. The
            // hash of the code, CodeHash, has no index and is to be compared within the row once
            // that is found.
            migrationBuilder.CreateIndex(
                name: "IX_ReferentInvites_TokenHash",
                table: "ReferentInvites",
                column: "TokenHash",
                unique: true);

            // Neither this index nor the one on ToId is unique, and there is none over both.
            // SQLite thus accepts two relationships between the same accounts, for instance with a
            // different Type, or one in each direction.
            migrationBuilder.CreateIndex(
                name: "IX_Relationships_FromId",
                table: "Relationships",
                column: "FromId");

            migrationBuilder.CreateIndex(
                name: "IX_Relationships_ToId",
                table: "Relationships",
                column: "ToId");

            migrationBuilder.CreateIndex(
                name: "IX_Reminders_AccountId",
                table: "Reminders",
                column: "AccountId");

            migrationBuilder.CreateIndex(
                name: "IX_Reminders_EventId",
                table: "Reminders",
                column: "EventId");

            migrationBuilder.CreateIndex(
                name: "IX_Reminders_SeriesId",
                table: "Reminders",
                column: "SeriesId");

            // Finds what one account has reported about another. It is not unique, so the same
            // pair may occur again with each new report.
            migrationBuilder.CreateIndex(
                name: "IX_Reports_ReporterId_ReportedId",
                table: "Reports",
                columns: new[] { "ReporterId", "ReportedId" });

            migrationBuilder.CreateIndex(
                name: "IX_SentReminders_AccountId",
                table: "SentReminders",
                column: "AccountId");

            // Remembers each reminder once. For event 12 and one Start, the offsets 10 and 60 make
            // two rows, and another row with 10 is refused; the same event with another Start is
            // free again. The row can thus serve as a claim: of two attempts to note the same
            // reminder, one fails.
            migrationBuilder.CreateIndex(
                name: "IX_SentReminders_EventId_Start_OffsetMinutes",
                table: "SentReminders",
                columns: new[] { "EventId", "Start", "OffsetMinutes" },
                unique: true);

            migrationBuilder.CreateIndex(
                name: "IX_SeriesLayer_AccountId",
                table: "SeriesLayer",
                column: "AccountId");

            // Needed for the key that does not cascade: before a series goes, SQLite looks here
            // whether a layer still points at it.
            migrationBuilder.CreateIndex(
                name: "IX_SeriesLayer_CalendarSeriesId",
                table: "SeriesLayer",
                column: "CalendarSeriesId");

            migrationBuilder.CreateIndex(
                name: "IX_Sessions_AccountId",
                table: "Sessions",
                column: "AccountId");

            // A session is found by the hash that it has at present. RefreshHash is a single
            // column, so when it is overwritten, the former hash leads to no row any more.
            migrationBuilder.CreateIndex(
                name: "IX_Sessions_RefreshHash",
                table: "Sessions",
                column: "RefreshHash",
                unique: true);

            migrationBuilder.CreateIndex(
                name: "IX_Subject_CampusId",
                table: "Subject",
                column: "CampusId");

            migrationBuilder.CreateIndex(
                name: "IX_Syntheses_AccountId",
                table: "Syntheses",
                column: "AccountId");

            // Numbers the versions within a session: session 4 may have 1 and 2, and session 5 a
            // version 1 of its own. The entry with the highest Version is the last for its
            // session, so the latest is found without sorting. Of two requests that both write the
            // next number, one is refused.
            migrationBuilder.CreateIndex(
                name: "IX_Syntheses_SessionId_Version",
                table: "Syntheses",
                columns: new[] { "SessionId", "Version" },
                unique: true);

            migrationBuilder.CreateIndex(
                name: "IX_TagCategories_AccountId",
                table: "TagCategories",
                column: "AccountId");

            migrationBuilder.CreateIndex(
                name: "IX_Tags_AccountId",
                table: "Tags",
                column: "AccountId");

            migrationBuilder.CreateIndex(
                name: "IX_Tags_CategoryId",
                table: "Tags",
                column: "CategoryId");

            migrationBuilder.CreateIndex(
                name: "IX_TodoItems_TodoListId",
                table: "TodoItems",
                column: "TodoListId");

            // Finds the lists of an account that belong to one event, and by its first column all
            // lists of the account. It is not unique: an event may have more than one list, and
            // those without an event have NULL.
            migrationBuilder.CreateIndex(
                name: "IX_TodoLists_AccountId_EventId",
                table: "TodoLists",
                columns: new[] { "AccountId", "EventId" });

            migrationBuilder.CreateIndex(
                name: "IX_TodoTemplateItems_TodoTemplateId",
                table: "TodoTemplateItems",
                column: "TodoTemplateId");

            migrationBuilder.CreateIndex(
                name: "IX_TodoTemplates_AccountId",
                table: "TodoTemplates",
                column: "AccountId");

            // For all events of an account in a span of time, whatever their Type. The index that
            // follows cannot do this as well, because there the Type stands between the account
            // and the time, and the span would have to be sought once for each Type.
            migrationBuilder.CreateIndex(
                name: "IX_UsageEvents_AccountId_OccurredAt",
                table: "UsageEvents",
                columns: new[] { "AccountId", "OccurredAt" });

            // For one Type of an account in a span of time: both are given exactly, and the span
            // is a single stretch of the index. Every new usage event has to be entered in both
            // indexes, so a third one would have its price.
            migrationBuilder.CreateIndex(
                name: "IX_UsageEvents_AccountId_Type_OccurredAt",
                table: "UsageEvents",
                columns: new[] { "AccountId", "Type", "OccurredAt" });

            migrationBuilder.CreateIndex(
                name: "IX_WaitingPushes_AccountId",
                table: "WaitingPushes",
                column: "AccountId");

            // Gives the waiting pushes of one device, with the urgent ones in a stretch of their
            // own. SQLite stores the flag as 0 or 1, so in ascending order the urgent ones come
            // last, and within each group the order is that of the Id.
            migrationBuilder.CreateIndex(
                name: "IX_WaitingPushes_DeviceId_IsUrgent",
                table: "WaitingPushes",
                columns: new[] { "DeviceId", "IsUrgent" });

            // A withdrawal is noted once for each Indicator. To note it again fails at this index,
            // so the code either looks first or takes the refusal for what it is: the row is there
            // already.
            migrationBuilder.CreateIndex(
                name: "IX_WithdrawnConsents_AccountId_Indicator",
                table: "WithdrawnConsents",
                columns: new[] { "AccountId", "Indicator" },
                unique: true);
        }

        /// <inheritdoc />
        protected override void Down(MigrationBuilder migrationBuilder)
        {
            // Dropping starts with tables that no other points at. Where foreign keys are on,
            // SQLite deletes the rows of a table before it drops it: a parent that went too early
            // would set off its cascades, and where a key does not cascade the drop would fail.
            // All rows are lost on this way; going up again brings back empty tables.
            migrationBuilder.DropTable(
                name: "AccessTokens");

            migrationBuilder.DropTable(
                name: "AlertDefaults");

            migrationBuilder.DropTable(
                name: "AlertRecipient");

            // Must go before AmbianceAssets. Its two keys to that table do not cascade, so with
            // ambiances still in place SQLite would refuse to drop the assets.
            migrationBuilder.DropTable(
                name: "Ambiances");

            migrationBuilder.DropTable(
                name: "CompanionMessages");

            migrationBuilder.DropTable(
                name: "CompanionSettings");

            migrationBuilder.DropTable(
                name: "Documents");

            migrationBuilder.DropTable(
                name: "Enrolments");

            migrationBuilder.DropTable(
                name: "EstablishmentDocuments");

            // Goes before both of its parents, Categories and Relationships, and so frees them to
            // be dropped in either order.
            migrationBuilder.DropTable(
                name: "Filing");

            migrationBuilder.DropTable(
                name: "Gardens");

            migrationBuilder.DropTable(
                name: "Invitations");

            migrationBuilder.DropTable(
                name: "MailLinks");

            migrationBuilder.DropTable(
                name: "MediaFiles");

            // Members, Messages and Notifications all point at Conversations, which is dropped
            // further down once the three are gone.
            migrationBuilder.DropTable(
                name: "Members");

            migrationBuilder.DropTable(
                name: "Messages");

            migrationBuilder.DropTable(
                name: "NotificationChoices");

            migrationBuilder.DropTable(
                name: "Notifications");

            migrationBuilder.DropTable(
                name: "OwnAlertTypes");

            migrationBuilder.DropTable(
                name: "PersonalFeeds");

            migrationBuilder.DropTable(
                name: "PhoneCodes");

            migrationBuilder.DropTable(
                name: "ReferentInvites");

            // Points at both CalendarEvents and CalendarSeries and is therefore the first of the
            // calendar tables to go. After it come the events, the series and at last the sources.
            migrationBuilder.DropTable(
                name: "Reminders");

            migrationBuilder.DropTable(
                name: "Reports");

            migrationBuilder.DropTable(
                name: "SentReminders");

            // Stands before CalendarSeries of necessity: its key to that table does not cascade,
            // and a layer that is still there would hold up the drop of the series.
            migrationBuilder.DropTable(
                name: "SeriesLayer");

            migrationBuilder.DropTable(
                name: "Sessions");

            migrationBuilder.DropTable(
                name: "Syntheses");

            migrationBuilder.DropTable(
                name: "Tags");

            migrationBuilder.DropTable(
                name: "TodoItems");

            migrationBuilder.DropTable(
                name: "TodoTemplateItems");

            migrationBuilder.DropTable(
                name: "UsageEvents");

            migrationBuilder.DropTable(
                name: "UsefulApps");

            migrationBuilder.DropTable(
                name: "WaitingPushes");

            migrationBuilder.DropTable(
                name: "WithdrawnConsents");

            // From here on come tables that others pointed at. The recipients of the alerts were
            // dropped above, so nothing hangs on this one any more.
            migrationBuilder.DropTable(
                name: "Alerts");

            migrationBuilder.DropTable(
                name: "AmbianceAssets");

            migrationBuilder.DropTable(
                name: "Categories");

            migrationBuilder.DropTable(
                name: "Relationships");

            // Stands after its members, messages and notifications and before Courses and Groups,
            // at which it points itself. Its key to its own rows does no harm, because all rows go
            // together.
            migrationBuilder.DropTable(
                name: "Conversations");

            migrationBuilder.DropTable(
                name: "CalendarEvents");

            migrationBuilder.DropTable(
                name: "CompanionSessions");

            migrationBuilder.DropTable(
                name: "TagCategories");

            migrationBuilder.DropTable(
                name: "TodoLists");

            migrationBuilder.DropTable(
                name: "TodoTemplates");

            migrationBuilder.DropTable(
                name: "PushDevices");

            // Enrolments and Conversations had to go before. From here the chain is taken down
            // from its end: Courses, then Subject, then Campuses, then Establishments.
            migrationBuilder.DropTable(
                name: "Courses");

            migrationBuilder.DropTable(
                name: "Groups");

            // Follows events, layers and reminders, which all point at it, and comes before
            // CalendarSources, at which it points.
            migrationBuilder.DropTable(
                name: "CalendarSeries");

            migrationBuilder.DropTable(
                name: "Subject");

            migrationBuilder.DropTable(
                name: "CalendarSources");

            migrationBuilder.DropTable(
                name: "Campuses");

            // Goes once no table with a key to it is left. SQLite removes the entry of a dropped
            // table from sqlite_sequence too, so after a new Up the accounts count from 1 again,
            // unless DatabaseFile.NumberAccountsAsync sets a higher start before the first one is
            // stored.
            migrationBuilder.DropTable(
                name: "Accounts");

            // No key joins this table with Accounts, so these two could change places; it has to
            // wait for Campuses and EstablishmentDocuments alone. The table LastRoom, which
            // DiskReserve creates with SQL of its own, does not belong to the migration and stays.
            migrationBuilder.DropTable(
                name: "Establishments");
        }
    }
}
