using System.Diagnostics.CodeAnalysis;
using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>Texts whose id may have none.</summary>
public static class LocText
{
    [return: NotNullIfNotNull(nameof(fallback))]
    public static string? GetOr(string? key, string? fallback) => L.HasKey(key) ? L.Get(key!) : fallback;

    /// <summary>A text of the store follows the language from now on, the fallback stays as it is.</summary>
    public static void Apply(TextBlock text, string? key, string? fallback)
    {
        TextLocalisation.SetId(text, L.HasKey(key) ? key : null);
        if (L.HasKey(key))
            return;
        text.Inlines?.Clear();
        text.Text = fallback;
    }
}
