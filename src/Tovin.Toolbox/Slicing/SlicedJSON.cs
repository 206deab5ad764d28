using System.Collections;
using Tovin.Foundation;

namespace Tovin.Toolbox.Slicing;

/// <summary>Reads JSON as a routine of a frame loop.</summary>
public static class SlicedJSON
{
    extension(JSON)
    {
        /// <summary>Reads like <see cref="JSON.Deserialize"/>; each step of the routine is one frame's share.</summary>
        /// <param name="asyncParam">The number of values or of milliseconds (0 for a budget that adapts), or a regulator of the caller's.</param>
        /// <param name="stepResult">Given each finished object and array; its answer takes their place.</param>
        /// <param name="completion">Given the share of the text that is read, before each pause.</param>
        public static IEnumerator DeserializeASync(string? sJSON, JSON.AsyncMethod asyncMethod, object? asyncParam, Action<object?>? result,
            Func<object?, object?>? stepResult = null, Action<float>? completion = null)
        {
            if (string.IsNullOrEmpty(sJSON))
            {
                result?.Invoke(null);
                yield break;
            }
            foreach (var progress in new Parser(sJSON, stepResult).ParseASync(asyncMethod, asyncParam, result))
            {
                completion?.Invoke(progress);
                yield return null;
            }
        }
    }

    private sealed class Parser(string text, Func<object?, object?>? stepResult) : JSON.Parser(text)
    {
        private const int DefaultCycles = 10;
        private const float DefaultBudget = 0.05f;

        private readonly int _length = text.Length;
        private object? _lastObject;
        private int _count;

        /// <summary>Gives the progress wherever a pause is due.</summary>
        public IEnumerable<float> ParseASync(JSON.AsyncMethod asyncMethod, object? asyncParam, Action<object?>? result)
        {
            var cycles = asyncParam as int? ?? DefaultCycles;
            var regulator = asyncMethod == JSON.AsyncMethod.TaskRegulator ? asyncParam as TaskRegulator ?? CreateRegulator(asyncParam as int? ?? 0) : null;
            try
            {
                foreach (var count in CountedValueSteps())
                {
                    if (regulator?.ShouldYield() ?? (asyncMethod == JSON.AsyncMethod.Cycles && cycles != 0 && count % cycles == 0))
                    {
                        yield return (float)_position / _length;
                        regulator?.Restart();
                    }
                }
            }
            finally
            {
                if (regulator != asyncParam)
                    regulator?.Destroy();
            }
            result?.Invoke(_lastObject);
        }

        private static TaskRegulator CreateRegulator(int milliseconds) =>
            new(milliseconds == 0 ? DefaultBudget : milliseconds * 0.001f, autoStart: true, autoAdaptTime: milliseconds == 0);

        /// <summary>The root and the members of objects are counted; the elements of arrays are not.</summary>
        private IEnumerable<int> CountedValueSteps()
        {
            yield return ++_count;
            foreach (var count in ValueSteps(ReadToken()))
                yield return count;
        }

        /// <summary>When its steps have run, the value stands in <see cref="_lastObject"/>.</summary>
        private IEnumerable<int> ValueSteps(Token token)
        {
            if (token is Token.ObjectStart or Token.ArrayStart)
                return ContainerSteps(token);
            _lastObject = ParseValue(token);
            return [];
        }

        private IEnumerable<int> ContainerSteps(Token start)
        {
            if (++_depth > MaxDepth)
                throw new FormatException("The JSON text is nested too deeply.");
            foreach (var count in start == Token.ObjectStart ? ObjectSteps() : ArraySteps())
                yield return count;
            _depth--;
            if (stepResult is not null)
                _lastObject = stepResult(_lastObject);
        }

        private IEnumerable<int> ObjectSteps()
        {
            var members = new Dictionary<string, object?>();
            Token token;
            while ((token = ReadTokenAfterCommas()) == Token.String)
            {
                var key = ParseString(isKey: true);
                if (ReadToken() != Token.Colon)
                    break;
                foreach (var count in CountedValueSteps())
                    yield return count;
                members[key] = _lastObject;
            }
            _lastObject = token == Token.ObjectEnd ? members : null;
        }

        private IEnumerable<int> ArraySteps()
        {
            var elements = new List<object?>();
            Token token;
            while ((token = ReadTokenAfterCommas()) is not (Token.ArrayEnd or Token.None))
            {
                foreach (var count in ValueSteps(token))
                    yield return count;
                elements.Add(_lastObject);
            }
            _lastObject = token == Token.ArrayEnd ? elements : null;
        }

        private Token ReadTokenAfterCommas()
        {
            var token = ReadToken();
            while (token == Token.Comma)
                token = ReadToken();
            return token;
        }
    }
}
