using System.Numerics;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Raycasting;

public sealed partial class PrioritizedRaycaster
{
    /// <summary>Layers that share one ray, with the memory of what was hovered and clicked in them. A lower order is cast first.</summary>
    public sealed class PrioritizedLayer(int[] layers, int executeOrder)
    {
        private List<ListenerHitPair> _lastHovered = [];
        private List<RaycastHit> _lastSortedHits = [];
        private int _rollCount;

        public int[] layers { get; } = layers;

        public int executeOrder { get; } = executeOrder;

        public Vector2 lastClickPosition { get; private set; }

        /// <summary>A layer that has no name in the current scene adds nothing.</summary>
        public static int GetLayerMask(int[]? layers) => MaskOf(layers ?? [], Scene.current.layers);

        public int GetLayerMask() => GetLayerMask(layers);

        /// <summary>The next click starts with the nearest object again.</summary>
        public void ClearLastClickRayCastData() => _lastSortedHits = [];

        /// <summary>Forgets the hovers without ending them.</summary>
        public void ClearLastHoverRayCastData() => _lastHovered = [];

        internal static int MaskOf(int[] layers, Layers names) => names.GetMask(layers.Select(names.LayerToName));

        internal void TestLastRaycastsConsistancy()
        {
            if (_lastSortedHits.Exists(hit => hit.isGone))
                ClearLastClickRayCastData();
            if (_lastHovered.Exists(pair => pair.hit.isGone))
                ClearLastHoverRayCastData();
        }

        /// <summary>The order in which this click offers its hits: each further click on the same stack starts one deeper.</summary>
        internal List<RaycastHit> HitClickRoll(List<RaycastHit> hits, Vector2 pointerPosition)
        {
            _rollCount = hits.Count > 0 && SortedRayCastSimilar(hits) ? (_rollCount + 1) % hits.Count : 0;
            (_lastSortedHits, lastClickPosition) = (hits, pointerPosition);
            return [.. hits[_rollCount..], .. hits[.._rollCount]];
        }

        internal void CallOnHoverEndAndUpdateLastHovered(List<ListenerHitPair> hovered)
        {
            var ended = _lastHovered.FindAll(pair => !hovered.Exists(pair.IsSameHover));
            _lastHovered = hovered;
            foreach (var (indices, registration, hit) in ended.Where(pair => !pair.hit.isGone))
                registration.listener.OnPrioritizedRaycast(indices, hit, PrioritizedRayCasterEventType.mouseHoverEnded, [hit]);
        }

        private bool SortedRayCastSimilar(List<RaycastHit> hits) =>
            hits.Count == _lastSortedHits.Count && hits.Zip(_lastSortedHits, IsSameTarget).All(same => same);

        private static bool IsSameTarget(RaycastHit now, RaycastHit before) =>
            now.sceneObject == before.sceneObject || (now.container is { } group && group == before.container);
    }
}
