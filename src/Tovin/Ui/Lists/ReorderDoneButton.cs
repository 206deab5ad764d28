using Avalonia;
using Avalonia.Controls;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>"Done": there while a list beside it is in reorder mode, in the place of the screen's or popup's own action.</summary>
public class ReorderDoneButton : Button
{
    public ReorderDoneButton()
    {
        IsVisible = false;
        TextLocalisation.SetId(this, "ReorderDoneButton_Done");
        Click += (_, _) => ReorderableList.CommitActive();
        this.WhileAttached(lifetime => ReorderableList.onAnyModeChanged.Listen(lifetime, OnModeChanged));
    }

    protected override Type StyleKeyOverride => typeof(Button);

    private void OnModeChanged(bool isOn)
    {
        IsVisible = isOn && TemplatedParent is Visual page && page.IsVisualAncestorOf(ReorderableList.Active);
        Classes.Set("primary", IsVisible); // of which a page or popup has only one
    }
}
