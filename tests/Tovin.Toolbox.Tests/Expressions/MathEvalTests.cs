/*
 * Tests the expression evaluator in three ways: fixed texts with their results or error messages,
 * handlers that add or replace symbols and functions, and random input. RandomTree writes an
 * expression together with its value, which gives an independent answer to compare with. Both
 * random tests use fixed seeds, so a failure can be repeated.
 */
using System.Globalization;
using Tovin.Toolbox.Expressions;
using Math = Tovin.Toolbox.Expressions.Math;

namespace Tovin.Toolbox.Tests.Expressions;

public class MathEvalTests
{
    private readonly MathEval _evaluator = new();

    /// <summary>
    /// Powers group from the left, so 2 ^ 3 ^ 2 is 8 ^ 2 = 64, and a sign binds tighter than a
    /// power, so -2 ^ 2 is 4. An empty argument counts as 0. Halves round to even: round(2.5) is 2,
    /// which gives 2 + 10 - 100 = -88.
    /// </summary>
    [Theory]
    [InlineData(" ", 0)]
    [InlineData("2 ^ 3 ^ 2", 64)]
    [InlineData("-2 ^ 2", 4)]
    [InlineData("2 * 3 ^ 2 - -.5 + +5.", 23.5)]
    [InlineData("-(-(1 + 2))", 3)]
    [InlineData("1 / 0", double.PositiveInfinity)]
    [InlineData("Pi * 2", 2 * 3.14159274101257)]
    [InlineData("sqrt (2)", 1.41421353816986)]
    [InlineData("max(, 3) + MIN(-2, (1))", 1)]
    [InlineData("2 ^ -min(-2, 1)", 4)]
    [InlineData("round(2.5) + ceil(.1) * 10 + floor(-.1) * 100", -88)]
    [InlineData("cos(0) + sin(0) + tan(0) + abs(-0)", 1)]
    public void Evaluates(string expression, double expected) => Assert.Equal(expected, _evaluator.Execute(expression));

    /// <summary>
    /// Columns count from 1, and something missing at the end is placed one past the last
    /// character. A fault inside an argument keeps its column in the whole text and is reported
    /// before the unknown outer function.
    /// </summary>
    [Theory]
    [InlineData("2 3", "Operator expected (column 3)")]
    [InlineData("2 (3)", "Operator expected (column 3)")]
    [InlineData("2 $", "Operator expected (column 3)")]
    [InlineData("1 +", "Operand expected (column 4)")]
    [InlineData("2 - - - 3", "Operand expected (column 7)")]
    [InlineData("()", "Operand expected (column 2)")]
    [InlineData("(1", "Closing parenthesis expected (column 3)")]
    [InlineData("max(1, (2)", "Closing parenthesis expected (column 11)")]
    [InlineData("1)", "Closing parenthesis without matching open parenthesis (column 2)")]
    [InlineData("1.2.3", "Operand contains multiple decimal points (column 4)")]
    [InlineData(".", "Invalid operand (column 1)")]
    [InlineData("1 + \u0080", "Unexpected character encountered \"\u0080\" (column 5)")]
    [InlineData("1 + é_2", "Undefined symbol \"é_2\" (column 5)")]
    [InlineData("foo( )", "Undefined function \"foo\" (column 1)")]
    [InlineData("1 + max(1)", "Wrong number of function parameters (column 5)")]
    [InlineData("foo(max(1, 2 +))", "Operand expected (column 15)")]
    public void NamesTheFaultAndItsPlace(string expression, string message) =>
        Assert.Equal(message, Assert.Throws<EvalException>(() => _evaluator.Execute(expression)).Message);

    [Fact]
    public void ALaterHandlerDefinesAndOverrulesUntilItIsRemoved()
    {
        // Kept in a variable because removal needs the same delegate. It answers -3 to any symbol,
        // so pi ^ 2 becomes 9, and the function handler turns max into a sum: -3 + 2 + 4 = 3.
        ProcessSymbolHandler minusThree = args => (args.fResult, args.eStatus) = (-3, SymbolStatus.OK);
        _evaluator.AddSymbolHandler(minusThree);
        _evaluator.AddFunctionHandler(args => (args.fResult, args.eStatus) = (args.fParameters.Sum(), FunctionStatus.OK));
        Assert.Equal(9 + 3, _evaluator.Execute("pi ^ 2 + max(x, 2, 4)"));

        _evaluator.RemoveSymbolHandler(minusThree);
        Assert.Throws<EvalException>(() => _evaluator.Execute("x"));
        Assert.Throws<OverflowException>(() => _evaluator.Execute("sum(1 / 0)"));
    }

