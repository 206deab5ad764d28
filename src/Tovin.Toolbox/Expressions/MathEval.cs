/*
 * Computes a double from arithmetic text in two stages: the Tokenizer writes postfix tokens, and
 * ExecuteTokens works them off on a stack. While tokens are read, names and calls go to the
 * handler chains, which report through a status in the event arguments. A call's parameters are
 * cut out of the text and run through Execute again, so evaluation recurses with the nesting of
 * calls. The handlers and the depth counter belong to the instance, so evaluations that overlap on
 * one evaluator share them.
 */
using System.Globalization;

namespace Tovin.Toolbox.Expressions;

/// <summary>
/// Evaluates arithmetic written as text. Names and functions are resolved by handlers; a later one may overrule an earlier one.
/// All operators group from the left and a sign binds tightest: 2^3^2 is 64 and -2^2 is 4.
/// </summary>
public partial class MathEval
{
    /// <summary>
    /// Differs from "-" so that ExecuteTokens can tell one operand from two. Typed into an
    /// expression, this character is refused as unexpected.
    /// </summary>
    protected const string UNARY_MINUS = "\u0080";

    protected const string ERROR_INVALID_OPERAND = "Invalid operand";
    protected const string ERROR_OPERAND_EXPECTED = "Operand expected";
    protected const string ERROR_OPERATOR_EXPECTED = "Operator expected";
    protected const string ERROR_UNMATCHED_CLOSING_PAR = "Closing parenthesis without matching open parenthesis";
    protected const string ERROR_MULTIPLE_DECIMAL_POINTS = "Operand contains multiple decimal points";
    protected const string ERROR_UNEXPECTED_CHARACTER = "Unexpected character encountered \"{0}\"";
    protected const string ERROR_UNDEFINED_SYMBOL = "Undefined symbol \"{0}\"";
    protected const string ERROR_UNDEFINED_FUNCTION = "Undefined function \"{0}\"";
    protected const string ERROR_CLOSING_PAR_EXPECTED = "Closing parenthesis expected";
    protected const string ERROR_WRONG_PARAM_COUNT = "Wrong number of function parameters";
    protected const string ERROR_NESTED_TOO_DEEPLY = "Function calls are nested too deeply";

    /// <summary>Each call inside a call takes room on the stack, whose overflow nobody can catch.</summary>
    private const int MaxCallDepth = 100;

    /// <summary>
    /// The count is checked before compute runs, so the lambdas may index freely. Parameters are
    /// narrowed to float: abs(16777217) gives 16777216. Angles are in radians here, unlike in the
    /// class Math, and round takes halves to the even number, so round(2.5) is 2.
    /// </summary>
    private static readonly Dictionary<string, (int count, Func<float[], float> compute)> BuiltInFunctions = new(StringComparer.OrdinalIgnoreCase)
    {
        ["abs"] = (1, p => MathF.Abs(p[0])),
        ["round"] = (1, p => MathF.Round(p[0])),
        ["ceil"] = (1, p => MathF.Ceiling(p[0])),
        ["floor"] = (1, p => MathF.Floor(p[0])),
        ["sqrt"] = (1, p => MathF.Sqrt(p[0])),
        ["cos"] = (1, p => MathF.Cos(p[0])),
        ["sin"] = (1, p => MathF.Sin(p[0])),
        ["tan"] = (1, p => MathF.Tan(p[0])),
        ["min"] = (2, p => MathF.Min(p[0], p[1])),
        ["max"] = (2, p => MathF.Max(p[0], p[1])),
    };

    /// <summary>
    /// The defaults stand first in the chain, so added handlers run after them and can replace
    /// their answer. The field is null once the last handler is removed.
    /// </summary>
    private ProcessSymbolHandler? m_processSymbol = DefaultSymbolHandler;
    private ProcessFunctionHandler? m_processFunction = DefaultFunctionHandler;
    private int m_nCallDepth;

    public void AddSymbolHandler(ProcessSymbolHandler handler) => m_processSymbol += handler;

    /// <summary>
    /// Takes out the last registration equal to this handler; an unknown one changes nothing.
    /// </summary>
    public void RemoveSymbolHandler(ProcessSymbolHandler handler) => m_processSymbol -= handler;

    public void AddFunctionHandler(ProcessFunctionHandler handler) => m_processFunction += handler;

