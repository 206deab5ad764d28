/*
 * Draws the columns of a sound as however many bars the width holds. BuildWaveformAsync gets the
 * columns from Waveform, for a file or for a clip in memory, and Show swaps them in and asks for a
 * redraw. A new playhead or skin only redraws, with the columns kept.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Voice;

/// <summary>A whole sound as a picture, coloured as far as it has played. A flat line until it is built.</summary>
public class WaveformRenderer : Control
{
    private const double BarWidth = 2;
    private const double BarStep = 4;

    /// <summary>
    /// Also the mark of not being built: isBuilt compares references, so a silent sound with its
    /// own array of zeros counts as built.
    /// </summary>
    private static readonly (float Low, float High)[] Flat = new (float, float)[Waveform.Columns];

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

    public async Task BuildWaveformAsync(ISound sound, CancellationToken cancel)
    {
        if (sound is SoundFile file)
            await BuildWaveformAsync(file.path, cancel);
        else
            Show(await Task.Run(() => Waveform.Measure((Clip)sound), cancel).WaitAsync(cancel));
    }

    public async Task BuildWaveformAsync(string soundFile, CancellationToken cancel) => Show(await Waveform.OfFileAsync(soundFile, cancel));

    public override void Render(DrawingContext context)
    {
        var (played, rest) = (UISkinManager.GetBrush(SkinColorDefinitions.Palette1_300), UISkinManager.GetBrush(SkinColorDefinitions.Neutral_300));
        var bars = Math.Min((int)(Bounds.Width / BarStep), Waveform.Columns);
        var reach = (Bounds.Height - BarWidth) / 2;
        for (var bar = 0; bar < bars; bar++)
        {
            var (low, high) = (0f, 0f);
            // At a width of 400 there are 100 bars, and bar 1 joins columns 20 to 39. The cap on
            // bars leaves each at least one column.
            foreach (var column in _columns.AsSpan((bar * Waveform.Columns / bars)..((bar + 1) * Waveform.Columns / bars)))
                (low, high) = (Math.Min(low, column.Low), Math.Max(high, column.High));
            // Silence still gives a dot of BarWidth on the middle line.
            var place = new Rect(bar * BarStep + 1, (1 - high) * reach, BarWidth, (high - low) * reach + BarWidth);
            // A bar changes colour once the playhead has passed its middle.
            context.DrawRectangle(bar + 0.5 < playhead * bars ? played : rest, null, place, BarWidth / 2, BarWidth / 2);
        }
    }

    private void Show((float Low, float High)[]? columns)
    {
        // With null, as for a file that cannot be read, an earlier picture gives way to the flat
        // line.
        _columns = columns ?? Flat;
        InvalidateVisual();
    }
}
