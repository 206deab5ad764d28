using Avalonia.Media;

namespace Tovin.Calendar;

/// <summary>The colours of events that have none of their own.</summary>
public sealed partial class CalendarManager
{
    private const float LastMinute = 24 * 60 - 1;

    /// <summary>The colours of the day, from midnight at 0 to midnight at 1.</summary>
    private static readonly (float Position, Color Color)[] _colorByMinute =
    [
        (0, Color.Parse("#BFC6EE")),
        (0.31f, Color.Parse("#F6CFA8")),
        (0.46f, Color.Parse("#F3E0A6")),
        (0.60f, Color.Parse("#B9DFC0")),
        (0.76f, Color.Parse("#ACD2EC")),
        (0.90f, Color.Parse("#C9BFEC")),
        (1, Color.Parse("#BFC6EE")),
    ];

    /// <summary>The colour in which an event is shown: the user's, else its default.</summary>
    public Color GetColorFromItem(CalendarItem item) =>
        UtilsColor.FromHTML(item.annotation?.colorString, default) is { A: > 0 } own ? own : GetDefaultColorFromItem(item);

    /// <summary>The colour of the event's calendar, else one of the skin for a whole day, else that of the hour at which it starts.</summary>
    public Color GetDefaultColorFromItem(CalendarItem item)
    {
        if (GetSourceFromId(item.sourceId)?.colorHex is { Length: > 0 } color)
            return UtilsColor.FromHTML(color, Colors.White);
        return item.allDay
            ? UISkinManager.currentModel.GetColor(UISkinDefinition.SkinColorDefinitions.Palette3_400)
            : GetDefaultColorFromMinute(item.startMinute);
    }

    public static Color GetDefaultColorFromMinute(int minute)
    {
        var position = Math.Clamp(minute / LastMinute, 0, 1);
        var next = Math.Max(1, Array.FindIndex(_colorByMinute, stop => stop.Position >= position));
        var (from, to) = (_colorByMinute[next - 1], _colorByMinute[next]);
        var share = (position - from.Position) / (to.Position - from.Position);
        return Color.FromRgb(Mix(from.Color.R, to.Color.R), Mix(from.Color.G, to.Color.G), Mix(from.Color.B, to.Color.B));

        byte Mix(byte a, byte b) => (byte)MathF.Round(a + (b - a) * share);
    }
}
