/*
 * Uses reflection to run every static method of Curry with a recording callback. Type parameters
 * become strings and arguments are named by their place, so "0", "1", "2" in the record shows
 * whether each landed where it belongs.
 */
using System.Linq.Expressions;
using Tovin.Toolbox.Functions;

namespace Tovin.Toolbox.Tests.Functions;

public class CurryTests
{
    [Fact]
    public void EveryShapePutsItsArgumentsInTheirPlaces()
    {
        var shapes = typeof(Curry).GetMethods().Where(method => method.IsStatic).ToList();
        foreach (var shape in shapes)
        {
            var method = shape.MakeGenericMethod([.. shape.GetGenericArguments().Select(_ => typeof(string))]);
            var seen = new List<string[]>();
            var wrapped = Recorder(method.GetParameters()[0].ParameterType, seen);
            var all = Enumerable.Range(0, wrapped.GetType().GetMethod("Invoke")!.GetParameters().Length).Select(place => $"{place}").ToArray();
            var count = method.GetParameters().Length - 1;
            // With three places and one bound value, BindThird and BindLast take "2", BindSecond
            // takes "1" and other names take "0". The rest is passed later, in order.
            var bound = shape.Name switch { "BindSecond" => all[1..2], "BindThird" => all[2..3], "BindLast" => all[^count..], _ => all[..count] };

            var result = ((Delegate)method.Invoke(null, [wrapped, .. bound])!).DynamicInvoke([.. all.Except(bound)]);

            Assert.Equal(all, Assert.Single(seen));
            Assert.Equal(wrapped.Method.ReturnType == typeof(void) ? null : "result", result);
        }
        // Guards against a loop that passes because it found too few methods.
        Assert.Equal(38, shapes.Count);
    }

    /// <summary>A callback of any type that notes its arguments.</summary>
    private static Delegate Recorder(Type type, List<string[]> seen)
    {
        var arguments = type.GetMethod("Invoke")!.GetParameters().Select(_ => Expression.Parameter(typeof(string))).ToArray();
        var note = Expression.Call(Expression.Constant(seen), "Add", null, Expression.NewArrayInit(typeof(string), arguments));
        // For a void delegate type the lambda discards the block's value, so one body serves both
        // kinds.
        return Expression.Lambda(type, Expression.Block(note, Expression.Constant("result")), arguments).Compile();
    }
}
