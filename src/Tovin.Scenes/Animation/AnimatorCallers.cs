using Tovin.Scenes.Model;

namespace Tovin.Scenes.Animation;

/// <summary>Changes to the parameters of its object's animator, under names that events can call. A call makes every change of that name.</summary>
public sealed class AnimatorCallers : Behaviour
{
    /// <param name="name">What a call asks for.</param>
    /// <param name="sParameter">The animator's parameter that it changes.</param>
    public abstract record Caller(string name, string sParameter)
    {
        public int nParameter => Animator.GetParameterId(sParameter);
    }

    public sealed record FloatCaller(string name, float value, string sParameter) : Caller(name, sParameter);

    public sealed record IntCaller(string name, int value, string sParameter) : Caller(name, sParameter);

    public sealed record BoolCaller(string name, bool value, string sParameter) : Caller(name, sParameter);

    public sealed record SwitchCaller(string name, string sParameter) : Caller(name, sParameter);

    public sealed record TriggerCaller(string name, string sParameter) : Caller(name, sParameter);

    public FloatCaller[] floats { get; set; } = [];

    public BoolCaller[] booleans { get; set; } = [];

    public SwitchCaller[] switches { get; set; } = [];

    public IntCaller[] integers { get; set; } = [];

    public TriggerCaller[] triggers { get; set; } = [];

    private Animator animator => GetComponent<Animator>() ?? throw new InvalidOperationException($"{name} has no animator.");

    public void CallFloat(string sName) => Call(floats, sName, caller => animator.SetFloat(caller.nParameter, caller.value));

    public void CallInteger(string sName) => Call(integers, sName, caller => animator.SetInteger(caller.nParameter, caller.value));

    public void CallBoolean(string sName) => Call(booleans, sName, caller => animator.SetBool(caller.nParameter, caller.value));

    public void CallTrigger(string sName) => Call(triggers, sName, caller => animator.SetTrigger(caller.nParameter));

    public void CallSwitch(string sName) => Call(switches, sName, caller => animator.SetBool(caller.nParameter, !animator.GetBool(caller.nParameter)));

    private static void Call<T>(T[] callers, string sName, Action<T> change) where T : Caller
    {
        foreach (var caller in callers.Where(caller => caller.name == sName))
            change(caller);
    }
}
