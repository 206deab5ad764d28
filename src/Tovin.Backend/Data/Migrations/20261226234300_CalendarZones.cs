/*
 * Adds two required columns to tables that may already hold rows, so each brings a default for
 * SQLite to put in those rows.
 */
using System;
using Microsoft.EntityFrameworkCore.Migrations;

#nullable disable

namespace Tovin.Backend.Data.Migrations
{
    /// <inheritdoc />
    public partial class CalendarZones : Migration
    {
        /// <inheritdoc />
        protected override void Up(MigrationBuilder migrationBuilder)
        {
            // Reminders that exist already get 0001-01-01 00:00:00, which marks no real moment of
            // setting.
            migrationBuilder.AddColumn<DateTime>(
                name: "SetAt",
                table: "Reminders",
                type: "TEXT",
                nullable: false,
                defaultValue: new DateTime(1, 1, 1, 0, 0, 0, 0, DateTimeKind.Unspecified));

            // Series stored before this column are all taken to be in Paris time.
            migrationBuilder.AddColumn<string>(
                name: "Zone",
                table: "CalendarSeries",
                type: "TEXT",
                nullable: false,
                defaultValue: "Europe/Paris");
        }

        /// <inheritdoc />
        protected override void Down(MigrationBuilder migrationBuilder)
        {
            // Values in both columns are lost; running Up again brings back only the defaults.
            migrationBuilder.DropColumn(
                name: "SetAt",
                table: "Reminders");

            migrationBuilder.DropColumn(
                name: "Zone",
                table: "CalendarSeries");
        }
    }
}
