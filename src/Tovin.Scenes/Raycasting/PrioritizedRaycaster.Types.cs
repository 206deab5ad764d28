using System.Numerics;
using Tovin.Foundation;

namespace Tovin.Scenes.Raycasting;

public sealed partial class PrioritizedRaycaster
{
    [Flags]
    public enum PrioritizedRayCasterEventType
    {
        None = 0,
        mouseHoverEnded = 1,
        mouseHover = 2,
        clickDown = 4,
        clickUp = 8,
        click = 16,
        doubleClick = 32,
        rightClick = 64,
    }

    public enum ScreenDistanceType { click, doubleClickDistance, nextClickDistance }

    /// <summary>Is offered what the pointer does to objects.</summary>
    public interface IPrioritizedRaycastListener
    {
        /// <summary>True consumes the event: listeners of a later order do not get it.</summary>
        bool OnPrioritizedRaycast(int[] layers, RaycastHit hit, PrioritizedRayCasterEventType eventType, IReadOnlyList<RaycastHit> raycastsList);
    }

    /// <summary>Hears of every pass before a ray is cast.</summary>
    public interface IBeginRaycastListener
    {
        void OnBeginRaycast(ClickData? leftClick, ClickData? rightClick, bool mouseDown, bool mouseUp, Vector3 mousePosition);
    }

    /// <summary>Where and when the button of a click went down.</summary>
    public sealed class ClickData
    {
        public ClickData(Vector2 position, float clickTime) => (this.position, this.clickTime) = (position, clickTime);

        /// <summary>The double click halfway between two clicks.</summary>
        public ClickData(ClickData? first, ClickData? second)
        {
            if (first is null || second is null)
                AppLog.Error("One of the given click for double click is null, this constructor  will not work as expected !");
            else
                (isDoubleClick, position, clickTime) = (true, (first.position + second.position) / 2, (first.clickTime + second.clickTime) / 2);
        }

        public bool isDoubleClick { get; }

        public Vector2 position { get; }

        public float clickTime { get; }
    }

    /// <summary>One registration: a listener that was added twice has two.</summary>
    internal sealed class PrioritizedListener<T>(T listener, int executeOrder)
    {
        public T listener { get; } = listener;

        public int executeOrder { get; } = executeOrder;
    }

    /// <summary>A listener that was offered a hover, and is owed its end.</summary>
    internal sealed record ListenerHitPair(int[] layers, PrioritizedListener<IPrioritizedRaycastListener> listener, RaycastHit hit)
    {
        /// <summary>The pointer may have moved within the object.</summary>
        public bool IsSameHover(ListenerHitPair other) =>
            listener == other.listener && hit.sceneObject == other.hit.sceneObject
            && layers.Length == other.layers.Length && layers.All(other.layers.Contains);
    }
}
