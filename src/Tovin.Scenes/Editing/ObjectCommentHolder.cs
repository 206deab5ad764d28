using Tovin.Scenes.Model;

namespace Tovin.Scenes.Editing;

/// <summary>A developer's note in a scene. Its object stays out of the development tools' lists.</summary>
public sealed class ObjectCommentHolder : Behaviour
{
    public string text { get; set; } = "";

    protected override void OnEnabled() => sceneObject.hideFlags = HideFlags.HideInHierarchy | HideFlags.HideInInspector;
}
