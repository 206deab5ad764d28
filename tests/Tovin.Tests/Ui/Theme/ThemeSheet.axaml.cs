using Avalonia;
using Avalonia.Controls;
using Avalonia.LogicalTree;

namespace Tovin.Tests.Ui;

/// <summary>A sheet of all controls in all states.</summary>
public partial class ThemeSheet : UserControl
{
    private const string StatePrefix = "is-";

    public ThemeSheet()
    {
        InitializeComponent();
        foreach (var control in this.GetLogicalDescendants().OfType<StyledElement>())
            foreach (var state in control.Classes.Where(name => name.StartsWith(StatePrefix)).ToList())
                ((IPseudoClasses)control.Classes).Set(":" + state[StatePrefix.Length..], true);
    }
}
