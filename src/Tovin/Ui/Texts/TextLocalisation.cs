using System.Runtime.CompilerServices;
using Avalonia;
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Controls.Primitives;
using Avalonia.LogicalTree;

namespace Tovin.Ui;

/// <summary>Puts the texts of text ids on controls and keeps them in the current language.</summary>
public sealed class TextLocalisation : ITextLocalizer
{
    /// <summary>The visible text: of a label, on a button, or the header of what has one.</summary>
    public static readonly AttachedProperty<string?> IdProperty =
        AvaloniaProperty.RegisterAttached<TextLocalisation, Control, string?>("Id");

    /// <summary>The second, smaller line of a row or choice.</summary>
    public static readonly AttachedProperty<string?> DetailIdProperty =
        AvaloniaProperty.RegisterAttached<TextLocalisation, Control, string?>("DetailId");

    /// <summary>What an empty text box shows.</summary>
    public static readonly AttachedProperty<string?> PlaceholderIdProperty =
        AvaloniaProperty.RegisterAttached<TextLocalisation, Control, string?>("PlaceholderId");

    /// <summary>The tooltip, which is also the spoken name of a control without a text.</summary>
    public static readonly AttachedProperty<string?> TipIdProperty =
        AvaloniaProperty.RegisterAttached<TextLocalisation, Control, string?>("TipId");

    /// <summary>The spoken name alone.</summary>
    public static readonly AttachedProperty<string?> NameIdProperty =
        AvaloniaProperty.RegisterAttached<TextLocalisation, Control, string?>("NameId");

    // One listener for all controls: a closed view leaves nothing behind, and adding a control costs the same however many there are.
    // With each control goes the change of language that its texts have followed last.
    private static readonly ConditionalWeakTable<Control, StrongBox<int>> Controls = [];
    private static readonly TextLocalisation Listener = new();
    private static int _changes;

    static TextLocalisation()
    {
        L.AddTextLocalizerListener(Listener);
        Follow(IdProperty, ShowText);
        Follow(IdProperty, ShowTip); // a visible text takes the spoken name back from the tip
        Follow(DetailIdProperty, ShowDetail);
        Follow(PlaceholderIdProperty, ShowPlaceholder);
        Follow(TipIdProperty, ShowTip);
        Follow(NameIdProperty, ShowName);
    }

    private TextLocalisation()
    {
    }

    /// <summary>Raised with a control each time the text of its id has been written.</summary>
    public static event Action<Control>? OnTextChanged;

    public static string? GetId(Control control) => control.GetValue(IdProperty);

    /// <summary>Without an id the control keeps its text and no longer follows the language.</summary>
    public static void SetId(Control control, string? id)
    {
        control.SetValue(IdProperty, id);
        ShowText(control); // code may have written another text since the same id was set
    }

    public static string? GetDetailId(Control control) => control.GetValue(DetailIdProperty);

    public static void SetDetailId(Control control, string? id) => control.SetValue(DetailIdProperty, id);

    public static string? GetPlaceholderId(Control control) => control.GetValue(PlaceholderIdProperty);

    public static void SetPlaceholderId(Control control, string? id) => control.SetValue(PlaceholderIdProperty, id);

    public static string? GetTipId(Control control) => control.GetValue(TipIdProperty);

    public static void SetTipId(Control control, string? id) => control.SetValue(TipIdProperty, id);

    public static string? GetNameId(Control control) => control.GetValue(NameIdProperty);

    public static void SetNameId(Control control, string? id) => control.SetValue(NameIdProperty, id);

    public void OnLanguageChanged()
    {
        _changes++;
        foreach (var (control, followed) in Controls)
        {
            if (((ILogical)control).IsAttachedToLogicalTree)
                CatchUp(control, followed);
        }
    }

    private static void Follow(AvaloniaProperty id, Action<Control> show) => id.Changed.AddClassHandler<Control>((control, _) =>
    {
        if (!Controls.TryGetValue(control, out var followed))
        {
            Controls.Add(control, followed = new StrongBox<int>(_changes));
            control.AttachedToLogicalTree += (_, _) => CatchUp(control, followed);
        }
        show(control);
    });

    /// <summary>A control outside the window waits until it comes back: the parts of its template have nothing to hold on to.</summary>
    private static void CatchUp(Control control, StrongBox<int> followed)
    {
        if (followed.Value == _changes)
            return;
        followed.Value = _changes;
        ShowText(control);
        ShowDetail(control);
        ShowPlaceholder(control);
        ShowTip(control);
        ShowName(control);
    }

    private static void ShowText(Control control)
    {
        if (GetId(control) is not { Length: > 0 } id)
            return;
        var text = TextLocalisationPrefixSuffix.Wrap(control, L.Get(id));
        switch (control)
        {
            case TextBlock label:
                RichText.Show(label, text);
                break;
            case ContentControl content and not HeaderedContentControl:
                content.Content = text;
                break;
            default:
                control.SetValue(HeaderedContentControl.HeaderProperty, text);
                break;
        }
        OnTextChanged?.Invoke(control);
    }

    private static void ShowDetail(Control control)
    {
        if (GetDetailId(control) is { Length: > 0 } id)
            Look.SetDetail(control, L.Get(id));
    }

    private static void ShowPlaceholder(Control control)
    {
        if (control is TextBox box && GetPlaceholderId(box) is { Length: > 0 } id)
            box.PlaceholderText = L.Get(id);
    }

    private static void ShowTip(Control control)
    {
        if (GetTipId(control) is not { Length: > 0 } id)
            return;
        var text = L.Get(id);
        var hasText = GetId(control) is not null || control is ContentControl { Content: string };
        ToolTip.SetTip(control, text);
        if (GetNameId(control) is not null)
            return;
        if (!hasText)
            AutomationProperties.SetName(control, text);
        else if (AutomationProperties.GetName(control) == text)
            AutomationProperties.SetName(control, null);
    }

    private static void ShowName(Control control)
    {
        if (GetNameId(control) is { Length: > 0 } id)
            AutomationProperties.SetName(control, L.Get(id));
    }
}
