using Avalonia;
using Avalonia.Controls;

namespace Tovin.Calendar;

/// <summary>
/// The layer above the hour grid on which a carried event is drawn. It has a block of its own, so that the page below can be
/// filled anew or turned meanwhile, and moving it lays out nothing else.
/// </summary>
public class LiftedBloc : Canvas
{
    private const double LiftedOpacity = 0.75;
    private const double Gap = 3;

    private readonly AgendaBlocDragLabel _label = new();

    public LiftedBloc()
    {
        IsVisible = IsHitTestVisible = false;
        Children.Add(bloc);
        Children.Add(_label);
    }

    public AgendaBloc bloc { get; } = new() { Opacity = LiftedOpacity };

    /// <summary>What the label needs above the block.</summary>
    internal double headroom => _label.DesiredSize.Height + 2 * Gap;

    /// <param name="seen">The part of the grid that is visible.</param>
    internal void Show(EventMove move, Rect place, Rect seen, bool showsKeys)
    {
        IsVisible = true;
        bloc.ShowAt(move.start, move.end);
        (bloc.Width, bloc.Height) = place.Deflate(Gap).Size;
        SetLeft(bloc, place.X + Gap);
        SetTop(bloc, place.Y + Gap);

        _label.SetText(move.start.ToString("HH:mm ddd dd MMM", AccessibilityLabels.culture), showsKeys && !UITextStyleManager.isLarge);
        _label.MaxWidth = Math.Max(0, seen.Width - 2 * Gap);
        _label.Measure(Size.Infinity);
        var (left, top) = FindRoom(_label.DesiredSize, place, seen);
        SetLeft(_label, left);
        SetTop(_label, top);
    }

    /// <summary>Above the block, else below or beside it. Of a block that leaves no room the label covers the foot, where no text is.</summary>
    private static Point FindRoom(Size label, Rect place, Rect seen)
    {
        var centred = Math.Max(Gap, Math.Min(place.Center.X - label.Width / 2, seen.Width - label.Width - Gap));
        var level = Math.Max(seen.Top, place.Top);
        Point[] spots = [new(centred, place.Top - label.Height), new(centred, place.Bottom), new(place.Right, level), new(place.Left - label.Width, level)];
        return spots.FirstOrDefault(spot => seen.Contains(new Rect(spot, label)), new Point(centred, Math.Max(seen.Top, seen.Bottom - label.Height)));
    }
}
