namespace Tovin.Ui;

/// <summary>A <see cref="Look.IconProperty"/> alone that is on or off. Its tooltip names it.</summary>
public class SkinnedToggleRaw : Avalonia.Controls.Primitives.ToggleButton
{
    public SkinnedToggleRaw() => Classes.Add("raw");

    public string? id { get; set; }

    protected override Type StyleKeyOverride => typeof(Avalonia.Controls.Primitives.ToggleButton);
}
