/*
 * Adds an optional zone to accounts, and to calendar events two computed columns with an index
 * over the long ones. SQLite works out both columns from Override, End and ShownStart, so no code
 * writes them and existing rows need no filling.
 */
using Microsoft.EntityFrameworkCore.Migrations;

#nullable disable

namespace Tovin.Backend.Data.Migrations
{
    /// <inheritdoc />
    public partial class LongEventsAndZones : Migration
    {
        /// <inheritdoc />
        protected override void Up(MigrationBuilder migrationBuilder)
        {
            migrationBuilder.AddColumn<string>(
                name: "ZoneId",
                table: "Accounts",
                type: "TEXT",
                nullable: true);

            // An event is long when it lasts over 259200 seconds, three days of 86400: exactly
            // three days gives false, one second more gives true. The end is spelled out because
            // ShownEnd is only added next, so the two expressions must change together.
            migrationBuilder.AddColumn<bool>(
                name: "IsLong",
                table: "CalendarEvents",
                type: "INTEGER",
                nullable: false,
                computedColumnSql: "coalesce(unixepoch(Override ->> 'end'), \"End\") - ShownStart > 259200",
                stored: false);

            // The end in Override wins; without one, unixepoch yields null and coalesce falls back
            // to End. Not stored, as SQLite cannot add a stored computed column to an existing
            // table.
            migrationBuilder.AddColumn<long>(
                name: "ShownEnd",
                table: "CalendarEvents",
                type: "INTEGER",
                nullable: false,
                computedColumnSql: "coalesce(unixepoch(Override ->> 'end'), \"End\")",
                stored: false);

            // Holds long events only, so a query must also ask for IsLong before SQLite can use
            // it.
            migrationBuilder.CreateIndex(
                name: "IX_CalendarEvents_AccountId_ShownEnd",
                table: "CalendarEvents",
                columns: new[] { "AccountId", "ShownEnd" },
                filter: "IsLong");
        }

        /// <inheritdoc />
        protected override void Down(MigrationBuilder migrationBuilder)
        {
            // Goes first, since it depends on both columns dropped next.
            migrationBuilder.DropIndex(
                name: "IX_CalendarEvents_AccountId_ShownEnd",
                table: "CalendarEvents");

            migrationBuilder.DropColumn(
                name: "IsLong",
                table: "CalendarEvents");

            migrationBuilder.DropColumn(
                name: "ShownEnd",
                table: "CalendarEvents");

            migrationBuilder.DropColumn(
                name: "ZoneId",
                table: "Accounts");
        }
    }
}
