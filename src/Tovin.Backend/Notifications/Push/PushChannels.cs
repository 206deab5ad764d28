using System.Collections.Concurrent;
using System.Text;
using System.Threading.Channels;
using Microsoft.AspNetCore.Http;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Tovin.Backend;

/// <summary>Carries waiting pushes to the devices that are connected. A push is erased only after it has left, an alert only after it has arrived.</summary>
sealed class PushChannels(OpenSockets sockets, IServiceScopeFactory scopes, TimeProvider time, ILogger<PushChannels> logger) : BackgroundService
{
    /// <summary>Between two rounds. In a busy hour each then serves many pushes, and those who save seldom wait for it.</summary>
    private static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(50);

    private readonly ConcurrentDictionary<int, Line> _linesByDevice = new();
    private readonly ConcurrentQueue<int> _sent = new();
    private readonly Channel<bool> _wake = Channel.CreateBounded<bool>(1);

    /// <summary>The newest push that a round has seen.</summary>
    private int? _lastPushId;

    private sealed class Line(PushDevice device, LiveSocket socket)
    {
        public PushDevice Device => device;

        public LiveSocket Socket => socket;

        public int LastPushId { get; set; }

        /// <summary>Whether a round has read the device since it last changed, and its older pushes with it.</summary>
        public bool IsChecked { get; set; }
    }

    /// <summary>There are new pushes. May be called inside the transaction that makes them: a round waits for its end.</summary>
    public void Wake() => _wake.Writer.TryWrite(true);

    /// <summary>Devices have changed. Call it after the transaction that changes them.</summary>
    public void Check(Func<PushDevice, bool> isMeant)
    {
        foreach (var line in _linesByDevice.Values.Where(line => isMeant(line.Device)))
            line.IsChecked = false;
        Wake();
    }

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
            if (_linesByDevice.IsEmpty && _sent.IsEmpty)
                continue;
            if (await TryRoundAsync())
            {
                await Task.Delay(Pause, TimeProvider.System, stoppingToken);
                continue;
            }
            await Task.Delay(TimeSpan.FromSeconds(1), time, stoppingToken);
            Check(_ => true);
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

        var last = _lastPushId ?? await db.WaitingPushes.MaxAsync(push => (int?)push.Id) ?? 0;
        var changed = await CheckLinesAsync(db);
        var now = time.GetUtcNow().UtcDateTime;
        var waiting = db.WaitingPushes.AsNoTracking().Where(push => push.EndsAt > now).OrderBy(push => push.Id);
        var older = changed.Length == 0 ? [] : await waiting.Where(push => push.Id <= last && EF.Parameter(changed).Contains(push.DeviceId)).ToListAsync();
        var newer = await waiting.Where(push => push.Id > last).ToListAsync();
        foreach (var push in older.Concat(newer))
        {
            if (_linesByDevice.TryGetValue(push.DeviceId, out var line) && line.IsChecked && line.Device.AccountId == push.AccountId)
                Send(line, push);
        }
        _lastPushId = newer.Count > 0 ? newer[^1].Id : last;
    }

    /// <summary>Closes the lines of devices that are switched off or somebody else's by now, and answers which were new or had changed.</summary>
    private async Task<int[]> CheckLinesAsync(Database db)
    {
        var lines = _linesByDevice.Where(line => !line.Value.IsChecked).ToDictionary();
        if (lines.Count == 0)
            return [];
        foreach (var line in lines.Values)
            line.IsChecked = true; // before its device is read: a change from here on counts again
        var deviceIds = lines.Keys.ToArray();
        var devices = await db.ListeningDevices().AsNoTracking().Where(device => EF.Parameter(deviceIds).Contains(device.Id))
            .ToDictionaryAsync(device => device.Id);
        foreach (var (id, line) in lines)
        {
            if (devices.TryGetValue(id, out var device) && device.AccountId == line.Device.AccountId && device.TokenHash == line.Device.TokenHash)
                continue;
            line.IsChecked = false;
            line.Socket.Close();
        }
        return deviceIds;
    }

    private void Send(Line line, WaitingPush push)
    {
        if (push.Id <= line.LastPushId)
            return;
        line.LastPushId = push.Id;
        line.Socket.Send(Encoding.UTF8.GetBytes(push.Frame), sent: () => _ = SettleAsync(line, push));
    }

    /// <summary>
    /// What is sent to a computer that has just fallen asleep is lost, and the connection seems well for another while. An alert goes again
    /// to the next connection unless this one outlasts it; that it may come twice is the lesser evil.
    /// </summary>
    private async Task SettleAsync(Line line, WaitingPush push)
    {
        if (push.IsUrgent)
        {
            await Task.Delay(LiveSocket.LongestSilence, time);
            if (_linesByDevice.GetValueOrDefault(line.Device.Id) != line)
                return;
        }
        _sent.Enqueue(push.Id);
        Wake();
    }
}
