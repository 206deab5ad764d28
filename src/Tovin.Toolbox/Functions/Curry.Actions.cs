namespace Tovin.Toolbox.Functions;

/// <summary>Fixes some arguments of a callback now and gives a callback that takes the others.</summary>
public static partial class Curry
{
    public static Action Bind<T0>(Action<T0> action, T0 arg0) =>
        () => action(arg0);

    public static Action Bind<T0, T1>(Action<T0, T1> action, T0 arg0, T1 arg1) =>
        () => action(arg0, arg1);

    public static Action<T1> BindFirst<T0, T1>(Action<T0, T1> action, T0 arg0) =>
        arg1 => action(arg0, arg1);

    public static Action<T0> BindLast<T0, T1>(Action<T0, T1> action, T1 arg1) =>
        arg0 => action(arg0, arg1);

    public static Action Bind<T0, T1, T2>(Action<T0, T1, T2> action, T0 arg0, T1 arg1, T2 arg2) =>
        () => action(arg0, arg1, arg2);

    public static Action<T1, T2> BindFirst<T0, T1, T2>(Action<T0, T1, T2> action, T0 arg0) =>
        (arg1, arg2) => action(arg0, arg1, arg2);

    public static Action<T2> BindFirst<T0, T1, T2>(Action<T0, T1, T2> action, T0 arg0, T1 arg1) =>
        arg2 => action(arg0, arg1, arg2);

    public static Action<T0, T2> BindSecond<T0, T1, T2>(Action<T0, T1, T2> action, T1 arg1) =>
        (arg0, arg2) => action(arg0, arg1, arg2);

    public static Action<T0, T1> BindLast<T0, T1, T2>(Action<T0, T1, T2> action, T2 arg2) =>
        (arg0, arg1) => action(arg0, arg1, arg2);

    public static Action<T0> BindLast<T0, T1, T2>(Action<T0, T1, T2> action, T1 arg1, T2 arg2) =>
        arg0 => action(arg0, arg1, arg2);

    public static Action Bind<T0, T1, T2, T3>(Action<T0, T1, T2, T3> action, T0 arg0, T1 arg1, T2 arg2, T3 arg3) =>
        () => action(arg0, arg1, arg2, arg3);

    public static Action<T1, T2, T3> BindFirst<T0, T1, T2, T3>(Action<T0, T1, T2, T3> action, T0 arg0) =>
        (arg1, arg2, arg3) => action(arg0, arg1, arg2, arg3);

    public static Action<T2, T3> BindFirst<T0, T1, T2, T3>(Action<T0, T1, T2, T3> action, T0 arg0, T1 arg1) =>
        (arg2, arg3) => action(arg0, arg1, arg2, arg3);

    public static Action<T3> BindFirst<T0, T1, T2, T3>(Action<T0, T1, T2, T3> action, T0 arg0, T1 arg1, T2 arg2) =>
        arg3 => action(arg0, arg1, arg2, arg3);

    public static Action<T0, T2, T3> BindSecond<T0, T1, T2, T3>(Action<T0, T1, T2, T3> action, T1 arg1) =>
        (arg0, arg2, arg3) => action(arg0, arg1, arg2, arg3);

    public static Action<T0, T1, T3> BindThird<T0, T1, T2, T3>(Action<T0, T1, T2, T3> action, T2 arg2) =>
        (arg0, arg1, arg3) => action(arg0, arg1, arg2, arg3);

    public static Action<T0, T1, T2> BindLast<T0, T1, T2, T3>(Action<T0, T1, T2, T3> action, T3 arg3) =>
        (arg0, arg1, arg2) => action(arg0, arg1, arg2, arg3);

    public static Action<T0, T1> BindLast<T0, T1, T2, T3>(Action<T0, T1, T2, T3> action, T2 arg2, T3 arg3) =>
        (arg0, arg1) => action(arg0, arg1, arg2, arg3);

    public static Action<T0> BindLast<T0, T1, T2, T3>(Action<T0, T1, T2, T3> action, T1 arg1, T2 arg2, T3 arg3) =>
        arg0 => action(arg0, arg1, arg2, arg3);
}
