using System.Globalization;
using System.Text.RegularExpressions;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.Documents;
using Avalonia.Markup.Xaml.MarkupExtensions;
using Avalonia.Media;

namespace Tovin.Ui;

/// <summary>
/// Shows the tags &lt;b&gt;, &lt;i&gt;, &lt;color=name of a skin colour&gt;, &lt;size=…%&gt; and &lt;indent&gt; of the program's own texts.
/// What a user typed is never part of such a text: it comes as a value, which is put in after the tags have been read.
/// </summary>
public static partial class RichText
{
    /// <param name="values">The marks in the text, such as "{0}" or "%NAME%", and what stands for them letter by letter.</param>
    public static void Show(TextBlock label, string text, params (string mark, string? value)[] values)
    {
        label.Inlines?.Clear();
        if (!Tag().IsMatch(text))
        {
            label.Text = PutIn(text, values);
            return;
        }
        label.Text = null;
        label.Inlines ??= [];
        Fill(label, text, values);
    }

    private static void Fill(TextBlock label, string text, (string mark, string? value)[] values)
    {
        var open = new Stack<InlineCollection>([label.Inlines!]);
        var position = 0;
        foreach (Match tag in Tag().Matches(text))
        {
            AddRun(open.Peek(), PutIn(text[position..tag.Index], values));
            position = tag.Index + tag.Length;
            if (!tag.Groups["end"].Success)
            {
                var span = MakeSpan(label, tag.Groups["name"].Value, tag.Groups["value"].Value);
                open.Peek().Add(span);
                open.Push(span.Inlines);
            }
            else if (open.Count > 1)
            {
                open.Pop();
            }
        }
        AddRun(open.Peek(), PutIn(text[position..], values));
    }

    /// <summary>In one pass: a value may look like another mark.</summary>
    private static string PutIn(string text, (string mark, string? value)[] values) => values.Length == 0 ? text : Regex.Replace(
        text, string.Join('|', values.Select(pair => Regex.Escape(pair.mark))), found => values.First(pair => pair.mark == found.Value).value ?? "");

    private static void AddRun(InlineCollection inlines, string text)
    {
        if (text.Length > 0)
            inlines.Add(new Run(text));
    }

    private static Span MakeSpan(TextBlock label, string name, string value)
    {
        var span = new Span();
        switch (name)
        {
            case "b":
                span.FontWeight = FontWeight.SemiBold;
                break;
            case "i":
                span.FontStyle = FontStyle.Italic;
                break;
            case "color":
                span[!TextElement.ForegroundProperty] = new DynamicResourceExtension(value);
                break;
            case "size" when double.TryParse(value.TrimEnd('%'), CultureInfo.InvariantCulture, out var percent):
                span.Bind(TextElement.FontSizeProperty, label.GetObservable(TextBlock.FontSizeProperty, size => size * percent / 100));
                break;
            case "indent":
                span.Inlines.Add(new Run("\u2003"));
                break;
        }
        return span;
    }

    [GeneratedRegex("<(?<end>/)?(?<name>b|i|color|size|indent)(=(?<value>[^<>]*))?>")]
    private static partial Regex Tag();
}
