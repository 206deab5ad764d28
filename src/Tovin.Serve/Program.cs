// The server alone, without a window, for people on several computers.
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using Tovin.Backend;

// End completes this on the first signal. Running continuations asynchronously keeps the shutdown
// below off the thread that handles the signal, so End can return at once.
var ending = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
// Registered before the host starts: a signal during the start is remembered, and the wait below
// then ends immediately.
using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);

BackendHost host;
try
{
    // Exactly one argument, --anew, gives true. Two arguments, even --anew twice, throw, and the
    // catch below turns that into exit code 1.
    var anew = args switch { [] => false, ["--anew"] => true, _ => throw new FormatException("Its one option is --anew; the README names its settings.") };
    var settings = BackendSettings.ForSharing().WithEnvironment();
    settings.CheckAddresses();
    host = await (anew ? BackendHost.StartAnewAsync(settings) : BackendHost.StartAsync(settings));
    if (anew)
        Console.WriteLine(host.setAside is { } folder ? $"The former database is in {folder}" : "There is no damaged database, so nothing was set aside.");
    Console.WriteLine($"Tovin serves {host.address} with the data in {Path.GetFullPath(settings.DataFolder)}");
}
catch (Exception e) when (e is FormatException or OverflowException or IOException or UnauthorizedAccessException
    or SocketException or CryptographicException or InvalidOperationException)
{
    // Only the listed kinds of failure end in this short message; others escape unhandled.
    Console.Error.WriteLine($"The server cannot start. {e.Message}");
    if (e is StorageException { fault: StorageFault.Damaged })
        Console.Error.WriteLine("Put a saved copy in its place, as the README says. Or begin with an empty one: ./serve --anew moves the rest into a folder damaged-…");
    return 1;
}
await ending.Task;
// Both registrations last until the program returns, so a signal during this stop still reaches
// End.
await host.StopAsync();
Console.WriteLine("The server has stopped.");
return 0;

// A second signal is not held back: it ends a server that hangs.
void End(PosixSignalContext signal) => signal.Cancel = ending.TrySetResult();
