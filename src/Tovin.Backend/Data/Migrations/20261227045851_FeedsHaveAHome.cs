/*
 * Gives calendar sources an optional zone of their own, and takes it away again on the way down.
 */
using Microsoft.EntityFrameworkCore.Migrations;

#nullable disable

namespace Tovin.Backend.Data.Migrations
{
    /// <inheritdoc />
    public partial class FeedsHaveAHome : Migration
    {
        /// <inheritdoc />
        protected override void Up(MigrationBuilder migrationBuilder)
        {
            // Sources that exist already get null, so no default is needed and readers must expect
            // a missing zone.
            migrationBuilder.AddColumn<string>(
                name: "ZoneId",
                table: "CalendarSources",
                type: "TEXT",
                nullable: true);
        }

        /// <inheritdoc />
        protected override void Down(MigrationBuilder migrationBuilder)
        {
            migrationBuilder.DropColumn(
                name: "ZoneId",
                table: "CalendarSources");
        }
    }
}
