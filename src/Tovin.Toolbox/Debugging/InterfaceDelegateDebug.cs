namespace Tovin.Toolbox.Debugging;

/// <summary>A mark that callers may leave in their code. It does nothing: listener lists keep nobody alive.</summary>
public static class InterfaceDelegateDebug
{
    public static void ShowInstances()
    {
    }
}