    public void RemoveFunctionHandler(ProcessFunctionHandler handler) => m_processFunction -= handler;

    /// <summary>A blank text gives 0; dividing by zero gives an infinity.</summary>
    /// <exception cref="EvalException">The text is no valid expression.</exception>
    /// <exception cref="OverflowException">A name or a call gave no finite value below 2^96.</exception>
    public double Execute(string sExpression) => ExecuteTokens(TokenizeExpression(sExpression));

    /// <summary>The expression in postfix order, with names and calls already turned into numbers.</summary>
    protected List<string> TokenizeExpression(string sExpression) => new Tokenizer(this, new StringReader(sExpression)).Run();

    /// <summary>
    /// Relies on the Tokenizer's order, which puts operands before their operator: 1 2 3 * +
    /// multiplies 2 by 3, then adds 1, and leaves 7.
    /// </summary>
    protected static double ExecuteTokens(List<string> sTokens)
    {
        var stack = new Stack<double>();
        foreach (var token in sTokens)
        {
            if (token.All(unit => IsNumberUnit(unit)))
            {
                stack.Push(double.Parse(token, CultureInfo.InvariantCulture));
            }
            else if (token == UNARY_MINUS)
            {
                stack.Push(-stack.Pop());
            }
            else if (token is "+" or "-" or "*" or "/" or "^")
            {
                // The right operand was pushed last and comes off first; swapped, 8-2 would give
                // -6.
                var (right, left) = (stack.Pop(), stack.Pop());
                stack.Push(Apply(left, token, right));
            }
        }
        // The stack is empty for blank text, which has no tokens.
        return stack.TryPeek(out var result) ? result : 0;
    }

    protected static string ParseNumberToken(StringReader reader)
    {
        var start = reader.Position;
        // The |= does not short-circuit, so Read advances on each round even after a point was
        // seen.
        for (var hasPoint = false; IsNumberUnit(reader.Peek()); hasPoint |= reader.Read() == '.')
        {
            if (hasPoint && reader.Peek() == '.')
                throw new EvalException(ERROR_MULTIPLE_DECIMAL_POINTS, reader.Position);
        }
        var token = reader.Extract(start, reader.Position);
        // Forms such as ".5" and "5." pass; a point alone has no digits to parse.
        return token == "." ? throw new EvalException(ERROR_INVALID_OPERAND, start) : token;
    }

    /// <summary>
    /// Accepts a digit anywhere, so the caller must have seen a letter or underscore first. x2 is
    /// one name, while 2x fails for want of an operator.
    /// </summary>
    protected static string ParseSymbolToken(StringReader reader)
    {
        var start = reader.Position;
        SkipWhile(reader, unit => char.IsLetterOrDigit(unit) || unit == '_');
        return reader.Extract(start, reader.Position);
    }

    protected double EvaluateSymbol(string sName, int nPos)
    {
        // The status starts as undefined, so a handler that sets a result but no status has not
        // answered.
        var args = new SymbolEventArgs(sName);
        m_processSymbol?.Invoke(args);
        return args.eStatus == SymbolStatus.UndefinedSymbol ? throw Error(ERROR_UNDEFINED_SYMBOL, sName, nPos) : args.fResult;
    }

    /// <summary>The reader stands on the call's opening parenthesis, and afterwards behind the closing one.</summary>
    protected double EvaluateFunction(StringReader reader, string sName, int nPos)
    {
        // Parameters are evaluated before the function is looked up, so a fault inside them is
        // reported ahead of an unknown name.
        var args = new FunctionEventArgs(sName, ParseParameters(reader));
        m_processFunction?.Invoke(args);
        return args.eStatus switch
        {
            FunctionStatus.UndefinedFunction => throw Error(ERROR_UNDEFINED_FUNCTION, sName, nPos),
            FunctionStatus.WrongParameterCount => throw new EvalException(ERROR_WRONG_PARAM_COUNT, nPos),
            _ => args.fResult,
        };
    }

