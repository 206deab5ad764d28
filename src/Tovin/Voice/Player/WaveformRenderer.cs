using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Voice;

/// <summary>A whole clip as a picture, coloured as far as it has played. A flat line until it is built.</summary>
public class WaveformRenderer : Control
{
    private const int Columns = 2048;
    private const double BarWidth = 2;
    private const double BarStep = 4;

    private static readonly (float Low, float High)[] Flat = new (float, float)[Columns];

    private (float Low, float High)[] _columns = Flat;

    public WaveformRenderer() => this.WhileAttached(lifetime => UISkinManager.onSkinChanged.Listen(lifetime, InvalidateVisual));

    public bool isBuilt => _columns != Flat;

    /// <summary>From 0 to 1.</summary>
    public double playhead
    {
        get;
        set
        {
            field = value;
            InvalidateVisual();
        }
    }

    /// <summary>The lowest and the highest sound of each column, channels averaged. Every column reaches the middle line.</summary>
    public static (float Low, float High)[] MeasureColumns(Clip clip)
    {
        var columns = new (float Low, float High)[Columns];
        var framesPerColumn = Math.Max(1, (clip.frames + Columns - 1) / Columns);
        for (var frame = 0; frame < clip.frames; frame++)
        {
            var sum = 0f;
            foreach (var sample in clip.samples.AsSpan(frame * clip.channels, clip.channels))
                sum += sample;
            var value = Math.Clamp(sum / clip.channels, -1, 1);
            ref var column = ref columns[frame / framesPerColumn];
            column = (Math.Min(column.Low, value), Math.Max(column.High, value));
        }
        return columns;
    }

    public async Task BuildWaveformAsync(Clip clip, CancellationToken cancel)
    {
        _columns = await Task.Run(() => MeasureColumns(clip), cancel).WaitAsync(cancel);
        InvalidateVisual();
    }

    public override void Render(DrawingContext context)
    {
        var (played, rest) = (UISkinManager.GetBrush(SkinColorDefinitions.Palette1_300), UISkinManager.GetBrush(SkinColorDefinitions.Neutral_300));
        var bars = Math.Min((int)(Bounds.Width / BarStep), Columns);
        var reach = (Bounds.Height - BarWidth) / 2;
        for (var bar = 0; bar < bars; bar++)
        {
            var (low, high) = (0f, 0f);
            foreach (var column in _columns.AsSpan((bar * Columns / bars)..((bar + 1) * Columns / bars)))
                (low, high) = (Math.Min(low, column.Low), Math.Max(high, column.High));
            var place = new Rect(bar * BarStep + 1, (1 - high) * reach, BarWidth, (high - low) * reach + BarWidth);
            context.DrawRectangle(bar + 0.5 < playhead * bars ? played : rest, null, place, BarWidth / 2, BarWidth / 2);
        }
    }
}
