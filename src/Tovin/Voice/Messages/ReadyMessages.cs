using Tovin.Accounts;

namespace Tovin.Voice;

/// <summary>A written message, or with a <paramref name="sound"/> a recorded one.</summary>
/// <param name="sound">The name of the recording's file, without its ending.</param>
public sealed class ReadyMessage(string? id, string? text, string? sound)
{
    public const string KEY_ID = "id";
    public const string KEY_TEXT = "text";
    public const string KEY_SOUND = "sound";

    public ReadyMessage(Dictionary<string, object?>? record)
        : this(DicTools.GetValueString(record, KEY_ID), DicTools.GetValueString(record, KEY_TEXT), DicTools.GetValueString(record, KEY_SOUND))
    {
    }

    public string? id { get; } = id;

    /// <summary>What is said, or the name of the recording.</summary>
    public string? text { get; internal set; } = text;

    public string? sound { get; } = sound;

    public bool isRecorded => !string.IsNullOrEmpty(sound);

    public Dictionary<string, object?> GetDataAsDic() => new() { [KEY_ID] = id, [KEY_TEXT] = text, [KEY_SOUND] = sound };
}

/// <summary>The messages that one user keeps on this computer. Every change is saved at once.</summary>
public sealed class ReadyMessages
{
    private const int DefaultCount = 6;

    private readonly string _key;
    private readonly string _folder;
    private readonly List<ReadyMessage> _messages;

    public ReadyMessages(Account account)
    {
        _key = account.KeyOf("messages_key");
        _folder = RecordMic.GetFolder(account);
        _messages = LoadMessages();
        AddDefaultsOnce(account.KeyOf("messages_default"));
        TranslateDefaults();
    }

    public IReadOnlyList<ReadyMessage> all => _messages;

    /// <summary>Not by the id, which names the folder as it was when the message was recorded.</summary>
    public string GetPath(ReadyMessage message) => GetPath(message.sound);

    public void AddWritten(string? text) => Add(new ReadyMessage($"write_{Guid.NewGuid():N}", text, null));

    public void AddRecorded(string name, string filename) => Add(new ReadyMessage(GetPath(filename), name, filename));

    public void SetText(ReadyMessage message, string? text)
    {
        message.text = text;
        SaveMessages();
    }

    /// <summary>False when its recording cannot be deleted: the message stays then.</summary>
    public bool Delete(ReadyMessage message)
    {
        try
        {
            if (message.isRecorded && File.Exists(GetPath(message)))
                File.Delete(GetPath(message));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning("[ReadyMessages] Not deleted: " + error.Message);
            return false;
        }
        _messages.Remove(message);
        SaveMessages();
        return true;
    }

    /// <summary>Drops the messages whose file was taken away from outside.</summary>
    public void DropLost()
    {
        if (_messages.RemoveAll(message => message.isRecorded && !File.Exists(GetPath(message))) > 0)
            SaveMessages();
    }

    /// <summary>The recording, or none when its file is damaged.</summary>
    public async Task<Clip?> GetClipAsync(ReadyMessage message, CancellationToken cancel)
    {
        var path = GetPath(message);
        try
        {
            var clip = await Task.Run(() => new Clip(File.ReadAllBytes(path))).WaitAsync(cancel);
            return clip.frames > 0 ? clip : throw new FormatException("The file holds no sound.");
        }
        catch (Exception error) when (error is FormatException or IOException or UnauthorizedAccessException)
        {
            AppLog.Error($"Load error: {path}\n{error.Message}");
            return null;
        }
    }

    private static string DefaultId(int number) => $"default_{number:000}";

    private static string DefaultTextId(int number) => $"MenuWidgetPreRecordedMessages_TTS_{number:000}";

    private static bool IsDefault(string? text, int number) =>
        L.AvailableLanguages.Any(language => L.GetData(language, DefaultTextId(number)) == text);

    private string GetPath(string? sound) => Path.Combine(_folder, Path.GetFileName(sound) + ".wav");

    private void Add(ReadyMessage message)
    {
        _messages.Add(message);
        SaveMessages();
    }

    private void AddDefaultsOnce(string doneKey)
    {
        if (PlayerPrefs.GetString(doneKey, "0") != "0")
            return;
        for (var n = 1; n <= DefaultCount; n++)
            _messages.Add(new ReadyMessage(DefaultId(n), L.Get(DefaultTextId(n)), null));
        PlayerPrefs.SetString(doneKey, "1");
        SaveMessages();
    }

    /// <summary>What the program proposed follows its language, until the user has put it into other words.</summary>
    private void TranslateDefaults()
    {
        for (var n = 1; n <= DefaultCount; n++)
        {
            if (_messages.Find(message => message.id == DefaultId(n)) is { } message && IsDefault(message.text, n))
                message.text = L.Get(DefaultTextId(n));
        }
    }

    private List<ReadyMessage> LoadMessages()
    {
        try
        {
            var records = JSON.Deserialize(PlayerPrefs.GetString(_key, "[]")) as List<object?> ?? [];
            return [.. records.Select(record => new ReadyMessage(record as Dictionary<string, object?>))];
        }
        catch (FormatException error)
        {
            AppLog.Warning("[ReadyMessages] Not read: " + error.Message);
            return [];
        }
    }

    private void SaveMessages()
    {
        PlayerPrefs.SetString(_key, JSON.Serialize(_messages.ConvertAll(message => message.GetDataAsDic())));
        PlayerPrefsExt.SetDirty();
    }
}
