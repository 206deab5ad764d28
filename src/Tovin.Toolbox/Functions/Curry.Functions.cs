namespace Tovin.Toolbox.Functions;

public static partial class Curry
{
    public static Func<TResult> Bind<T0, TResult>(Func<T0, TResult> function, T0 arg0) =>
        () => function(arg0);

    public static Func<TResult> Bind<T0, T1, TResult>(Func<T0, T1, TResult> function, T0 arg0, T1 arg1) =>
        () => function(arg0, arg1);

    public static Func<T1, TResult> BindFirst<T0, T1, TResult>(Func<T0, T1, TResult> function, T0 arg0) =>
        arg1 => function(arg0, arg1);

    public static Func<T0, TResult> BindLast<T0, T1, TResult>(Func<T0, T1, TResult> function, T1 arg1) =>
        arg0 => function(arg0, arg1);

    public static Func<TResult> Bind<T0, T1, T2, TResult>(Func<T0, T1, T2, TResult> function, T0 arg0, T1 arg1, T2 arg2) =>
        () => function(arg0, arg1, arg2);

    public static Func<T1, T2, TResult> BindFirst<T0, T1, T2, TResult>(Func<T0, T1, T2, TResult> function, T0 arg0) =>
        (arg1, arg2) => function(arg0, arg1, arg2);

    public static Func<T2, TResult> BindFirst<T0, T1, T2, TResult>(Func<T0, T1, T2, TResult> function, T0 arg0, T1 arg1) =>
        arg2 => function(arg0, arg1, arg2);

    public static Func<T0, T2, TResult> BindSecond<T0, T1, T2, TResult>(Func<T0, T1, T2, TResult> function, T1 arg1) =>
        (arg0, arg2) => function(arg0, arg1, arg2);

    public static Func<T0, T1, TResult> BindLast<T0, T1, T2, TResult>(Func<T0, T1, T2, TResult> function, T2 arg2) =>
        (arg0, arg1) => function(arg0, arg1, arg2);

    public static Func<T0, TResult> BindLast<T0, T1, T2, TResult>(Func<T0, T1, T2, TResult> function, T1 arg1, T2 arg2) =>
        arg0 => function(arg0, arg1, arg2);

    public static Func<TResult> Bind<T0, T1, T2, T3, TResult>(Func<T0, T1, T2, T3, TResult> function, T0 arg0, T1 arg1, T2 arg2, T3 arg3) =>
        () => function(arg0, arg1, arg2, arg3);

    public static Func<T1, T2, T3, TResult> BindFirst<T0, T1, T2, T3, TResult>(Func<T0, T1, T2, T3, TResult> function, T0 arg0) =>
        (arg1, arg2, arg3) => function(arg0, arg1, arg2, arg3);

    public static Func<T2, T3, TResult> BindFirst<T0, T1, T2, T3, TResult>(Func<T0, T1, T2, T3, TResult> function, T0 arg0, T1 arg1) =>
        (arg2, arg3) => function(arg0, arg1, arg2, arg3);

    public static Func<T3, TResult> BindFirst<T0, T1, T2, T3, TResult>(Func<T0, T1, T2, T3, TResult> function, T0 arg0, T1 arg1, T2 arg2) =>
        arg3 => function(arg0, arg1, arg2, arg3);

    public static Func<T0, T2, T3, TResult> BindSecond<T0, T1, T2, T3, TResult>(Func<T0, T1, T2, T3, TResult> function, T1 arg1) =>
        (arg0, arg2, arg3) => function(arg0, arg1, arg2, arg3);

    public static Func<T0, T1, T3, TResult> BindThird<T0, T1, T2, T3, TResult>(Func<T0, T1, T2, T3, TResult> function, T2 arg2) =>
        (arg0, arg1, arg3) => function(arg0, arg1, arg2, arg3);

    public static Func<T0, T1, T2, TResult> BindLast<T0, T1, T2, T3, TResult>(Func<T0, T1, T2, T3, TResult> function, T3 arg3) =>
        (arg0, arg1, arg2) => function(arg0, arg1, arg2, arg3);

    public static Func<T0, T1, TResult> BindLast<T0, T1, T2, T3, TResult>(Func<T0, T1, T2, T3, TResult> function, T2 arg2, T3 arg3) =>
        (arg0, arg1) => function(arg0, arg1, arg2, arg3);

    public static Func<T0, TResult> BindLast<T0, T1, T2, T3, TResult>(Func<T0, T1, T2, T3, TResult> function, T1 arg1, T2 arg2, T3 arg3) =>
        arg0 => function(arg0, arg1, arg2, arg3);
}
