using Avalonia.Automation;
using Avalonia.Controls;
using FluentIcons.Common;

namespace Tovin.Guides;

/// <summary>What the mascot says, with the ways on and out. Where room is short the words scroll and the buttons stay.</summary>
internal partial class GuideBubble : Border
{
    /// <summary>Beyond this text size title and buttons must make themselves small.</summary>
    private const double LargestRoomyText = 1.15;

    public GuideBubble()
    {
        InitializeComponent();
        AccessibleElement.Ensure(_skipButton).labelKey = "Guide_Skip";
    }

    /// <summary>The place of the chosen article among those that are offered.</summary>
    public event Action<int>? onTuto;

    /// <param name="nextId">None for a step without the next button.</param>
    public void Show(string title, string text, string? nextId, bool canSkip, IEnumerable<string> tutos)
    {
        (_title.Text, _title.IsVisible) = (title, title != "");
        _body.Begin(text);
        _scroll.ScrollToHome();
        AutomationProperties.SetName(this, L.Get("Guide_Name"));
        TextLocalisation.SetId(_nextButton, nextId);
        var isTight = UITextStyleManager.seenScale > LargestRoomyText;
        Classes.Set("tight", isTight);
        _title.Classes.Replace(isTight ? ["Text", "strong"] : ["Title"]);
        TextLocalisation.SetId(_skipButton, isTight ? "Guide_Skip_Short" : "Guide_Skip");
        (_nextButton.IsVisible, _skipButton.IsVisible) = (nextId != null, canSkip);
        _tutos.Children.Clear();
        _tutos.Children.AddRange(tutos.Select(MakeTuto));
        _tutos.IsVisible = _tutos.Children.Count > 0;
    }

    private Button MakeTuto(string title, int index)
    {
        var button = new Button { Classes = { "row" }, Content = title };
        Look.SetIcon(button, Symbol.BookOpen);
        button.Click += (_, _) => onTuto?.Invoke(index);
        return button;
    }
}
