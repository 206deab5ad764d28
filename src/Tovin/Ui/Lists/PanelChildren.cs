using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>Changes what a panel holds without disturbing what stays.</summary>
public static class PanelChildren
{
    /// <summary>A child that was there before never leaves the window, and so keeps the keyboard and a press that has begun on it.</summary>
    public static void SetChildren(this Panel panel, IReadOnlyList<Control> wanted)
    {
        var children = panel.Children;
        children.RemoveAll(children.Except(wanted).ToList());
        for (var i = 0; i < wanted.Count; i++)
        {
            var former = children.IndexOf(wanted[i]);
            if (former < 0)
                children.Insert(i, wanted[i]);
            else if (former != i)
                children.Move(former, i);
        }
    }
}
