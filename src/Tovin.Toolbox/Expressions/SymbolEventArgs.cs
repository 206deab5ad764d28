namespace Tovin.Toolbox.Expressions;

/// <summary>Answers for a name it knows by setting the result and the status.</summary>
public delegate void ProcessSymbolHandler(SymbolEventArgs args);

public enum SymbolStatus { OK, UndefinedSymbol }

/// <summary>A name whose value is asked for, and the answer so far.</summary>
public sealed class SymbolEventArgs(string sName)
{
    public string sName { get; } = sName;

    public double fResult { get; set; }

    public SymbolStatus eStatus { get; set; } = SymbolStatus.UndefinedSymbol;
}
