using System.Numerics;
using Tovin.Foundation;
using Tovin.Scenes.Model;
using Tovin.Scenes.Singletons;

namespace Tovin.Scenes.Pools;

/// <summary>Marks a child object that a text label makes for itself when it needs one, for another font or for a picture.</summary>
public sealed class TextSubMesh : CommonToolsBaseUIComponent;

/// <summary>Hands out clones of a template and takes them back, so that they need not be made anew. It grows when none is free.</summary>
public sealed class ObjectPool : Behaviour
{
    private SceneObject? m_template;
    private bool[] m_uiBehaviourStates = [];
    private Queue<SceneObject>? m_instanceList;
    private List<SceneObject>? m_usedList;
    private Transform? m_trContainer;

    /// <summary>How a free clone is parked: inactive, or active with only its interface elements disabled.</summary>
    public bool DisableObjects { get; set; } = true;

    /// <summary>The clones that are handed out; it follows the pool.</summary>
    public IReadOnlyList<SceneObject>? UsedInstanceArray => m_usedList;

    public void Init(SceneObject? template, int nCount, Transform? trContainer, bool bDisableObjects = true) =>
        Init(template, nCount, trContainer, Vector3.Zero, bDisableObjects);

    /// <summary>Does nothing without a template, or a second time.</summary>
    public void Init(SceneObject? template, int nCount, Transform? trContainer, Vector3 v3Position, bool bDisableObjects = true)
    {
        if (!template.IsAlive() || m_instanceList is not null)
            return;
        (m_template, m_trContainer, DisableObjects) = (template, trContainer, bDisableObjects);
        (m_instanceList, m_usedList) = (new(nCount), []);
        for (var i = 0; i < nCount; i++)
            PoolObject(template.Clone(v3Position, Quaternion.Identity));
        m_uiBehaviourStates = Array.ConvertAll(ElementsOf(template), element => element.enabled);
    }

    public SceneObject? GetTemplate() => m_template;

    public int GetPooledInstanceCount() => m_instanceList?.Count ?? -1;

    public int GetUsedInstanceCount() => m_usedList?.Count ?? -1;

    public SceneObject[]? CopyInstanceArray() => m_instanceList?.ToArray();

    public SceneObject[]? CopyUsedInstanceArray() => m_usedList?.ToArray();

    public SceneObject? GetInstance(Vector3 v3Position = default) => GetInstance(v3Position, transform);

    public SceneObject? GetInstance(Transform? trans) => GetInstance(Vector3.Zero, trans);

    /// <summary>The clone that has been free longest, or a new one, at that place within the parent.</summary>
    public SceneObject? GetInstance(Vector3 v3Position, Transform? trans)
    {
        if (m_instanceList is null || m_usedList is null || !m_template.IsAlive())
            return null;
        var instance = m_instanceList.TryDequeue(out var free) ? free : m_template.Clone(v3Position, Quaternion.Identity, trans);
        if (instance.isDestroyed)
        {
            AppLog.Warning("Pool instance is null!");
            return null;
        }
        m_usedList.Add(instance);
        instance.transform.SetParent(trans);
        instance.transform.localPosition = v3Position;
        if (DisableObjects)
            instance.SetActive(true);
        else
            RestoreElements(instance, m_template.name);
        return instance;
    }

    public void PoolObject(SceneObject? instance)
    {
        if (m_instanceList is null || !instance.IsAlive())
            return;
        if (DisableObjects)
            instance.SetActive(false);
        else
            Array.ForEach(ElementsOf(instance), element => element.enabled = false);

        var parked = instance.transform;
        if (m_trContainer.IsAlive())
        {
            parked.SetParent(m_trContainer, worldPositionStays: false);
            (parked.localPosition, parked.localScale) = (Vector3.Zero, Vector3.One);
        }
        parked.localRotation = Quaternion.Identity;
        m_instanceList.Enqueue(instance);
        m_usedList?.Remove(instance);
    }

    /// <summary>Destroys all clones, free or not; the pool can be initialised again.</summary>
    public void Destroy()
    {
        SceneObject[] clones = [.. m_instanceList ?? [], .. m_usedList ?? []];
        (m_template, m_uiBehaviourStates, m_instanceList, m_usedList, m_trContainer) = (null, [], null, null, null);
        Array.ForEach(clones, DestroyImmediate);
    }

    protected override void OnDestroyed() => Destroy();

    private static CommonToolsBaseUIComponent[] ElementsOf(SceneObject tree) =>
        tree.GetComponentsInChildren<CommonToolsBaseUIComponent>(includeInactive: true);

    private void RestoreElements(SceneObject instance, string templateName)
    {
        var elements = ElementsOf(instance);
        if (elements.Length != m_uiBehaviourStates.Length)
        {
            foreach (var subMesh in elements.OfType<TextSubMesh>())
                DestroyImmediate(subMesh.sceneObject);
            elements = ElementsOf(instance);
        }
        if (elements.Length != m_uiBehaviourStates.Length)
            AppLog.Error($"ObjectPool {templateName} - not same size {m_uiBehaviourStates.Length} / {elements.Length}");
        foreach (var (element, state) in elements.Zip(m_uiBehaviourStates))
            element.enabled = state;
    }
}
