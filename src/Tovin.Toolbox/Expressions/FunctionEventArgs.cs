namespace Tovin.Toolbox.Expressions;

/// <summary>Answers for a function it knows by setting the result and the status.</summary>
public delegate void ProcessFunctionHandler(FunctionEventArgs args);

public enum FunctionStatus { OK, UndefinedFunction, WrongParameterCount }

/// <summary>A call whose value is asked for, and the answer so far.</summary>
public sealed class FunctionEventArgs(string sName, List<double> fParameters)
{
    public string sName { get; } = sName;

    public List<double> fParameters { get; } = fParameters;

    public double fResult { get; set; }

    public FunctionStatus eStatus { get; set; } = FunctionStatus.UndefinedFunction;
}
