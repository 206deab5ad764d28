using Avalonia.Automation;
using Avalonia.Automation.Peers;
using Avalonia.Controls;

namespace Tovin.Calendar;

/// <summary>The tags of an event with their energy. Pressing them lets the user choose others; without an action they are only read.</summary>
public partial class TagListButton : Button
{
    private Action? _onButtonClicked;

    public TagListButton()
    {
        InitializeComponent();
        Click += (_, _) => _onButtonClicked?.Invoke();
    }

    protected override Type StyleKeyOverride => typeof(Button);

    public void Init(IReadOnlyList<string>? tagIds, Action? onButtonClicked)
    {
        _onButtonClicked = onButtonClicked;
        var isInert = onButtonClicked == null;
        Classes.Set("inert", isInert);
        Classes.Set("field", !isInert);
        _energyView.IsVisible = IsHitTestVisible = Focusable = !isInert;
        AutomationProperties.SetControlTypeOverride(this, isInert ? AutomationControlType.Text : null);
        UpdateViews(tagIds);
    }

    /// <summary>Shows other tags; ids that nobody knows are left out.</summary>
    public void UpdateViews(IReadOnlyList<string>? tagIds)
    {
        var tags = AppManager.instance!.userManager.tags;
        _elemsRoot.Children.Clear();
        foreach (var tag in tags.GetTags(tagIds))
        {
            var view = new TagView();
            view.Init(tag);
            _elemsRoot.Children.Add(view);
        }
        _emptyLabel.IsVisible = _elemsRoot.Children.Count == 0;
        _energyView.Init(tags.GetTagsEnergy(tagIds), false);
        AccessibleElement.Ensure(this).runtimeLabel =
            $"{L.Get("PopupAgendaShowEvent_Tags")}, {(_emptyLabel.IsVisible ? L.Get("TagListButton_Empty") : tags.GetTagsAsString(tagIds))}";
    }
}
