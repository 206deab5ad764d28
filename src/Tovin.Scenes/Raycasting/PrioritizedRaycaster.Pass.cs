/*
 * Carries out one pointer pass: the begin listeners hear of it, then hover and button events go
 * out, then the clicks. Each step takes its hits from CastEachGroup, group by group in the order
 * of the layers list, and hands them singly to Offer, which calls the listeners by their order.
 * The groups remember between passes what was hovered and how deep repeated clicks have gone.
 */
using System.Numerics;
using Tovin.Scenes.Drawing;
using Tovin.Scenes.Model;
using Tovin.Scenes.Viewing;
using EventType = Tovin.Scenes.Raycasting.PrioritizedRaycaster.PrioritizedRayCasterEventType;

namespace Tovin.Scenes.Raycasting;

public sealed partial class PrioritizedRaycaster
{
    private const float DebugRayLength = 100;

    /// <summary>One pass at the place where the pointer is.</summary>
    public void RayCastMouse(ClickData? leftClick, ClickData? rightClick, bool mouseDown, bool mouseUp) =>
        RayCastMouse(leftClick, rightClick, mouseDown, mouseUp, pointer.position);

    /// <summary>One pass: hover, press and release first, then the click, then the right click.</summary>
    public void RayCastMouse(ClickData? leftClick, ClickData? rightClick, bool mouseDown, bool mouseUp, Vector3 mousePosition)
    {
        foreach (var listener in IDOnBeginRaycast)
            listener.OnBeginRaycast(leftClick, rightClick, mouseDown, mouseUp, mousePosition);
        // A pass that stops here ends no hovers; they stay remembered for a later pass.
        if (!_camera.IsAlive() || !_camera.pixelRect.Contains(mousePosition.X, mousePosition.Y))
            return;

        // When press and release fall in the same frame, only clickDown is sent.
        var buttonEvent = mouseDown ? EventType.clickDown : mouseUp ? EventType.clickUp : EventType.None;
        Hover(_camera, mousePosition.AsVector2(), buttonEvent);
        if (leftClick is { isDoubleClick: true })
            OfferNearestOfEachGroup(_camera, leftClick, EventType.doubleClick);
        else if (leftClick is not null)
            Click(_camera, leftClick, mousePosition.AsVector2());
        if (rightClick is not null)
            OfferNearestOfEachGroup(_camera, rightClick, EventType.rightClick);
    }

    private void Hover(Camera camera, Vector2 position, EventType buttonEvent)
    {
        foreach (var (group, hits) in CastEachGroup(camera, position))
        {
            List<ListenerHitPair> hovered = [];
            foreach (var hit in hits)
            {
                // A consumed hover hides the hits behind it in this group, but later groups still
                // get theirs.
                if (Offer(group, hit, EventType.mouseHover, hits, hovered))
                    break;
            }
            // Runs for an empty list too, which ends the group's earlier hovers, and before the
            // button event, so listeners hear of an ended hover before the press.
            group.CallOnHoverEndAndUpdateLastHovered(hovered);
            // Only the nearest hit gets the button event. Once it is consumed, later groups are
            // not cast in this step and keep their hover memory as it was.
            if (buttonEvent != EventType.None && hits.Count > 0 && Offer(group, hits[0], buttonEvent, hits))
                return;
        }
    }

    private void Click(Camera camera, ClickData click, Vector2 pointerPosition)
    {
        var ray = camera.ScreenPointToRay(click.position);
        foreach (var (group, hits) in CastEachGroup(camera, click.position))
        {
            var (color, seconds) = group.layers.Length > 1 ? (ColorF.green, 20) : (ColorF.red, 2);
            DebugDrawer.DrawLine(ray.origin, ray.GetPoint(DebugRayLength), color, seconds);
            // With hits A, B, C the first click offers A, B, C and the next on the same stack B,
            // C, A, until one is consumed. Listeners still receive the full list nearest first.
            // The ray starts from where the button went down, while the roll remembers the
            // pointer's present position.
            if (group.HitClickRoll(hits, pointerPosition).Exists(hit => Offer(group, hit, EventType.click, hits)))
                return;
            if (hits.Count == 0)
                group.CallOnHoverEndAndUpdateLastHovered([]);
        }
    }

    /// <summary>Consuming the event keeps it from no other group.</summary>
    private void OfferNearestOfEachGroup(Camera camera, ClickData click, EventType eventType)
    {
        foreach (var (group, hits) in CastEachGroup(camera, click.position))
        {
            if (hits.Count > 0)
                Offer(group, hits[0], eventType, hits);
            else
                group.CallOnHoverEndAndUpdateLastHovered([]);
        }
    }

    /// <summary>A group's ray is cast only when its turn comes, so it finds the scene as the listeners have left it.</summary>
    private IEnumerable<(PrioritizedLayer group, List<RaycastHit> hits)> CastEachGroup(Camera camera, Vector2 pixel)
    {
        var ray = camera.ScreenPointToRay(pixel);
        // The copy lets listeners change the list of groups during the pass.
        foreach (var group in layers.ToArray())
        {
            var mask = PrioritizedLayer.MaskOf(group.layers, scene.layers);
            yield return (group, ClearHitList(RayCastTools.RaycastAll(scene, ray, camera.farClipPlane, mask)));
        }
    }

    /// <summary>Keeps only the nearest hit of colliders that count as one target.</summary>
    private static List<RaycastHit> ClearHitList(List<RaycastHit> hits)
    {
        HashSet<RaycastedCollidersContainer> seen = [];
        // The hits arrive nearest first, so the first one seen of a container is its nearest. Hits
        // without a container all stay.
        return hits.FindAll(hit => hit.container is not { } container || seen.Add(container));
    }

    /// <summary>Whether a listener consumed the event. Those of the consumer's own order still get it.</summary>
    private bool Offer(PrioritizedLayer group, RaycastHit hit, EventType eventType, List<RaycastHit> hits, List<ListenerHitPair>? offered = null)
    {
        int? consumerOrder = null;
        // Listeners may come and go while they are called.
        foreach (var registration in _listeners.ToArray().Where(_listeners.Contains))
        {
            // Needs the listeners sorted by order, as AddListener keeps them. With orders 0, 0, 5
            // and the first consuming, the second is still called and the third is not. While
            // nothing is consumed the comparison with null is false.
            if (registration.executeOrder > consumerOrder)
                break;
            // Noted before the call, so a listener that consumes the hover is also told of its
            // end.
            offered?.Add(new ListenerHitPair([.. group.layers], registration, hit));
            if (registration.listener.OnPrioritizedRaycast(group.layers, hit, eventType, hits))
                consumerOrder = registration.executeOrder;
        }
        return consumerOrder is not null;
    }
}
