namespace Tovin.Calendar;

/// <summary>A tag that some of the chosen events have and others do not. The first press gives it to all.</summary>
public class TagViewTogglePartial : TagViewToggle
{
    public void Init(UserTags.Tag tag, UserTags.Category category, bool selected, bool partial)
    {
        Init(tag, category, selected);
        if (partial)
            this.SetValue((bool?)null);
    }

    protected override void Toggle() => IsChecked = IsChecked != true;
}
