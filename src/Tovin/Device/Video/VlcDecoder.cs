using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using LibVLCSharp.Shared;
using static System.FormattableString;

namespace Tovin.Device;

/// <summary>Has the video library decode the sound of a file: much faster than it plays, but no further ahead than somebody reads.</summary>
internal sealed unsafe class VlcDecoder : SoundDecoder
{
    private const int MostPiecesAhead = 64;
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    private readonly BlockingCollection<float[]> _pieces = new(MostPiecesAhead);
    private readonly CancellationTokenSource _closing;
    private readonly GCHandle _self;
    private readonly long _mostFrames;
    private readonly StreamMediaInput _input;
    private readonly Media _media;
    private readonly MediaPlayer _player;
    private Task _ending = Task.CompletedTask;
    private byte[] _lent = [];
    private int _rate = 48000;
    private long _milliseconds;
    private float[] _piece = [];
    private int _used;

    /// <summary>Waits for the first sound. A file without any is decoded as silence of no length.</summary>
    /// <param name="start">Seconds from the beginning.</param>
    /// <exception cref="FormatException">The library is missing, or cannot cope with the file.</exception>
    public VlcDecoder(FileStream file, double start = 0, CancellationToken cancellation = default)
    {
        _input = new StreamMediaInput(file);
        _media = Vlc.Open(file, _input);
        _mostFrames = MostFramesAByte * file.Length;
        _closing = CancellationTokenSource.CreateLinkedTokenSource(cancellation);
        _self = GCHandle.Alloc(this);
        var lend = (nint)(delegate* unmanaged[Cdecl]<nint, byte**, nuint, void>)&Lend;
        var take = (nint)(delegate* unmanaged[Cdecl]<nint, float*, uint, uint, uint, uint, nuint, long, void>)&Take;
        _media.AddOption(":no-sout-video");
        _media.AddOption(Invariant($":start-time={start}"));
        _media.AddOption(":sout=#transcode{acodec=fl32,channels=2}:smem{no-time-sync,"
            + Invariant($"audio-prerender-callback={lend},audio-postrender-callback={take},audio-data={GCHandle.ToIntPtr(_self)}}}"));
        _player = new MediaPlayer(_media);
        _player.LengthChanged += (_, e) => Volatile.Write(ref _milliseconds, e.Length);
        _player.EndReached += (_, _) => End();
        _player.EncounteredError += (_, _) => End();
        try
        {
            _player.Play();
            FetchPiece();
        }
        catch
        {
            Dispose();
            throw;
        }
        (channels, rate) = (2, _rate);
    }

    public override long frames => Math.Clamp(Volatile.Read(ref _milliseconds) * rate / 1000, 0, _mostFrames);

    /// <summary>What the file holds beside the sound, too.</summary>
    public MediaTrack[] tracks => _media.Tracks;

    protected override int Decode(float[] samples)
    {
        if (_used == _piece.Length && !FetchPiece())
            return 0;
        var count = Math.Min(samples.Length, _piece.Length - _used);
        _piece.AsSpan(_used, count).CopyTo(samples);
        _used += count;
        return count;
    }

    public override void Dispose()
    {
        _closing.Cancel();
        _player.Stop();
        _ending.Wait();
        _player.Dispose();
        _media.Dispose();
        _input.Dispose();
        _self.Free();
        base.Dispose();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Lend(nint self, byte** buffer, nuint size)
    {
        var decoder = (VlcDecoder)GCHandle.FromIntPtr(self).Target!;
        if (decoder._lent.Length < (int)size)
            decoder._lent = GC.AllocateUninitializedArray<byte>((int)size, pinned: true);
        *buffer = (byte*)Marshal.UnsafeAddrOfPinnedArrayElement(decoder._lent, 0);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Take(nint self, float* buffer, uint channels, uint rate, uint frames, uint bits, nuint size, long time)
    {
        var decoder = (VlcDecoder)GCHandle.FromIntPtr(self).Target!;
        decoder._rate = (int)rate;
        decoder.Add(new ReadOnlySpan<float>(buffer, (int)(frames * channels)).ToArray());
    }

    /// <summary>Holds the library up while nobody reads.</summary>
    private void Add(float[] piece)
    {
        try
        {
            if (!_closing.IsCancellationRequested)
                _pieces.Add(piece, _closing.Token);
        }
        catch (OperationCanceledException)
        {
            // The library must not see it.
        }
    }

    /// <summary>The last pieces come while the player stops, which its own thread cannot wait for.</summary>
    private void End() => _ending = Task.Run(() =>
    {
        _player.Stop();
        _pieces.CompleteAdding();
    });

    private bool FetchPiece()
    {
        _used = 0;
        if (_pieces.TryTake(out var next, (int)Patience.TotalMilliseconds, _closing.Token))
            _piece = next;
        else if (_pieces.IsCompleted)
            _piece = [];
        else
            throw new FormatException("The sound could not be decoded.");
        return _piece.Length > 0;
    }
}
