using System.Globalization;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Threading;

namespace Tovin.Ui;

/// <summary>Says where a key has taken the caret of a text box, or what it has deleted: on Linux the toolkit reports neither.</summary>
internal static class SpokenCaret
{
    /// <summary>Called before the box gets the key.</summary>
    public static void Follow(TextBox box, KeyEventArgs e, Action<string> say)
    {
        if (e.Key is not (Key.Left or Key.Right or Key.Up or Key.Down or Key.Home or Key.End or Key.Back or Key.Delete))
            return;
        var former = box.Text ?? "";
        Dispatcher.UIThread.Post(() =>
        {
            if (box.IsFocused)
                say(Name(Describe(box, e, former)));
        });
    }

    private static string Describe(TextBox box, KeyEventArgs e, string former)
    {
        var text = box.Text ?? "";
        var caret = Math.Min(box.CaretIndex, text.Length);
        if (e.Key == Key.Back)
            return former.Substring(Math.Min(caret, former.Length), Math.Max(0, former.Length - text.Length));
        if (box.SelectedText is { Length: > 0 } selected)
            return selected;
        if (e.Key is Key.Up or Key.Down)
            return text[(text[..caret].LastIndexOf('\n') + 1)..].Split('\n')[0];
        var letter = StringInfo.GetNextTextElement(text, caret);
        return e.KeyModifiers.HasFlag(KeyModifiers.Control) && !string.IsNullOrWhiteSpace(letter) ? text[caret..].Split(' ', '\n')[0] : letter;
    }

    /// <summary>Blanks can't be heard.</summary>
    private static string Name(string text) =>
        !string.IsNullOrWhiteSpace(text) ? text
        : L.Get(text == "" ? "Accessibility_Blank" : text.Contains('\n') ? "Accessibility_LineEnd" : "Accessibility_Space");
}
