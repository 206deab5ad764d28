/*
 * Turns the text of an expression into a postfix list of number and operator tokens in one pass
 * from left to right. Run looks at the next character and hands it to a method that consumes it or
 * throws; the last kind of token read decides whether an operand or an operator may follow. Names
 * and calls are evaluated by the MathEval on the way, so their handlers run during reading, before
 * any arithmetic of this expression.
 */
using System.Globalization;

namespace Tovin.Toolbox.Expressions;

public partial class MathEval
{
    /// <summary>What was read last.</summary>
    private enum State { None, Operand, Operator, UnaryOperator }

    /// <summary>Brings one expression into postfix order: operators wait on a stack until a weaker one comes.</summary>
    private sealed class Tokenizer(MathEval evaluator, StringReader reader)
    {
        private readonly List<string> _output = [];
        private readonly Stack<string> _operators = [];
        private State _state;
        private int _openParentheses;

        public List<string> Run()
        {
            while (reader.Peek() >= 0)
                ReadToken((char)reader.Peek());

            // None is let through for blank text. This check comes first, so "1+(" reports the
            // missing operand and not the parenthesis.
            Require(_state is State.None or State.Operand, ERROR_OPERAND_EXPECTED);
            Require(_openParentheses == 0, ERROR_CLOSING_PAR_EXPECTED);
            // The stack lists its top first, which is the order still due: 1+2*3 leaves 1 2 3 and
            // then * +. With the parentheses balanced, no "(" is left on it.
            return [.. _output, .. _operators];
        }

        private void ReadToken(char next)
        {
            if (char.IsWhiteSpace(next))
                reader.Read();
            else if (next == ')')
                CloseParenthesis();
            else if (next is '+' or '-' or '*' or '/' or '^')
                ReadOperator(next.ToString());
            else
                BeginOperand(next);
        }

        private void ReadOperator(string symbol)
        {
            if (_state == State.Operand)
            {
                // Popping equals too makes operators group from the left: in 8-3-2 the first minus
                // goes out before the second is pushed. A waiting "(" ranks 0 and stops the loop.
                while (_operators.TryPeek(out var waiting) && GetPrecedence(waiting) >= GetPrecedence(symbol))
                    _output.Add(_operators.Pop());
                _operators.Push(symbol);
                _state = State.Operator;
            }
            else
            {
                // One sign may stand before an operand: 2--3 is read, --3 is refused.
                Require(_state != State.UnaryOperator && symbol is "+" or "-", ERROR_OPERAND_EXPECTED);
                // The sign pops nothing, since it has no left operand: 2*-3 becomes 2 3, sign, *.
                // A plus changes nothing and is dropped.
                if (symbol == "-")
                    _operators.Push(UNARY_MINUS);
                _state = State.UnaryOperator;
            }
            reader.Read();
        }

        private void BeginOperand(char next)
        {
            Require(_state != State.Operand, ERROR_OPERATOR_EXPECTED);
            if (next == '(')
            {
                OpenParenthesis();
                return;
            }

            if (IsNumberUnit(next))
                _output.Add(ParseNumberToken(reader));
            else if (char.IsLetter(next) || next == '_')
                ReadNameOrCall();
            else
                throw Error(ERROR_UNEXPECTED_CHARACTER, next, reader.Position);
            _state = State.Operand;
        }

        private void OpenParenthesis()
        {
            // Inside the parenthesis a new sign may come, as in -(-2).
            if (_state == State.UnaryOperator)
                _state = State.Operator;
            _operators.Push("(");
            _openParentheses++;
            reader.Read();
        }

        private void CloseParenthesis()
        {
            Require(_state == State.Operand, ERROR_OPERAND_EXPECTED);
            Require(_openParentheses > 0, ERROR_UNMATCHED_CLOSING_PAR);
            // The count above guarantees a "(" on the stack, so Pop cannot run dry. The "(" itself
            // is dropped.
            while (_operators.Pop() is not "(" and var waiting)
                _output.Add(waiting);
            _openParentheses--;
            reader.Read();
        }

        private void ReadNameOrCall()
        {
            var start = reader.Position;
            var name = ParseSymbolToken(reader);
            SkipWhile(reader, char.IsWhiteSpace);
            // A parenthesis makes the name a call, even after blanks. EvaluateFunction reads on
            // past the closing one.
            var value = reader.Peek() == '(' ? evaluator.EvaluateFunction(reader, name, start) : evaluator.EvaluateSymbol(name, start);

            // A number token has neither sign nor exponent. The conversion to a decimal keeps 15 digits.
            if (value < 0)
                _operators.Push(UNARY_MINUS);
            _output.Add(((decimal)double.Abs(value)).ToString(CultureInfo.InvariantCulture));
        }

        private void Require(bool condition, string error)
        {
            if (!condition)
                throw new EvalException(error, reader.Position);
        }
    }
}
