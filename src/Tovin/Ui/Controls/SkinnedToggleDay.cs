namespace Tovin.Ui;

/// <summary>A day of the week that is on or off. Its content is a letter or two, so its owner gives it a spoken name.</summary>
public class SkinnedToggleDay : Avalonia.Controls.Primitives.ToggleButton
{
    public SkinnedToggleDay() => Classes.Add("day");

    public string? id { get; set; }

    protected override Type StyleKeyOverride => typeof(Avalonia.Controls.Primitives.ToggleButton);
}
