using Avalonia.Controls;

namespace Tovin.Ambiances;

/// <summary>Says what becomes of the file that was picked for a section, with a ring while it is on its way.</summary>
public sealed class UploadLine : DockPanel
{
    private readonly WaitingRing _ring = new() { Width = 24, Height = 24, Margin = new(0, 0, 12, 0), IsVisible = false };
    private readonly MessageLine _message = new();

    public UploadLine()
    {
        IsVisible = false;
        Children.AddRange([_ring, _message]);
    }

    public void Show(string textId, string title, string look, bool isWorking = false)
    {
        (IsVisible, _ring.IsVisible) = (true, isWorking);
        _message.ShowInView(() => string.Format(L.Get(textId), title), look);
    }
}
