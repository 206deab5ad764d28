using Avalonia.Controls;

namespace Tovin.Ambiances;

/// <summary>An instrument and what belongs to it: below it, or beside it where there is room.</summary>
public sealed class SideBySide : Grid
{
    private const double RoomForBoth = 620;

    protected override void OnSizeChanged(SizeChangedEventArgs e)
    {
        base.OnSizeChanged(e);
        var isWide = e.NewSize.Width >= RoomForBoth;
        if (ColumnDefinitions.Count == (isWide ? 2 : 0))
            return;
        ColumnDefinitions = isWide ? new("*,*") : [];
        SetColumn(Children[1], isWide ? 1 : 0);
        SetRow(Children[1], isWide ? 0 : 1);
    }

    protected override void OnInitialized()
    {
        base.OnInitialized();
        (RowDefinitions, RowSpacing, ColumnSpacing) = (new("Auto,Auto"), 12, 24);
        SetRow(Children[1], 1);
    }
}
