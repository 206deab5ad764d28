using System.Drawing;
using System.Numerics;
using Tovin.Foundation;
using Tovin.Scenes.Model;
using Tovin.Scenes.Viewing;

namespace Tovin.Scenes.Raycasting;

/// <summary>
/// Sits on a camera and turns the pointer into events on the objects under it, offered to listeners by their priority.
/// Clicking the same spot again goes through the objects that are stacked there.
/// </summary>
public sealed partial class PrioritizedRaycaster : Behaviour
{
    private const float MaxClickSeconds = 0.18f;
    private const float ClickShareOfDiagonal = 0.02f;
    private const float ResetShareOfDiagonal = 0.05f;

    private readonly List<PrioritizedListener<IPrioritizedRaycastListener>> _listeners = [];
    private readonly Dictionary<PointerButton, ClickData> _presses = [];
    private Camera? _camera;

    /// <summary>The layer groups. After a change call <see cref="SortLayers"/>; creation does so by itself.</summary>
    public List<PrioritizedLayer> layers { get; set; } = [];

    public InterfaceDelegate<IBeginRaycastListener> IDOnBeginRaycast { get; } = new();

    private Pointer pointer => Pointer.Of(scene);

    public static string PrintLayers(PrioritizedLayer layer) => $"[{string.Join(", ", layer.layers)}]";

    public static bool MouseInRange(Vector2 a, Vector2 b, float maxSquaredScreenDistance) => Vector2.DistanceSquared(a, b) <= maxSquaredScreenDistance;

    /// <summary>The ranges are shares of the camera's diagonal, so they follow its size.</summary>
    public bool MouseInRange(Vector2 a, Vector2 b, ScreenDistanceType type)
    {
        var size = (_camera?.pixelRect.Size ?? SizeF.Empty).ToVector2();
        var share = type == ScreenDistanceType.nextClickDistance ? ResetShareOfDiagonal : ClickShareOfDiagonal;
        return MouseInRange(a, b, (size * share).LengthSquared());
    }

    /// <summary>A lower order is offered an event first.</summary>
    public void AddListener(IPrioritizedRaycastListener listener, int executeOrder) =>
        _listeners.Insert(_listeners.FindLastIndex(other => other.executeOrder <= executeOrder) + 1, new(listener, executeOrder));

    public void RemoveListener(IPrioritizedRaycastListener listener) => _listeners.RemoveAll(registration => registration.listener == listener);

    public void SortLayers() => layers = [.. layers.OrderBy(group => group.executeOrder)];

    protected override void OnCreated()
    {
        _camera = GetComponent<Camera>();
        SortLayers();
    }

    protected override void OnUpdate()
    {
        foreach (var group in layers)
        {
            group.TestLastRaycastsConsistancy();
            if (!MouseInRange(pointer.position.AsVector2(), group.lastClickPosition, ScreenDistanceType.nextClickDistance))
                group.ClearLastClickRayCastData();
        }

        if (!pointer.isOverInterface)
        {
            RayCastMouse(
                GetClickState(PointerButton.Primary), GetClickState(PointerButton.Secondary),
                pointer.WasPressedThisFrame(PointerButton.Primary), pointer.WasReleasedThisFrame(PointerButton.Primary));
        }
    }

    protected override void OnDestroyed()
    {
        IDOnBeginRaycast.Clear();
        _listeners.Clear();
        _presses.Clear();
        layers = [];
    }

    /// <summary>The click that this frame completes: a release soon after its press and close to it.</summary>
    private ClickData? GetClickState(PointerButton button)
    {
        var position = pointer.position.AsVector2();
        if (pointer.WasPressedThisFrame(button))
            _presses[button] = new ClickData(position, scene.time);
        if (!pointer.WasReleasedThisFrame(button) || !_presses.Remove(button, out var press))
            return null;
        return scene.time - press.clickTime <= MaxClickSeconds && MouseInRange(position, press.position, ScreenDistanceType.click) ? press : null;
    }
}
