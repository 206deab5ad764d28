/*
 * Starts a frame loop when the player reports that it plays. Each frame measures the clip at its
 * present time, updates the bar heights and asks for a redraw, which Render carries out from
 * _barsCurrent. The loop outlives the sound until the bars have sunk, and _moving keeps a second
 * one from starting meanwhile.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;

namespace Tovin.Voice;

/// <summary>Bars that follow the pitches of what a player plays, and sink when it has ended.</summary>
public class SpectrumVisualizer : Control
{
    private const int FftSize = 1024;
    private const int Bars = 64;
    /// <summary>
    /// 1024 / (64 * 2) = 8 values a bar, so the bars use the first 512.
    /// </summary>
    private const int ValuesPerBar = FftSize / (Bars * 2); // the upper half of the pitches is nearly empty
    private const float Gain = 8;
    private const float Decay = 0.85f;
    private const float Flat = 0.002f;

    private readonly Source _audioSource;
    private readonly float[] _barsCurrent = new float[Bars];
    private bool _moving;

    public SpectrumVisualizer(AudioPlayer player)
    {
        _audioSource = player.audioSource;
        player.onPlayStateChanged += isPlaying =>
        {
            if (!isPlaying || _moving)
                return;
            _moving = true;
            FrameClock.Start(_ => _moving = Step());
        };
    }

    public override void Render(DrawingContext context)
    {
        var brush = UISkinManager.GetBrush(UISkinDefinition.SkinColorDefinitions.Palette1_300);
        var width = Bounds.Width / Bars;
        for (var bar = 0; bar < Bars; bar++)
        {
            var height = 1 + _barsCurrent[bar] * (Bounds.Height - 1);
            context.FillRectangle(brush, new Rect(bar * width, Bounds.Height - height, width, height));
        }
    }

    /// <summary>False once nothing moves any more.</summary>
    private bool Step()
    {
        // Zeros when nothing plays, which leaves only the decay.
        var spectrum = _audioSource is { isPlaying: true, clip: Clip clip } ? Spectrum.Measure(clip, _audioSource.time, FftSize) : new float[FftSize];
        for (var bar = 0; bar < Bars; bar++)
        {
            var average = spectrum.Skip(bar * ValuesPerBar).Take(ValuesPerBar).Average();
            // A bar jumps up at once but loses at most 15% a frame: an average of 0.1 gives
            // log10(1.8) * 3, about 0.77, and sinking from 1 to below Flat takes 39 frames.
            _barsCurrent[bar] = Math.Max(Math.Clamp(MathF.Log10(average * Gain + 1) * 3, 0, 1), _barsCurrent[bar] * Decay);
        }
        InvalidateVisual();
        return _audioSource.isPlaying || _barsCurrent.Max() > Flat;
    }
}
