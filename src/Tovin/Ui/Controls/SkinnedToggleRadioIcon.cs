namespace Tovin.Ui;

/// <summary>One of several choices as a tile, with its <see cref="Look.IconProperty"/> above the text.</summary>
public class SkinnedToggleRadioIcon : SkinnedToggleRadio
{
    public SkinnedToggleRadioIcon() => Classes.Add("tile");
}
