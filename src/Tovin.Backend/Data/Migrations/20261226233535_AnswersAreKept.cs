/*
 * Creates the KeptAnswers table, which holds a status, an optional content type and a body of
 * bytes per account and key, and drops it again on the way down. The unique index at the end of Up
 * is what limits an account to one row per key.
 */
using System;
using Microsoft.EntityFrameworkCore.Migrations;

#nullable disable

namespace Tovin.Backend.Data.Migrations
{
    /// <inheritdoc />
    public partial class AnswersAreKept : Migration
    {
        /// <inheritdoc />
        protected override void Up(MigrationBuilder migrationBuilder)
        {
            // Only ContentType may be null; an answer without content still needs a Body, if an
            // empty one. Autoincrement keeps SQLite from giving the Id of a deleted row to a later
            // one.
            migrationBuilder.CreateTable(
                name: "KeptAnswers",
                columns: table => new
                {
                    Id = table.Column<int>(type: "INTEGER", nullable: false)
                        .Annotation("Sqlite:Autoincrement", true),
                    AccountId = table.Column<int>(type: "INTEGER", nullable: false),
                    Key = table.Column<string>(type: "TEXT", nullable: false),
                    At = table.Column<DateTime>(type: "TEXT", nullable: false),
                    Status = table.Column<int>(type: "INTEGER", nullable: false),
                    ContentType = table.Column<string>(type: "TEXT", nullable: true),
                    Body = table.Column<byte[]>(type: "BLOB", nullable: false)
                },
                constraints: table =>
                {
                    table.PrimaryKey("PK_KeptAnswers", x => x.Id);
                    // Deleting an account deletes its rows here too, so they neither block the
                    // deletion nor outlive it.
                    table.ForeignKey(
                        name: "FK_KeptAnswers_Accounts_AccountId",
                        column: x => x.AccountId,
                        principalTable: "Accounts",
                        principalColumn: "Id",
                        onDelete: ReferentialAction.Cascade);
                });

            // Uniqueness covers the pair: accounts 1 and 2 may both hold key "a", but a second "a"
            // for account 1 fails on insert.
            migrationBuilder.CreateIndex(
                name: "IX_KeptAnswers_AccountId_Key",
                table: "KeptAnswers",
                columns: new[] { "AccountId", "Key" },
                unique: true);
        }

        /// <inheritdoc />
        protected override void Down(MigrationBuilder migrationBuilder)
        {
            migrationBuilder.DropTable(
                name: "KeptAnswers");
        }
    }
}