    protected List<double> ParseParameters(StringReader reader)
    {
        reader.Read();
        SkipWhile(reader, char.IsWhiteSpace);
        List<double> parameters = [];
        // Just empty parentheses mean no parameters. Next to a comma a blank one counts as 0:
        // max(,3) gets 0 and 3.
        if (reader.Peek() == ')')
        {
            reader.Read();
            return parameters;
        }

        do
        {
            var start = reader.Position;
            SkipParameter(reader);
            // SkipParameter leaves the reader on a comma or the closing parenthesis; the loop
            // condition consumes either, and goes on after a comma.
            parameters.Add(EvaluateParameter(reader, start));
        }
        while (reader.Read() == ',');
        return parameters;
    }

    /// <summary>The value of the text from <paramref name="nParamStart"/> up to the reader.</summary>
    protected double EvaluateParameter(StringReader reader, int nParamStart)
    {
        // Counts calls within calls, not calls side by side or plain parentheses.
        if (m_nCallDepth == MaxCallDepth)
            throw new EvalException(ERROR_NESTED_TOO_DEEPLY, nParamStart);

        EvalException failure;
        m_nCallDepth++;
        try
        {
            // The parameter is read as an expression of its own, with positions counted from its
            // start. Each level adds that start on the way out: a fault 2 characters into a
            // parameter that begins at 6 is reported at 8.
            return Execute(reader.Extract(nParamStart, reader.Position));
        }
        catch (EvalException error)
        {
            failure = error;
        }
        finally
        {
            // Runs for an OverflowException too, which passes the catch by, so the counter is
            // right for the next evaluation.
            m_nCallDepth--;
        }

        // Thrown from inside the catch block, each enclosing call would add to the stack instead of unwinding it.
        failure.Column += nParamStart;
        throw failure;
    }

    protected static void DefaultSymbolHandler(SymbolEventArgs args)
    {
        if (args.sName.Equals("pi", StringComparison.OrdinalIgnoreCase))
            (args.fResult, args.eStatus) = (MathF.PI, SymbolStatus.OK);
    }

    protected static void DefaultFunctionHandler(FunctionEventArgs args)
    {
        // An unknown name leaves the arguments untouched, for other handlers to answer or to end
        // as undefined.
        if (!BuiltInFunctions.TryGetValue(args.sName, out var function))
            return;
        if (args.fParameters.Count == function.count)
            (args.fResult, args.eStatus) = (function.compute([.. args.fParameters.Select(value => (float)value)]), FunctionStatus.OK);
        else
            args.eStatus = FunctionStatus.WrongParameterCount;
    }

    /// <summary>
    /// The last arm is "^", computed in float precision, while the others stay in double.
    /// </summary>
    private static double Apply(double left, string sOperator, double right) => sOperator switch
    {
        "+" => left + right,
        "-" => left - right,
        "*" => left * right,
        "/" => left / right,
        _ => MathF.Pow((float)left, (float)right),
    };

    /// <summary>
    /// A higher number binds tighter. The sign outranks "^", hence -2^2 is 4; "(" falls to 0, so no
    /// operator pops it.
    /// </summary>
    private static int GetPrecedence(string sOperator) => sOperator switch
    {
        "+" or "-" => 1,
        "*" or "/" => 2,
        "^" => 3,
        UNARY_MINUS => 10,
        _ => 0,
    };

    /// <summary>
    /// Takes an int so that the negative value Peek gives at the end of the text counts as no
    /// number unit.
    /// </summary>
    private static bool IsNumberUnit(int unit) => unit is (>= '0' and <= '9') or '.';

    private static void SkipWhile(StringReader reader, Func<char, bool> condition)
    {
        while (reader.Peek() >= 0 && condition((char)reader.Peek()))
            reader.Read();
    }

    /// <summary>Stops on the comma or the parenthesis that ends the parameter.</summary>
    private static void SkipParameter(StringReader reader)
    {
        // Commas within inner parentheses are passed over: in max(min(1,2),3) the first parameter
        // is min(1,2). The depth cannot fall below 0, because a ")" at depth 0 ends the loop.
        for (var depth = 0; depth > 0 || reader.Peek() is not (',' or ')');)
        {
            depth += reader.Read() switch
            {
                '(' => 1,
                ')' => -1,
                < 0 => throw new EvalException(ERROR_CLOSING_PAR_EXPECTED, reader.Position),
                _ => 0,
            };
        }
    }

    private static EvalException Error(string format, object subject, int position) =>
        new(string.Format(CultureInfo.InvariantCulture, format, subject), position);
}
