using System.Runtime.InteropServices;
using Avalonia;
using Avalonia.Media.Imaging;
using Avalonia.Platform;
using Avalonia.Threading;
using LibVLCSharp.Shared;

namespace Tovin.Device;

/// <summary>A video whose frames the video library draws into memory. The window takes the newest, so late ones are dropped.</summary>
internal sealed class VlcVideo : IVideo
{
    private readonly string _path;
    private readonly MediaPlayer _player;
    private readonly WriteableBitmap _picture;
    private readonly Lock _gate = new();
    private readonly byte[] _canvas;
    private readonly byte[] _newest;
    private readonly int _rowBytes;

    /// <summary>Counts the starts: what an earlier run still had to tell is passed over.</summary>
    private volatile int _run;
    private volatile bool _hasDrawn;

    private VlcVideo(string path, Media media, PixelSize size, Clip? sound)
    {
        (_path, this.sound) = (path, sound);
        _picture = new WriteableBitmap(size, new Vector(96, 96), PixelFormat.Bgra8888, AlphaFormat.Opaque);
        _rowBytes = RoundUp(size.Width * 4);
        _canvas = GC.AllocateArray<byte>(_rowBytes * RoundUp(size.Height), pinned: true);
        _newest = new byte[_canvas.Length];
        _player = new MediaPlayer(media);
        _player.SetVideoFormat("RV32", (uint)size.Width, (uint)size.Height, (uint)_rowBytes);
        _player.SetVideoCallbacks(LendCanvas, null, (_, _) => OnDrawn());
        _player.EncounteredError += (_, _) => Post(() => onFailed?.Invoke("The file cannot be read"));
        _player.EndReached += (_, _) => Post(OnEnded);
    }

    public event Action? onFrame;

    public event Action? onEnded;

    public event Action<string>? onFailed;

    public Bitmap picture => _picture;

    public Clip? sound { get; }

    public static Task<IVideo> OpenAsync(byte[] file, CancellationToken cancellation) => Task.Run<IVideo>(() =>
    {
        if (VideoFile.IsCutShort(file))
            throw new FormatException("The file is cut short.");
        var path = Path.GetTempFileName();
        try
        {
            File.WriteAllBytes(path, file);
            return Open(path, cancellation);
        }
        catch
        {
            File.Delete(path);
            throw;
        }
    });

    public void Start()
    {
        Stop();
        _hasDrawn = false;
        _player.Play();
    }

    public void SetPaused(bool paused) => _player.SetPause(paused);

    public void Dispose()
    {
        Stop();
        (onFrame, onEnded, onFailed) = (null, null, null); // the library may hold on to its callbacks
        _player.Dispose();
        _picture.Dispose();
        File.Delete(_path);
    }

    private static VlcVideo Open(string path, CancellationToken cancellation)
    {
        using var file = File.OpenRead(path);
        using var decoder = new VlcDecoder(file, cancellation: cancellation);
        var sound = new Clip(decoder);
        if (decoder.tracks.Where(track => track.TrackType == TrackType.Video).Select(track => track.Data.Video).ToList() is not [var video, ..])
            throw new FormatException("The file holds no video.");
        using var media = Vlc.Open(path);
        media.AddOption(":no-audio");
        return new VlcVideo(path, media, IVideo.PictureSize((int)video.Width, (int)video.Height), sound.frames > 0 ? sound : null);
    }

    /// <summary>The library writes in blocks of 32.</summary>
    private static int RoundUp(int count) => (count + 31) / 32 * 32;

    private void Stop()
    {
        _player.Stop();
        _run++;
    }

    private nint LendCanvas(nint opaque, nint planes)
    {
        Marshal.WriteIntPtr(planes, Marshal.UnsafeAddrOfPinnedArrayElement(_canvas, 0));
        return 0;
    }

    private void OnDrawn()
    {
        if (_hasDrawn && _canvas.AsSpan().SequenceEqual(_newest))
            return; // a still or paused video need not have the window drawn again
        lock (_gate)
            _canvas.CopyTo(_newest, 0);
        _hasDrawn = true;
        Post(ShowNewest);
    }

    private void ShowNewest()
    {
        using (var target = _picture.Lock())
            lock (_gate)
            {
                for (var row = 0; row < target.Size.Height; row++)
                    Marshal.Copy(_newest, row * _rowBytes, target.Address + row * target.RowBytes, target.Size.Width * 4);
            }
        onFrame?.Invoke();
    }

    /// <summary>A damaged file ends like a sound one, only without a frame.</summary>
    private void OnEnded()
    {
        Stop();
        if (_hasDrawn)
            onEnded?.Invoke();
        else
            onFailed?.Invoke("The file holds no frame");
    }

    private void Post(Action action)
    {
        var run = _run;
        Dispatcher.UIThread.Post(() =>
        {
            if (run == _run)
                action();
        });
    }
}