    [Fact]
    public void AgreesWithTheTreeThatARandomExpressionWasWrittenFrom()
    {
        var random = new Random(1);
        for (var round = 0; round < 3000; round++)
        {
            var (text, value, _) = RandomTree(random, 5);
            // The text stands on both sides so that a failure shows it. Tuples compare doubles
            // with Equals, under which NaN equals NaN, so 0 / 0 can be checked too.
            Assert.Equal((text, value), (text, _evaluator.Execute(text)));
        }
    }

    [Fact]
    public void NoTextBringsItDown()
    {
        var random = new Random(2);
        string[] pieces = ["1", ".", "+", "-", "*", "^", "/", "(", ")", ",", " ", "pi", "max(", "abs(", "٣", "\u0080", "\0", "\ud800"];
        for (var round = 0; round < 5000; round++)
        {
            var text = string.Concat(random.GetItems(pieces, random.Next(12)));
            Assert.True(Record.Exception(() => _evaluator.Execute(text)) is null or EvalException or OverflowException, text);
        }

        const int Deep = 50_000;
        Assert.Equal(1, _evaluator.Execute($"{new string('(', Deep)}1{new string(')', Deep)}"));

        var calls = $"{string.Concat(Enumerable.Repeat("abs(", Deep))}1{new string(')', Deep)}";
        Exception? failure = null;
        // Nested calls on a small stack must end in an EvalException, since a stack overflow would
        // end the whole process. The exception is recorded inside the thread because an unhandled
        // one there would do the same.
        var smallStack = new Thread(() => failure = Record.Exception(() => _evaluator.Execute(calls)), maxStackSize: 256 * 1024);
        smallStack.Start();
        smallStack.Join();
        Assert.IsType<EvalException>(failure);
        Assert.Equal(1, _evaluator.Execute("abs(abs(1))"));
    }

    /// <summary>
    /// A zero divisor returns x. Adding int.MaxValue to 5 would overflow, and in .NET int.MinValue
    /// % -1 throws, so neither may be computed plainly.
    /// </summary>
    [Theory]
    [InlineData(-1, 5, 4)]
    [InlineData(7, -3, -2)]
    [InlineData(7, 0, 7)]
    [InlineData(5, int.MaxValue, 5)]
    [InlineData(int.MinValue, -1, 0)]
    public void TheModuloTakesTheSignOfTheDivisor(int x, int m, int expected) => Assert.Equal(expected, Math.mod(x, m));

    /// <summary>A text with only the parentheses that its meaning needs, its value, and how tightly it binds.</summary>
    private static (string text, double value, int binding) RandomTree(Random random, int depth)
    {
        const int Signed = 4, Plain = 5;
        if (depth == 0 || random.Next(5) == 0)
        {
            // Quarters are exact in binary, so writing and reading them loses nothing.
            var number = random.Next(40) / 4.0;
            return (number.ToString(CultureInfo.InvariantCulture), number, Plain);
        }

        var (left, right) = (RandomTree(random, depth - 1), RandomTree(random, depth - 1));
        // The power is computed in single precision to match the evaluator's result exactly.
        // Negation uses just the left tree and demands a plain operand, so a second sign gets
        // parentheses.
        return random.Next(6) switch
        {
            0 => Join(" + ", 1, left.value + right.value),
            1 => Join("-", 1, left.value - right.value),
            2 => Join("*", 2, left.value * right.value),
            3 => Join(" /", 2, left.value / right.value),
            4 => Join("^", 3, MathF.Pow((float)left.value, (float)right.value)),
            _ => ("-" + Wrap(left, Plain), -left.value, Signed),
        };

        (string, double, int) Join(string symbol, int binding, double value) => (Wrap(left, binding) + symbol + Wrap(right, binding + 1), value, binding);

        // Join asks one level more of the right part, because operators of equal rank group from
        // the left: 8-(4-2) keeps its parentheses, (8-4)-2 loses them.
        static string Wrap((string text, double, int binding) part, int needed) => part.binding < needed ? $"({part.text})" : part.text;
    }
}
