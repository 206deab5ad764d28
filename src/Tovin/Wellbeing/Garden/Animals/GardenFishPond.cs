using System.Numerics;

namespace Tovin.Wellbeing;

/// <summary>The pond of the last stage: one fish at a time leaps out of it, never the same kind twice in a row.</summary>
public sealed class GardenFishPond : Behaviour
{
    private const int None = -1;

    private static readonly (float, float) HiddenGapRangeSec = (3, 5);
    private static readonly (float, float) SpeedJitterRange = (0.85f, 1.2f);

    /// <summary>Where each kind leaps, seen from the middle of the pond.</summary>
    private static readonly Vector2[] Spots = [new(-125, -62), new(185, 10), new(10, -76)];

    private readonly FishArcMotion[] _variants;
    private int _poolSize;
    private int _lastShown = None;
    private int _debugLoop = None;
    private double _switchTime;

    private GardenFishPond(FishArcMotion[] variants) => _variants = variants;

    public int VariantSlots => _variants.Length;

    /// <summary>The kind that is in the air, or -1.</summary>
    public int current { get; private set; } = None;

    public static GardenFishPond AddTo(SceneNode stage, Vector2 middle) =>
        stage.Attach(new GardenFishPond([.. Spots.Select((spot, kind) => FishArcMotion.AddTo(stage, middle + spot, $"fish-{kind + 1}"))]));

    /// <summary>How many kinds live in it.</summary>
    public void SetVariantCount(int count)
    {
        count = Math.Clamp(count, 0, VariantSlots);
        if (count == _poolSize)
            return;
        _poolSize = count;
        if (current == None || current >= count)
            HideAndScheduleNext();
    }

    /// <summary>For testers: one kind leaps again and again. Any number that is no kind ends that.</summary>
    public void SetDebugLoop(int index)
    {
        index = index >= 0 && index < VariantSlots ? index : None;
        if (index == _debugLoop)
            return;
        _debugLoop = index;
        HideAndScheduleNext();
    }

    protected override void Update()
    {
        if (current != None)
        {
            if (_variants[current].animator.normalizedTime >= 1)
                HideAndScheduleNext();
        }
        else if (_debugLoop != None)
        {
            Reveal(_debugLoop);
        }
        else if (_poolSize > 0 && now >= _switchTime && !MotionSettings.reduceMotion)
        {
            Reveal(_lastShown = PickNext());
        }
    }

    private int PickNext()
    {
        var kind = random.Next(_poolSize);
        return _poolSize > 1 && kind == _lastShown ? PickNext() : kind;
    }

    private void Reveal(int kind)
    {
        current = kind;
        var fish = _variants[kind];
        fish.node.parent!.scale = new Vector2(Happens(0.5f) ? -1 : 1, 1); // from the same spot, the other way
        fish.node.active = true;
        fish.animator.speed = Rand(SpeedJitterRange);
    }

    private void HideAndScheduleNext()
    {
        if (current != None)
            _variants[current].node.active = false;
        current = None;
        _switchTime = now + Rand(HiddenGapRangeSec);
    }
}
