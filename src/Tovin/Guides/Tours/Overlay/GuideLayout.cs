using Avalonia;

namespace Tovin.Guides;

/// <summary>Where bubble, mascot and hand stand around a hole: the bubble on the side with more room, the hand on the other if it fits.</summary>
/// <param name="hole">Empty for none: the bubble stands in the middle then.</param>
/// <param name="alert">The alert button, which the bubble covers only where there is no other room. Empty for none.</param>
/// <param name="lowest">The height of a bubble that can still be read.</param>
internal readonly struct GuideLayout(Size window, Rect hole, Rect alert, bool hasHand, double lowest)
{
    public const double BUBBLE_GAP = 32 * Units.ToDip;
    public const double SCREEN_MARGIN = 48 * Units.ToDip;
    public const double CHARACTER_SINK = 70 * Units.ToDip;
    public const double HAND_TIP_INSET = 24 * Units.ToDip;

    private const double WidestBubble = 440;

    /// <summary>What bubble and mascot take up beside the hole.</summary>
    private const double UsualRoom = 340;

    public double bubbleWidth => Math.Clamp(window.Width - 2 * SCREEN_MARGIN, 0, WidestBubble);

    /// <summary>The height that bubble and mascot may take without covering the hole.</summary>
    public double room => hasHole ? (isBubbleAbove ? hole.Top : spaceBelow) - gap - SCREEN_MARGIN : fullRoom;

    public double fullRoom => Math.Max(0, window.Height - 2 * SCREEN_MARGIN);

    public bool isHandAbove => isBubbleAbove ? spaceBelow < reach : hole.Top >= reach;

    public Point handTip => new(hole.Center.X, isHandAbove ? hole.Top + HAND_TIP_INSET : hole.Bottom - HAND_TIP_INSET);

    private static double reach => GuideHand.length - HAND_TIP_INSET;

    private bool hasHole => hole.Height > 0;

    private double spaceBelow => window.Height - hole.Bottom;

    private bool isBubbleAbove => hole.Top > spaceBelow
        ? !(IsAlertBetween(hole.Top - UsualRoom, hole.Top) && spaceBelow >= leastRoom)
        : IsAlertBetween(hole.Bottom, hole.Bottom + UsualRoom) && hole.Top >= leastRoom;

    private double leastRoom => lowest + BUBBLE_GAP + SCREEN_MARGIN;

    private double gap => BUBBLE_GAP + (hasHand && isHandAbove == isBubbleAbove ? reach : 0);

    /// <summary>The mascot stays away where it would cover the hole or the alert button, or push the bubble over the hole.</summary>
    public (Rect bubble, Rect? mascot) Place(double bubbleHeight)
    {
        var mascotHeight = GuideCharacter.SIZE.Height - CHARACTER_SINK;
        var hasMascot = bubbleHeight + mascotHeight <= room;
        var height = bubbleHeight + (hasMascot ? mascotHeight : 0);
        var top = !hasHole ? TopInMiddle(height) : isBubbleAbove ? hole.Top - gap - height : hole.Bottom + gap;
        var left = (hasHole ? hole.Center.X : window.Width / 2) - bubbleWidth / 2;
        var stack = new Rect(KeepInside(left, bubbleWidth, window.Width), KeepInside(top, height, window.Height), bubbleWidth, height);
        var mascot = new Rect(new Point(stack.Right + SCREEN_MARGIN - GuideCharacter.SIZE.Width, stack.Top), GuideCharacter.SIZE);
        return (new Rect(stack.X, stack.Bottom - bubbleHeight, bubbleWidth, bubbleHeight), hasMascot && !mascot.Intersects(alert) ? mascot : null);
    }

    /// <summary>Below the alert button, where the middle would cover it and there is room.</summary>
    private double TopInMiddle(double height)
    {
        var (middle, below) = ((window.Height - height) / 2, alert.Bottom + BUBBLE_GAP);
        var coversAlert = alert.Height > 0 && alert.Top < middle + height && alert.Bottom > middle;
        return coversAlert && below + height <= window.Height - SCREEN_MARGIN ? below : middle;
    }

    private bool IsAlertBetween(double top, double bottom) => alert.Height > 0 && alert.Bottom > top && alert.Top < bottom && (alert.Bottom <= hole.Top || alert.Top >= hole.Bottom);

    private static double KeepInside(double start, double length, double whole) => Math.Max(SCREEN_MARGIN, Math.Min(start, whole - SCREEN_MARGIN - length));
}
