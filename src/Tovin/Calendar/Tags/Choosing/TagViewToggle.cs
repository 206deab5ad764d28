/*
 * A check box row that shows a tag's bullet, its energy and its category and label, and reports
 * the user's changes with itself as sender. Init must run before the row is used, because the id
 * is empty until then. TagViewTogglePartial builds on it and adds null as a third state.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;
using Tovin.Wellbeing;

namespace Tovin.Calendar;

/// <summary>A tag to choose, with its category and its energy.</summary>
public class TagViewToggle : CheckBox
{
    private readonly TagBulletView _tint = new() { Margin = new Thickness(0, 0, 10, 0), VerticalAlignment = VerticalAlignment.Center };
    private readonly EnergyView _energy = new() { Classes = { "aside" }, HorizontalAlignment = HorizontalAlignment.Left };

    private readonly TextBlock _label = new()
    {
        Margin = new Thickness(0, 0, 8, 0),
        VerticalAlignment = VerticalAlignment.Center,
        TextWrapping = Avalonia.Media.TextWrapping.Wrap,
    };

    public TagViewToggle()
    {
        // The label comes last because a DockPanel gives its last child the space that is left, in
        // which the text can wrap.
        Content = new DockPanel { Children = { _tint, _energy, _label } };
        this.OnUserChange(OnToggleChanged);
    }

    /// <summary>The user has chosen the tag, or taken it back.</summary>
    public event Action<TagViewToggle, bool>? onTagSelectionChanged;

    public string id { get; private set; } = "";

    /// <summary>
    /// A partial tag has IsChecked null and counts as not selected.
    /// </summary>
    public bool isSelected => IsChecked == true;

    /// <summary>
    /// Avalonia finds a control's theme by its type, so without this the subclass would not get
    /// that of CheckBox.
    /// </summary>
    protected override Type StyleKeyOverride => typeof(CheckBox);

    public void Init(UserTags.Tag tag, UserTags.Category category, bool selected)
    {
        id = tag.id;
        _tint.Init(tag);
        _label.Text = $"{category.name} / {tag.label}";
        _energy.Init(tag.energy, false);
        // Reads both texts back, so it must follow the lines that set them.
        AccessibleElement.Ensure(this).runtimeLabel = $"{_label.Text}, {_energy.label.Text}";
        this.SetValue(selected);
    }

    protected virtual void OnToggleChanged(bool state) => onTagSelectionChanged?.Invoke(this, state);
}
