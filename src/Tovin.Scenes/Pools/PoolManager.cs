using Tovin.Scenes.Model;
using Tovin.Scenes.Singletons;

namespace Tovin.Scenes.Pools;

/// <summary>Keeps one <see cref="ObjectPool"/> for each name. The manager created last is the one in use; it survives scene loads.</summary>
public sealed class PoolManager : CommonToolsBaseComponent
{
    /// <summary>A component of a template, and so of each of its clones.</summary>
    public interface IPoolable
    {
        /// <summary>Called before its object is parked.</summary>
        void OnPooled();

        string GetPoolName();

        SceneObject GetSceneObject();
    }

    private const int InitialClones = 10;

    private readonly Dictionary<string, ObjectPool> m_objectPoolPerTemplate = [];

    public static PoolManager? Instance { get; private set; }

    /// <summary>Those that carry an <see cref="IPoolable"/> get a pool when the manager is created.</summary>
    public SceneObject?[] m_templatesToPool { get; set; } = [];

    /// <summary>Creates the manager too, when there is none. Does nothing more when the name has its pool.</summary>
    public static void CreatePoolFromTemplate(IPoolable poolableTemplate, bool bDisabledObjectOnPool)
    {
        var manager = Instance ?? new SceneObject(nameof(PoolManager)).AddComponent<PoolManager>();
        var poolName = poolableTemplate.GetPoolName();
        if (manager.m_objectPoolPerTemplate.ContainsKey(poolName))
            return;
        var pool = new SceneObject("Pool_" + poolName).AddComponent<ObjectPool>();
        pool.transform.SetParent(manager.transform, worldPositionStays: false);

        // Listed before the clones are made: their creation may ask for this very pool.
        manager.m_objectPoolPerTemplate[poolName] = pool;
        pool.Init(poolableTemplate.GetSceneObject(), InitialClones, pool.transform, bDisabledObjectOnPool);
    }

    public static SceneObject? GetInstance(string sPoolableName) => FindPool(sPoolableName)?.GetInstance();

    /// <summary>False when there is no pool of its name.</summary>
    public static bool PoolObject(IPoolable poolableInstance)
    {
        if (FindPool(poolableInstance.GetPoolName()) is not { } pool)
            return false;
        poolableInstance.OnPooled();
        pool.PoolObject(poolableInstance.GetSceneObject());
        return true;
    }

    /// <summary>Destroys the clones of all pools.</summary>
    public static void DestroyAll() => Instance?.DestroyClones();

    /// <summary>Destroys all clones and forgets the pools and the manager.</summary>
    public static void ClearAllReferences() => Instance?.Clear();

    protected override void OnCreated()
    {
        base.OnCreated();
        transform.root.sceneObject.survivesSceneLoads = true;
        Instance = this;
        foreach (var poolable in m_templatesToPool.Select(template => template?.GetComponent<IPoolable>()).OfType<IPoolable>())
            CreatePoolFromTemplate(poolable, bDisabledObjectOnPool: false);
    }

    protected override void OnDestroyed()
    {
        Clear();
        base.OnDestroyed();
    }

    private static ObjectPool? FindPool(string poolName) => Instance?.m_objectPoolPerTemplate.GetValueOrDefault(poolName);

    private void DestroyClones()
    {
        foreach (var pool in m_objectPoolPerTemplate.Values)
            pool.Destroy();
    }

    /// <summary>A manager that was replaced leaves its successor alone.</summary>
    private void Clear()
    {
        DestroyClones();
        m_templatesToPool = [];
        m_objectPoolPerTemplate.Clear();
        if (Instance == this)
            Instance = null;
    }
}
