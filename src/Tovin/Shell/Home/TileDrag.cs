using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;

namespace Tovin;

/// <summary>Tells a long press from a tap on the home tiles, and has the pressed tile carried.</summary>
internal sealed class TileDrag
{
    private static readonly TimeSpan LongPress = TimeSpan.FromSeconds(0.5);

    /// <summary>Further than a resting finger trembles.</summary>
    private const double Trembling = 8;

    private readonly HomeTiles _tiles;
    private ITimer? _press;
    private Point _start;

    public TileDrag(HomeTiles tiles)
    {
        _tiles = tiles;
        tiles.AddHandler(InputElement.PointerPressedEvent, OnPressed, RoutingStrategies.Bubble, true);
        tiles.AddHandler(InputElement.PointerMovedEvent, OnMoved, RoutingStrategies.Bubble, true);
        tiles.AddHandler(InputElement.PointerReleasedEvent, (_, _) => End(true), RoutingStrategies.Bubble, true);
        tiles.AddHandler(InputElement.PointerCaptureLostEvent, OnCaptureLost, RoutingStrategies.Bubble, true);
    }

    private void OnPressed(object? sender, PointerPressedEventArgs e)
    {
        End(false);
        _start = e.GetPosition(_tiles);
        if (!e.Properties.IsLeftButtonPressed || _tiles.Children.FirstOrDefault(tile => tile.IsPointerOver) is not { } tile)
            return;
        _press = UiTimer.Once(LongPress, () =>
        {
            _press = null;
            _tiles.Lift(tile, _start);
            e.Pointer.Capture(_tiles); // the tile's button lets go and will not click
        });
    }

    private void OnMoved(object? sender, PointerEventArgs e)
    {
        var at = e.GetPosition(_tiles);
        if (_tiles.isCarrying)
        {
            _tiles.Carry(at);
            e.PreventGestureRecognition(); // else the finger would also scroll the page
        }
        else if (Math.Abs(at.X - _start.X) + Math.Abs(at.Y - _start.Y) > Trembling)
        {
            StopWaiting();
        }
    }

    /// <summary>The page has begun to scroll, or the window has lost the pointer.</summary>
    private void OnCaptureLost(object? sender, PointerCaptureLostEventArgs e)
    {
        if (!_tiles.isCarrying || e.Source == _tiles)
            End(false);
    }

    private void End(bool keepsPlace)
    {
        StopWaiting();
        _tiles.Drop(keepsPlace);
    }

    private void StopWaiting()
    {
        _press?.Dispose();
        _press = null;
    }
}
