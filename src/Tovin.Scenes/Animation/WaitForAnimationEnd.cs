using Tovin.Scenes.Model;

namespace Tovin.Scenes.Animation;

/// <summary>Yielded by a routine to wait until the given layers, or all, have played their state once.</summary>
public sealed class WaitForAnimationEnd(Animator animator, params int[]? nLayerIndexes) : WaitCondition
{
    private readonly int[] m_nLayerIndexes = nLayerIndexes is { Length: > 0 } ? nLayerIndexes : [.. Enumerable.Range(0, animator.layerCount)];

    public override bool keepWaiting => m_nLayerIndexes.Any(layer => animator.IsInTransition(layer) || animator.GetNormalizedTime(layer) < 1);
}
