using Tovin.Scenes.Model;

namespace Tovin.Scenes.Animation;

/// <summary>The state machine of an animated object: its parameters, and which state each of its layers plays.</summary>
public sealed class Animator : Behaviour
{
    private static readonly Dictionary<string, int> ParameterIds = [];

    private readonly Dictionary<int, float> _floats = [];
    private readonly Dictionary<int, int> _integers = [];
    private readonly Dictionary<int, bool> _booleans = [];
    private readonly HashSet<int> _triggers = [];
    private readonly Dictionary<int, Playback> _layers = [];

    public int layerCount { get; set; } = 1;

    /// <summary>The number that stands for a parameter's name, the same in every animator.</summary>
    public static int GetParameterId(string name)
    {
        ParameterIds.TryAdd(name, ParameterIds.Count + 1);
        return ParameterIds[name];
    }

    public float GetFloat(int id) => _floats.GetValueOrDefault(id);

    public void SetFloat(int id, float value) => _floats[id] = value;

    public int GetInteger(int id) => _integers.GetValueOrDefault(id);

    public void SetInteger(int id, int value) => _integers[id] = value;

    public bool GetBool(int id) => _booleans.GetValueOrDefault(id);

    public void SetBool(int id, bool value) => _booleans[id] = value;

    public void SetTrigger(int id) => _triggers.Add(id);

    /// <summary>Whether the trigger was set; it is not any more.</summary>
    public bool ConsumeTrigger(int id) => _triggers.Remove(id);

    /// <summary>Starts a state of that length on a layer; during its first seconds the state before it may still fade out.</summary>
    public void Play(string state, float seconds, int layer = 0, float transitionSeconds = 0) =>
        _layers[CheckLayer(layer)] = new Playback(state, seconds, transitionSeconds);

    public string? GetState(int layer) => _layers.GetValueOrDefault(CheckLayer(layer))?.state;

    public bool IsInTransition(int layer) => _layers.TryGetValue(CheckLayer(layer), out var playback) && playback.elapsed < playback.transitionSeconds;

    /// <summary>How many times the state has played. A layer with nothing to play counts as played once.</summary>
    public float GetNormalizedTime(int layer) =>
        _layers.TryGetValue(CheckLayer(layer), out var playback) && playback.seconds > 0 ? playback.elapsed / playback.seconds : 1;

    protected override void OnUpdate()
    {
        foreach (var playback in _layers.Values)
            playback.elapsed += scene.deltaTime;
    }

    private int CheckLayer(int layer) =>
        layer >= 0 && layer < layerCount ? layer : throw new ArgumentOutOfRangeException(nameof(layer), layer, "The animator has no such layer.");

    private sealed record Playback(string state, float seconds, float transitionSeconds)
    {
        public float elapsed { get; set; }
    }
}
