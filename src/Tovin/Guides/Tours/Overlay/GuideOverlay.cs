using Avalonia;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using static Tovin.Guides.AppGuide;

namespace Tovin.Guides;

/// <summary>What is seen of a guide: the dimmed window with a hole around the targets, the bubble, the mascot and the hand.</summary>
internal sealed partial class GuideOverlay : Panel
{
    public const double HOLE_PADDING = 16 * Units.ToDip;

    /// <summary>Two lines and the buttons, at the usual text size and at twice that.</summary>
    private const double LowestBubble = 160;
    private const double LowestBubbleGrowth = 70;

    private readonly Shell _shell;
    private readonly GuideHoleShape _holeShape = new();
    private readonly GuideCharacter _character = new();
    private readonly GuideHand _hand = new();
    private Lifetime? _shown;
    private Control[] _targets = [];
    private Control[] _alert = [];
    private Control[] _alertLight = [];
    private Advance _advance;

    public GuideOverlay(Shell shell)
    {
        (_shell, Opacity, IsVisible) = (shell, 0, false);
        Children.AddRange([_holeShape, _character, _hand, bubble]);
        bubble._nextButton.Click += (_, _) => OnNextClicked();
        bubble._skipButton.Click += (_, _) => onSkip.Raise();
        bubble.onTuto += onTuto.Raise;
        SizeChanged += (_, _) => ScrollToTarget();
        shell.root.guides.Children.Add(this);
    }

    public Signal onNext { get; } = new();

    public Signal onSkip { get; } = new();

    public Signal<int> onTuto { get; } = new();

    /// <summary>A click in the hole, or Enter on nothing that takes it: for targets that are no controls.</summary>
    public Signal onHoleUsed { get; } = new();

    public GuideBubble bubble { get; } = new();

    public bool isShown => _shown is { hasEnded: false };

    /// <summary>It is called back at every frame: only while something of it moves.</summary>
    public bool hasFrames { get; private set; }

    /// <summary>Empty for none.</summary>
    public Rect hole => _holeShape.hole;

    private static double lowest => LowestBubble + LowestBubbleGrowth * (UITextStyleManager.scale - 1);

    private static bool isStill => Tween.isInstant || MotionSettings.reduceMotion;

    private bool hasHand => _advance != Advance.Next && hole.Height > 0;

    private bool wantsFrames => IsVisible && (Opacity != (isShown ? 1 : 0) || (isShown && !isStill && !_shell.isMinimized));

    private GuideLayout layout => LayOut(Bounds.Size);

    public void ShowStep(GuideCue cue) => Show(cue, cue.advance == Advance.Tap ? null : "Guide_Next", true, []);

    public void ShowEnd(string text, IEnumerable<string> tutos) => Show(new("", text, [], Advance.Next, GuideCharacter.Pose.Happy), "Guide_Done", false, tutos);

    public void SetNextEnabled(bool on) => bubble._nextButton.IsEnabled = on;

    /// <summary>Clicks and keys reach the screens again at once, while it fades.</summary>
    public void Hide()
    {
        _shown?.End();
        (_targets, _alert, _alertLight, IsHitTestVisible) = ([], [], [], false);
        Animate();
    }

    /// <summary>Keeps up with targets that move, and brings back one that has been scrolled away.</summary>
    public void Follow()
    {
        MoveHole();
        if (hole == default)
            ScrollToTarget();
        KeepKeyboard();
        Animate();
    }

    /// <summary>The bubble keeps to the room beside the hole. Where there is too little, it spares only a hole that is to be used.</summary>
    protected override Size MeasureOverride(Size availableSize)
    {
        var place = LayOut(availableSize);
        bubble.Measure(new Size(place.bubbleWidth, place.room >= lowest ? place.room : _holeShape.isOpen ? lowest : place.fullRoom));
        _character.Measure(GuideCharacter.SIZE);
        _hand.Measure(new Size(GuideHand.SIZE, GuideHand.SIZE));
        _holeShape.Measure(availableSize);
        return default;
    }

    protected override Size ArrangeOverride(Size finalSize)
    {
        var place = LayOut(finalSize);
        var (words, mascot) = place.Place(bubble.DesiredSize.Height);
        _holeShape.Arrange(new Rect(finalSize));
        bubble.Arrange(words);
        _character.Arrange(mascot ?? default);
        _hand.ArrangeAt(place.handTip, place.isHandAbove);
        _hand.Opacity = hasHand ? 1 : 0;
        return finalSize;
    }

    private GuideLayout LayOut(Size window) => new(window, hole, _holeShape.alert, hasHand, lowest);

