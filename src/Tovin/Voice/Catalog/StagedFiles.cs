namespace Tovin.Voice;

/// <summary>New files that wait beside those which they replace: either all take their place, or none.</summary>
internal sealed class StagedFiles(string folder)
{
    private const string Waiting = ".tmp";
    private const string Former = ".old";

    private readonly List<string> _names = [];
    private readonly HashSet<string> _discarded = [];

    /// <summary>A plain name that cannot stand for another voice's folder, or for one of its files on the way.</summary>
    public static bool IsUsableName(string name) => VoiceFiles.IsUsableId(name)
        && !new[] { Waiting, Former, VoiceFiles.EspeakData, ".", " " }.Any(ending => name.EndsWith(ending, StringComparison.OrdinalIgnoreCase));

    /// <summary>Where the new file or folder of that name waits.</summary>
    public string PathOf(string name) => Path.Combine(folder, name + Waiting);

    public string Add(string name)
    {
        _names.Add(name);
        return PathOf(name);
    }

    /// <summary>Keeps a waiting file from being put in place. False when there is none of that name.</summary>
    public bool Discard(string name) => _names.Contains(name) && _discarded.Add(name);

    /// <summary>In the order in which they were added.</summary>
    public void PutInPlace()
    {
        var moves = new Stack<(string From, string To)>();
        var places = _names.Except(_discarded).Select(name => Path.Combine(folder, name)).ToList();
        try
        {
            foreach (var place in places)
            {
                VoiceFiles.SafeDelete(place + Former);
                if (Path.Exists(place))
                    Move(place, place + Former);
                Move(place + Waiting, place);
            }
        }
        catch
        {
            foreach (var (from, to) in moves)
                SafeFile.Move(to, from);
            throw;
        }
        places.ForEach(place => VoiceFiles.SafeDelete(place + Former));

        void Move(string from, string to)
        {
            SafeFile.Move(from, to);
            moves.Push((from, to));
        }
    }

    public void CleanupTmpFiles() => _names.ForEach(name => VoiceFiles.SafeDelete(PathOf(name)));
}
