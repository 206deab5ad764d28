/*
 * Stores an object's placement relative to its parent and works out world values on demand by
 * walking up the parents, so nothing needs refreshing when an ancestor moves. World setters
 * convert back into local values. Matrices follow the row-vector order of System.Numerics, where
 * the left factor acts first; quaternion products run the other way. The tree is held twice, as
 * the parent link and in a sibling list, and SetParent and LeaveTree change both together.
 */
using System.Numerics;

namespace Tovin.Scenes.Model;

/// <summary>Whose axes a rotation is about.</summary>
public enum Space { World, Self }

/// <summary>An object's place in the tree and in space: scaled, then turned, then moved within its parent. Y is up, Z is forward.</summary>
public class Transform : Component
{
    private readonly SiblingList _children = new();

    public Vector3 localPosition { get; set; }

    public Quaternion localRotation { get; set; } = Quaternion.Identity;

    public Vector3 localScale { get; set; } = Vector3.One;

    public Transform? parent { get; private set; }

    public Transform root => SelfAndAncestors().Last();

    public IReadOnlyList<Transform> children => _children;

    public int childCount => _children.Count;

    /// <summary>
    /// Just the quaternion is kept, so angles can read back in another form: (100, 0, 0) comes back
    /// as (80, 180, 180), the same turn.
    /// </summary>
    public Vector3 localEulerAngles
    {
        get => Rotations.ToEuler(localRotation);
        set => localRotation = Rotations.FromEuler(value);
    }

    public Vector3 position
    {
        get => parent?.TransformPoint(localPosition) ?? localPosition;
        set => localPosition = parent?.InverseTransformPoint(value) ?? value;
    }

    public Quaternion rotation
    {
        get => SelfAndAncestors().Aggregate(Quaternion.Identity, (below, above) => above.localRotation * below);
        set => localRotation = Quaternion.Normalize(parent is null ? value : Quaternion.Inverse(parent.rotation) * value);
    }

    public Vector3 eulerAngles
    {
        get => Rotations.ToEuler(rotation);
        set => rotation = Rotations.FromEuler(value);
    }

    /// <summary>The scale in the world; only close to it where a turned object stands under an unevenly scaled one.</summary>
    public Vector3 lossyScale => ScaleOf(localToWorldMatrix, rotation);

    public Vector3 right => Vector3.Transform(Vector3.UnitX, rotation);

    public Vector3 up => Vector3.Transform(Vector3.UnitY, rotation);

    public Vector3 forward => Vector3.Transform(Vector3.UnitZ, rotation);

    public Matrix4x4 localToWorldMatrix => SelfAndAncestors().Aggregate(Matrix4x4.Identity, (below, above) => below * above.localMatrix);

    /// <summary>All zeros for an object that a scale of 0 has flattened.</summary>
    public Matrix4x4 worldToLocalMatrix => Matrix4x4.Invert(localToWorldMatrix, out var inverse) ? inverse : default;

    private Matrix4x4 localMatrix =>
        Matrix4x4.CreateScale(localScale) * Matrix4x4.CreateFromQuaternion(localRotation) * Matrix4x4.CreateTranslation(localPosition);

    /// <summary>Kept by the <see cref="SiblingList"/> that it stands in.</summary>
    internal int slot { get; set; }

    /// <summary>
    /// Follows the current parent, so this must leave its list before the parent changes and join
    /// one after.
    /// </summary>
    private SiblingList siblings => parent?._children ?? scene.rootList;

    public Vector3 TransformPoint(Vector3 point) => Vector3.Transform(point, localToWorldMatrix);

    public Vector3 InverseTransformPoint(Vector3 point) => Vector3.Transform(point, worldToLocalMatrix);

    public void Rotate(Vector3 eulerDegrees, Space relativeTo = Space.Self)
    {
        var turn = Rotations.FromEuler(eulerDegrees);
        // On the right, the turn acts first, about the object's own axes; on the left it acts
        // last, about the world's.
        if (relativeTo == Space.Self)
            localRotation = Quaternion.Normalize(localRotation * turn);
        else
            rotation = turn * rotation;
    }

