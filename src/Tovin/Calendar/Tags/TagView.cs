using Avalonia.Controls;
using Avalonia.Media.Immutable;
using Tovin.Wellbeing;

namespace Tovin.Calendar;

/// <summary>A tag as a chip in its colour, with the energy that it stands for.</summary>
public class TagView : ContentControl
{
    public TagView() => Classes.Add("chip");

    public string id { get; private set; } = "";

    protected override Type StyleKeyOverride => typeof(ContentControl);

    public void Init(UserTags.Tag tag)
    {
        id = tag.id;
        var fill = tag.color.UserFill(UISkinManager.currentModel.isDark);
        Background = new ImmutableSolidColorBrush(fill);
        Foreground = UISkinManager.GetBrush(fill.Ink());
        Content = tag.energy == 0 ? tag.label : $"{tag.label}  {EnergyView.Format(tag.energy)}";
    }
}
