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

    /// <param name="top">From where on the grid is visible: the label goes below the block where there is no room above it.</param>
    internal void Show(EventMove move, Rect place, double top, bool showsKeys)
    {
        IsVisible = true;
        bloc.ShowAt(move.start, move.end);
        (bloc.Width, bloc.Height) = place.Deflate(Gap).Size;
        SetLeft(bloc, place.X + Gap);
        SetTop(bloc, place.Y + Gap);

        var width = ((Control)Parent!).Bounds.Width;
        _label.SetText(move.start.ToString("HH:mm ddd dd MMM", AccessibilityLabels.culture), showsKeys);
        _label.MaxWidth = Math.Max(0, width - 2 * Gap);
        _label.Measure(Size.Infinity);
        var size = _label.DesiredSize;
        SetLeft(_label, Math.Max(Gap, Math.Min(place.Center.X - size.Width / 2, width - size.Width - Gap)));
        SetTop(_label, place.Y - size.Height >= top ? place.Y - size.Height : Math.Max(top, Math.Min(place.Bottom, place.Y + size.Height)));
    }
}
