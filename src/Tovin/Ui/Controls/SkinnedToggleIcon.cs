namespace Tovin.Ui;

/// <summary>A switch with its text and a <see cref="Look.IconProperty"/>, or a tile that shows the icon above the text.</summary>
public class SkinnedToggleIcon : Avalonia.Controls.Primitives.ToggleButton
{
    public SkinnedToggleIcon() => Classes.Add("switch");

    public string? id { get; set; }

    public bool IsTile
    {
        get => Classes.Contains("tile");
        set
        {
            Classes.Set("switch", !value);
            Classes.Set("tile", value);
        }
    }

    /// <summary>Its icon is the star of what is important, filled while it is on.</summary>
    public bool IsImportant { get => Classes.Contains("important"); set => Classes.Set("important", value); }

    protected override Type StyleKeyOverride => typeof(Avalonia.Controls.Primitives.ToggleButton);
}
