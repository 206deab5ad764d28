using Avalonia;
using Avalonia.Animation.Easings;
using Avalonia.Controls;
using Avalonia.Media;
using Tovin.Accounts;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Wellbeing;

/// <summary>An upright capsule, filled from below by the energy that is left.</summary>
public class EnergyGauge : Control
{
    private const double MoveSeconds = 0.3;
    private const double SmallestMove = 0.02;
    private const double Outline = 2;

    private SkinColorDefinitions _skin;
    private double? _level;
    private double _shown;

    /// <summary>Shows the energy as a share of a day's, in another colour from the day's threshold down, and again when none is left.</summary>
    public void Show(float energy, UserEnergySettings settings)
    {
        double level = Math.Clamp(energy / Math.Max(1, settings.maxPerDay), 0, 1);
        var skin = Math.Round(energy) <= 0 ? SkinColorDefinitions.Alert
            : Math.Round(energy) > settings.thresholdPerDay ? SkinColorDefinitions.Success
            : SkinColorDefinitions.Warning;
        if ((level, skin) == (_level, _skin))
            return;
        var from = _level == null ? level : _shown;
        (_level, _skin) = (level, skin);
        var isVisible = Math.Abs(level - from) >= SmallestMove && !MotionSettings.reduceMotion;
        _ = Tween.RunAsync(this, isVisible ? MoveSeconds : 0, new CubicEaseOut(), moved =>
        {
            if (_level != level)
                return; // a later value is on its way
            _shown = from + (level - from) * moved;
            InvalidateVisual();
        });
    }

    public override void Render(DrawingContext context)
    {
        var capsule = new Rect(Bounds.Size).Deflate(Outline / 2);
        context.DrawRectangle(null, new Pen(UISkinManager.GetBrush(SkinColorDefinitions.Neutral_300), Outline), new RoundedRect(capsule, capsule.Width / 2));
        var room = capsule.Deflate(Outline / 2 + Math.Round(Bounds.Width / 10));
        var filling = room.WithY(room.Bottom - room.Height * _shown).WithHeight(room.Height * _shown);
        context.DrawRectangle(UISkinManager.GetBrush(_skin), null, new RoundedRect(filling, Math.Min(filling.Width, filling.Height) / 2));
    }
}
