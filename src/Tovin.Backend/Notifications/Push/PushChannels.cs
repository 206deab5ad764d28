using System.Collections.Concurrent;
using System.Text;
using System.Threading.Channels;
using Microsoft.AspNetCore.Http;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Tovin.Backend;

/// <summary>Carries waiting pushes to the devices that are connected. A push is erased only after it has left.</summary>
sealed class PushChannels(OpenSockets sockets, IServiceScopeFactory scopes, TimeProvider time, ILogger<PushChannels> logger) : BackgroundService
{
    private readonly ConcurrentDictionary<int, Line> _linesByDevice = new();
    private readonly ConcurrentQueue<int> _sent = new();
    private readonly Channel<bool> _wake = Channel.CreateBounded<bool>(1);

    private sealed class Line(PushDevice device, LiveSocket socket)
    {
        public PushDevice Device => device;

        public LiveSocket Socket => socket;

        public int LastPushId { get; set; }
    }

    /// <summary>Pushes or devices have changed. May be called inside the transaction that changes them: a round waits for its end.</summary>
    public void Wake() => _wake.Writer.TryWrite(true);

    /// <summary>A device has one channel: a new one ends the former, which may have died unnoticed.</summary>
    public async Task ServeAsync(HttpContext context, PushDevice device)
    {
        using var socket = sockets.Open(device.AccountId, device.SessionId);
        var line = new Line(device, socket);
        _linesByDevice.AddOrUpdate(device.Id, line, (_, former) =>
        {
            former.Socket.Close();
            return line;
        });
        try
        {
            Wake();
            await socket.RunAsync(context, _ => Task.CompletedTask);
        }
        finally
        {
            _linesByDevice.TryRemove(new(device.Id, line));
        }
    }

    public override async Task StopAsync(CancellationToken cancellationToken)
    {
        await base.StopAsync(cancellationToken);
        if (!_sent.IsEmpty)
            await TryRoundAsync(); // else these would come again after the next start
    }

    protected override async Task ExecuteAsync(CancellationToken stoppingToken)
    {
        await foreach (var _ in _wake.Reader.ReadAllAsync(stoppingToken))
        {
            if ((_linesByDevice.IsEmpty && _sent.IsEmpty) || await TryRoundAsync())
                continue;
            await Task.Delay(TimeSpan.FromSeconds(1), time, stoppingToken);
            Wake();
        }
    }

    private async Task<bool> TryRoundAsync()
    {
        try
        {
            await using var scope = scopes.CreateAsyncScope();
            await RoundAsync(scope.ServiceProvider.GetRequiredService<Database>());
            return true;
        }
        catch (Exception e)
        {
            logger.LogError(e, "Pushes could not be delivered");
            return false;
        }
    }

    private async Task RoundAsync(Database db)
    {
        // Waits for the transaction that woke this round. Nobody waits for the reading after it.
        var sent = _sent.ToArray();
        await db.WaitingPushes.Where(push => EF.Parameter(sent).Contains(push.Id)).ExecuteDeleteAsync();
        Array.ForEach(sent, id => _sent.TryDequeue(out _));

        var lines = _linesByDevice.ToArray().ToDictionary();
        var (deviceIds, now) = (lines.Keys.ToArray(), time.GetUtcNow().UtcDateTime);
        var devices = await db.ListeningDevices().AsNoTracking().Where(device => EF.Parameter(deviceIds).Contains(device.Id))
            .ToDictionaryAsync(device => device.Id);
        var pushes = (await db.WaitingPushes.AsNoTracking().Where(push => EF.Parameter(deviceIds).Contains(push.DeviceId) && push.EndsAt > now)
            .OrderBy(push => push.Id).ToListAsync()).ToLookup(push => (push.DeviceId, push.AccountId));

        foreach (var (id, line) in lines)
        {
            if (devices.TryGetValue(id, out var device) && device.AccountId == line.Device.AccountId && device.TokenHash == line.Device.TokenHash)
                Send(line, pushes[(id, device.AccountId)]);
            else
                line.Socket.Close();
        }
    }

    private void Send(Line line, IEnumerable<WaitingPush> pushes)
    {
        foreach (var push in pushes.Where(push => push.Id > line.LastPushId))
        {
            line.LastPushId = push.Id;
            line.Socket.Send(Encoding.UTF8.GetBytes(push.Frame), sent: () =>
            {
                _sent.Enqueue(push.Id);
                Wake();
            });
        }
    }
}
