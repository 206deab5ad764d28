using Tovin.Scenes.Model;

namespace Tovin.Scenes.Placement;

/// <summary>Puts its object at a fixed place among its siblings whenever it is enabled or edited.</summary>
public sealed class SetSiblingIndex : Behaviour
{
    /// <summary>Wins over <see cref="alwaysLast"/>.</summary>
    public bool alwaysFirst { get; set; }

    public bool alwaysLast { get; set; }

    public int index { get; set; }

    public bool UseIndex() => !alwaysFirst && !alwaysLast;

    public void SetIndex()
    {
        if (alwaysFirst)
            transform.SetAsFirstSibling();
        else if (alwaysLast)
            transform.SetAsLastSibling();
        else
            transform.SetSiblingIndex(index);
    }

    protected override void OnEnabled() => SetIndex();

    protected internal override void OnValidate() => SetIndex();
}
