namespace Tovin.Ui;

/// <summary>Gives the window the reading settings of the system, and screen readers what they must say unasked.</summary>
public sealed class AccessibilityManager
{
    /// <summary>A screen reader first names the control that takes the focus; what is announced comes after it.</summary>
    private static readonly TimeSpan AnnounceDelay = TimeSpan.FromSeconds(0.5);

    /// <summary>By then it has been heard; nobody must come across it later.</summary>
    private static readonly TimeSpan AnnounceTime = TimeSpan.FromSeconds(5);

    private readonly RootPanel _root;
    private readonly OrderedDictionary<string, string> _waiting = [];
    private ITimer? _announcing;

    public AccessibilityManager(RootPanel root, Lifetime lifetime)
    {
        _root = root;
        SystemSettings.onChanged.Listen(lifetime, ApplySettings);
        lifetime.OnEnd(() => _announcing?.Dispose());
        ApplySettings();
    }

    /// <summary>Whether a screen reader was shown the last key. Known on Linux only.</summary>
    public bool isReaderListening { get; set; }

    /// <summary>Has a screen reader say a text. Where none runs, nothing happens.</summary>
    /// <param name="topic">Of texts that follow each other closely all are said, but only the last one of a topic, such as a page's title.</param>
    public static void Announce(string? text, string? topic = null)
    {
        if (!string.IsNullOrEmpty(text))
            Shell.current?.accessibility.Say(text, topic ?? text);
    }

    private void Say(string text, string topic)
    {
        _waiting[topic] = text;
        _announcing?.Dispose();
        _root.announcer.Text = null; // the same text twice is said twice
        _announcing = UiTimer.Once(AnnounceDelay, () =>
        {
            _root.announcer.Text = _waiting.Values.Aggregate((said, next) => said + (char.IsPunctuation(said[^1]) ? " " : ". ") + next);
            _waiting.Clear();
            _announcing = UiTimer.Once(AnnounceTime, () => _root.announcer.Text = null);
        });
    }

    private void ApplySettings()
    {
        UITextStyleManager.scale = SystemSettings.textScale;
        UITextStyleManager.bold = SystemSettings.boldText;
        _root.Classes.Set("calm", MotionSettings.reduceMotion);
    }
}
