using System.Runtime.Loader;
using Tovin.Bench;

/// <summary>
/// The bench runs inside the published program, so that what is measured is the very code that users get: the runtime calls
/// this before the program's own start when DOTNET_STARTUP_HOOKS names this library.
/// </summary>
internal static class StartupHook
{
    public static void Initialize()
    {
        if (Environment.GetEnvironmentVariable(Probe.ErrandName) is { } errand)
        {
            Probe.Attach(errand);
            return;
        }
        var ownFolder = Path.GetDirectoryName(typeof(StartupHook).Assembly.Location)!;
        AssemblyLoadContext.Default.Resolving += (context, name) =>
            Path.Combine(ownFolder, name.Name + ".dll") is var file && File.Exists(file) ? context.LoadFromAssemblyPath(file) : null;
        var topics = Environment.GetCommandLineArgs()[1..];
        if (topics is ["load"]) // inside the published server, whose runtime is set up for many people
        {
            LoadBench.RunAsync().GetAwaiter().GetResult();
            Environment.Exit(0);
        }
        Environment.Exit(Program.Run(topics));
    }
}
