namespace Tovin.Device;

/// <summary>A sound file of any length. It is decoded while it plays, so a long one takes neither memory nor patience.</summary>
public sealed class SoundFile : ISound
{
    /// <summary>Looks into the file, which takes a moment: for workers.</summary>
    /// <exception cref="FormatException">It holds no sound that this computer can play.</exception>
    public SoundFile(string path)
    {
        this.path = path;
        using var decoder = Decode(path);
        if (decoder.Read(decoder.MakePiece()) == 0)
            throw new FormatException("The file holds no sound.");
        rate = decoder.rate;
    }

    public string path { get; }

    public int rate { get; }

    /// <summary>0 until a moment after the first sound: a long file may have to be looked through for it. Some cannot tell it before their end.</summary>
    public double length { get; private set; }

    /// <param name="start">Seconds from the beginning.</param>
    /// <exception cref="FormatException">It holds no sound that this computer can play.</exception>
    internal static SoundDecoder Decode(string path, double start = 0) => SoundDecoder.Open(OpenStream(path), start);

    /// <summary>The file may be deleted while it plays.</summary>
    private static FileStream OpenStream(string path) => new(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete);

    IFrames ISound.Open(long first, bool loop) => new Frames(this, first, loop);

    /// <summary>Decodes ahead of the voice, on a thread of its own: neither a busy computer nor a slow disk must be heard.</summary>
    private sealed class Frames : IFrames
    {
        /// <summary>Some three seconds. A power of two, so that the place of a frame is found fast.</summary>
        private const int Room = 1 << 17;

        private readonly SoundFile _file;
        private readonly bool _loop;
        private readonly float[] _ring = new float[2 * Room];
        private readonly AutoResetEvent _hasRoom = new(false);
        private long _needed;
        private long _decoded;
        private long _end = long.MaxValue;
        private volatile bool _isClosed;

        public Frames(SoundFile file, long first, bool loop)
        {
            first = Math.Max(0, first - 1); // a voice looks at the neighbours, too
            (_file, _loop, _needed, _decoded) = (file, loop, first, first);
            new Thread(() => Decode(first)) { IsBackground = true, Name = "Sound" }.Start();
        }

        public bool Has(long first, long last)
        {
            Volatile.Write(ref _needed, first);
            var decoded = Volatile.Read(ref _decoded);
            if (decoded - first < Room / 2)
                _hasRoom.Set();
            return last < decoded || _isClosed || Volatile.Read(ref _end) != long.MaxValue;
        }

        public bool IsOver(long frame) => frame >= Volatile.Read(ref _end);

        public float Read(long frame, int side) => frame < Volatile.Read(ref _decoded) ? _ring[2 * (frame & (Room - 1)) + side] : 0;

        public void Close()
        {
            _isClosed = true;
            _hasRoom.Set();
        }

        private void Decode(long first)
        {
            try
            {
                using var file = OpenStream(_file.path);
                var count = DecodeFrom(file, first);
                while (_loop && !_isClosed && (count > 0 || first > 0)) // after a pause in its last moments there may be nothing left of a round
                    (count, first) = (DecodeFrom(file, 0), 0);
            }
            catch (Exception error) // one that left this thread would end the program
            {
                AppLog.Warning($"[SoundFile] Ends early: {error.Message} path={_file.path}");
            }
            Volatile.Write(ref _end, _decoded);
        }

        /// <summary>Answers how many frames there were up to the end of the file, or until nobody listened any more.</summary>
        private long DecodeFrom(Stream file, long start)
        {
            var (before, seconds) = (_decoded, (double)start / _file.rate);
            using var decoder = SoundDecoder.Open(file, seconds, leaveOpen: true);
            var piece = decoder.MakePiece();
            while (!_isClosed && decoder.Read(piece) is > 0 and var count)
            {
                if (_file.length == 0 && _decoded - before > Room / 2)
                    _file.length = (double)decoder.frames / _file.rate; // there is time for it now
                Add(piece.AsSpan(0, count), decoder.channels);
            }
            if (!_isClosed)
                _file.length = (double)(start + _decoded - before) / _file.rate;
            return _decoded - before;
        }

        private void Add(ReadOnlySpan<float> piece, int channels)
        {
            var (frames, right) = (piece.Length / channels, Math.Min(1, channels - 1));
            while (!_isClosed && _decoded + frames - Volatile.Read(ref _needed) > Room)
                _hasRoom.WaitOne();
            if (_isClosed)
                return; // its last moments still fade out, and must not be written over
            for (var frame = 0; frame < frames; frame++)
            {
                var place = 2 * ((_decoded + frame) & (Room - 1));
                (_ring[place], _ring[place + 1]) = (piece[frame * channels], piece[frame * channels + right]);
            }
            Volatile.Write(ref _decoded, _decoded + frames);
        }
    }
}
