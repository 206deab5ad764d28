namespace Tovin.Toolbox.Expressions;

/// <summary>What is wrong with an expression, and where.</summary>
public sealed class EvalException(string message, int column) : Exception(message)
{
    /// <summary>The position in the text, from 0. The message counts from 1.</summary>
    public int Column { get; internal set; } = column;

    public override string Message => $"{base.Message} (column {Column + 1})";
}
