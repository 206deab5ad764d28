using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>One of several choices in a list. The id tells its owner which one it is.</summary>
public class SkinnedToggleRadio : RadioButton
{
    public string? id { get; set; }

    protected override Type StyleKeyOverride => typeof(RadioButton);
}
