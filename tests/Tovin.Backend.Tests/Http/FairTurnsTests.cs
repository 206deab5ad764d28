namespace Tovin.Backend.Tests;

public class FairTurnsTests
{
    private readonly FairTurns _turns = new(2);
    private readonly List<string> _done = [];
    private int _inside;
    private int _most;

    [Fact]
    public async Task Crowd_waits_for_itself_and_whoever_has_gone_is_left_out()
    {
        using var gate = new ManualResetEventSlim();
        using var gone = new CancellationTokenSource();
        List<Task<bool>> all = [.. Enumerable.Range(0, 2).Select(_ => Task.Run(() => TakeAsync("first", gate.Wait), TestContext.Current.CancellationToken))];
        await TestBackend.EventuallyAsync(() => Task.FromResult(Volatile.Read(ref _inside) == 2));

        all.AddRange(Enumerable.Range(0, 20).Select(_ => TakeAsync("crowd", Moment)));
        var leaver = TakeAsync("leaver", Moment, gone);
        all.AddRange([TakeAsync("ida", Moment), TakeAsync("max", Moment)]);
        await gone.CancelAsync();
        gate.Set();
        await Task.WhenAll(all);

        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => leaver);
        Assert.Equal((24, 2), (_done.Count, _most));
        Assert.True(_done.IndexOf("ida") < 6 && _done.IndexOf("max") < 6, string.Join(' ', _done));
    }

    private static void Moment() => Thread.Sleep(1);

    private Task<bool> TakeAsync(string who, Action work, CancellationTokenSource? leaving = null) =>
        _turns.TakeAsync(who, () => Work(who, work), leaving?.Token ?? default);

    private bool Work(string who, Action work)
    {
        lock (_done)
        {
            _done.Add(who);
            _most = Math.Max(_most, ++_inside);
        }
        work();
        lock (_done)
            _inside--;
        return true;
    }
}
