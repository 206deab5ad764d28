/*
 * Holds a fixed list of four apps, each with a key, a name, a symbol, the id of its text and a web
 * address, so that it can be shown without any call to the server.
 */
using FluentIcons.Common;

namespace Tovin.Documents;

/// <summary>What is recommended until the server has answered: public services that cost nothing.</summary>
public static class UsefulAppAssets
{
    public sealed record UsefulApp(string widgetKey, string name, Symbol sprite, string textId, string url);

    /// <summary>
    /// Built once and given out read-only.
    /// </summary>
    public static IReadOnlyList<UsefulApp> usefulAppList { get; } =
    [
        new("care", "Santé Psy Étudiant", Symbol.Heart, "UsefulApp_Care", "https://santepsy.etudiant.gouv.fr"),
        new("infos", "Étudiant.gouv", Symbol.Info, "UsefulApp_Infos", "https://www.etudiant.gouv.fr"),
        new("orga", "Mes services étudiant", Symbol.TaskList, "UsefulApp_Orga", "https://www.messervices.etudiant.gouv.fr"),
        new("understand", "ARASAAC", Symbol.Chat, "UsefulApp_Understand", "https://arasaac.org"),
    ];
}