    private void Show(GuideCue cue, string? nextId, bool canSkip, IEnumerable<string> tutos)
    {
        _shown?.End();
        _shown = _shell.lifetime.CreateChild();
        (_targets, _advance, IsVisible, IsHitTestVisible) = (cue.targets, cue.advance, true, true);
        _holeShape.isOpen = cue.advance != Advance.Next || GuideTargets.Editable(cue.targets);
        _alert = _shell.popups.topPopup == null && GuideAnchors.TryFind(GuideAnchors.ALERT, out var alert) ? alert : [];
        _alertLight = [.. _alert.Select(button => GuideTargets.PartsOf([button]).FirstOrDefault(part => part.Classes.Contains("round")) ?? button)];
        _character.SetPose(cue.pose);
        bubble.Show(cue.title, cue.text, nextId, canSkip, tutos);
        if (isStill)
            bubble._body.Complete();
        SetNextEnabled(cue.advance != Advance.Do);
        _shell.root.RefreshSpoken();
        BringTargetBesideBubble();
        TakeInput(_shown);
        AccessibilityManager.Announce(Spoken(cue), nameof(GuideOverlay));
        Animate();
    }

    /// <summary>"This button" means nothing to who cannot see the hole, unless the keyboard has gone there.</summary>
    private static string Spoken(GuideCue cue)
    {
        var words = cue.title != "" ? $"{cue.title}. {cue.text}" : cue.text;
        var buttons = cue.targets.Where(target => target is Button { IsEffectivelyVisible: true, IsFocused: false });
        var names = buttons.Select(button => ControlAutomationPeer.CreatePeerForElement(button).GetName().TrimEnd('.'));
        return string.Join(" ", names.Select(name => string.Format(L.Get("Guide_Target"), name)).Prepend(words));
    }

    private void BringTargetBesideBubble()
    {
        ScrollToTarget();
        Settle();
        var wanted = bubble.DesiredSize.Height + bubble._scroll.Extent.Height - bubble._scroll.Viewport.Height;
        if (wanted <= layout.room)
            return;
        ScrollToTarget(wanted + GuideLayout.BUBBLE_GAP + GuideLayout.SCREEN_MARGIN);
        Settle();
        if (bubble._scroll.Extent.Height > bubble._scroll.Viewport.Height + 1)
            bubble._title.IsVisible = false; // it would take the few lines that there are from what the step has to say

        void Settle()
        {
            UpdateLayout();
            MoveHole();
            InvalidateMeasure();
            UpdateLayout();
        }
    }

    /// <summary>Of several targets the first is the one that must be seen.</summary>
    private void ScrollToTarget(double roomBelow = 0)
    {
        if (_targets is not [var first, ..])
            return;
        if (_targets.Length > 1)
        {
            GuideTargets.ScrollIntoView(_targets[^1], 0);
            UpdateLayout();
        }
        GuideTargets.ScrollIntoView(first, roomBelow);
    }

    private void MoveHole()
    {
        _holeShape.alert = GuideTargets.BoundsIn(this, _alert);
        _holeShape.alertLight = GuideTargets.BoundsIn(this, _alertLight);
        var seen = GuideTargets.BoundsIn(this, _targets);
        var beside = _targets is [RadioButton] ? 0 : HOLE_PADDING; // tabs stand side by side
        var moved = seen == default ? default : seen.Inflate(new Thickness(beside, HOLE_PADDING)).Intersect(new Rect(Bounds.Size));
        if (moved == hole)
            return;
        _holeShape.hole = moved;
        InvalidateMeasure();
    }

    /// <summary>The first press only brings the rest of the words. A screen reader has them all, and to its user that press would seem lost.</summary>
    private void OnNextClicked()
    {
        if (bubble._body.isTyping && !_shell.accessibility.isReaderListening)
            bubble._body.Complete();
        else
            onNext.Raise();
    }

    private void Animate()
    {
        if (Tween.isInstant)
            Fade(1);
        if (hasFrames || !wantsFrames)
            return;
        hasFrames = true;
        FrameClock.Start(OnFrame);
    }

    private bool OnFrame(TimeSpan step)
    {
        var seconds = step.TotalSeconds;
        Fade(seconds / (isStill ? Tween.CalmFadeSeconds : Tween.FadeSeconds));
        if (isShown)
        {
            MoveHole();
            bubble._body.Type(seconds);
        }
        if (!isStill)
        {
            _character.Move(seconds);
            _hand.Move(seconds);
        }
        return hasFrames = wantsFrames;
    }

    private void Fade(double way)
    {
        Opacity = Math.Clamp(Opacity + (isShown ? way : -way), 0, 1);
        if (isShown || Opacity > 0 || !IsVisible)
            return;
        GiveKeyboardBack();
        IsVisible = false;
        _shell.root.RefreshSpoken();
    }
}
