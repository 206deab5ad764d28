using Avalonia.Controls;

namespace Tovin.TodoLists;

/// <summary>A task's check box. While its tick is being saved it takes no other one, but keeps its look and the keyboard.</summary>
public class TodoCheckBox : CheckBox
{
    public bool isBusy { get; set; }

    protected override Type StyleKeyOverride => typeof(CheckBox);

    protected override void Toggle()
    {
        if (!isBusy)
            base.Toggle();
    }
}