    public Transform GetChild(int index) => _children[index];

    /// <summary>Makes this the last child of the parent, or a root.</summary>
    public void SetParent(Transform? newParent, bool worldPositionStays = true)
    {
        ObjectDisposedException.ThrowIf(isDestroyed || newParent is { isDestroyed: true }, this);
        if (newParent == parent)
            return;
        if (newParent == this || (childCount > 0 && newParent is not null && newParent.IsChildOf(this)))
            throw new ArgumentException("An object cannot stand below itself.", nameof(newParent));

        // Must run while the old parent is still set, since the present world placement is read
        // through it.
        if (worldPositionStays)
            KeepPlacementUnder(newParent);
        LeaveTree();
        parent = newParent;
        siblings.Add(this);
        sceneObject.RefreshActivity();
    }

    /// <summary>True for the other one itself, too.</summary>
    public bool IsChildOf(Transform other) => SelfAndAncestors().Contains(other);

    public int GetSiblingIndex() => siblings.IndexOf(this);

    /// <summary>An index outside the list means its nearest end.</summary>
    public void SetSiblingIndex(int index)
    {
        // The index is clamped to the count without this one: of three siblings, int.MaxValue
        // becomes 2, the end. One that has left the tree is not found, and so not put back.
        if (siblings.Remove(this))
            siblings.Insert(Math.Clamp(index, 0, siblings.Count), this);
    }

    public void SetAsFirstSibling() => SetSiblingIndex(0);

    public void SetAsLastSibling() => SetSiblingIndex(int.MaxValue);

    public IEnumerable<Transform> SelfAndAncestors()
    {
        for (var above = this; above is not null; above = above.parent)
            yield return above;
    }

    /// <summary>Depth first, parents before children, inactive ones included.</summary>
    public IEnumerable<Transform> SelfAndDescendants()
    {
        var pending = new Stack<Transform>([this]);
        while (pending.TryPop(out var next))
        {
            yield return next;
            // Pushed last to first, so that the first child is popped next. Children are read
            // after the caller has handled their parent, so a caller that changes the tree should
            // take an array first.
            for (var i = next.childCount - 1; i >= 0; i--)
                pending.Push(next._children[i]);
        }
    }

    internal void LeaveTree()
    {
        siblings.Remove(this);
        parent = null;
    }

    internal void MarkDestroyed() => isDestroyed = true;

    private protected override void End() => throw new InvalidOperationException("A transform ends only with its object.");

    private static Vector3 ScaleOf(Matrix4x4 placement, Quaternion rotation)
    {
        // Undoing the turn leaves the scale on the diagonal. An unscaled child turned 90 degrees
        // about Y under a parent scaled (2, 1, 1) gives (1, 1, 2).
        var unturned = placement * Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(rotation));
        return new Vector3(unturned.M11, unturned.M22, unturned.M33);
    }

    private void KeepPlacementUnder(Transform? newParent)
    {
        var newFrame = newParent?.localToWorldMatrix ?? Matrix4x4.Identity;
        // With equal frames the local values already fit. A frame flattened by a scale of 0 has no
        // inverse, so the local values stay and the world placement may change.
        if (newFrame == (parent?.localToWorldMatrix ?? Matrix4x4.Identity) || !Matrix4x4.Invert(newFrame, out var intoNewFrame))
            return;
        // Taken before the local values change, as it is built from them. An unscaled root at x =
        // 14 put under an unturned root at x = 10 with scale 2 gets x = 2 and scale 0.5.
        var placement = localToWorldMatrix * intoNewFrame;
        localRotation = Quaternion.Normalize(Quaternion.Inverse(newParent?.rotation ?? Quaternion.Identity) * rotation);
        localPosition = placement.Translation;
        localScale = ScaleOf(placement, localRotation);
    }
}
