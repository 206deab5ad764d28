using Avalonia.Controls;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>
/// Finds what a guide points at by a text id, such as "NavBar/Agenda". Screens, rows and popups register their targets
/// when they are made; nothing is ever taken out by hand, because the registry keeps no closed view alive.
/// </summary>
public static class GuideAnchors
{
    /// <summary>The names of the two parts that every popup has.</summary>
    public const string PANEL = "Panel";
    public const string CLOSE = "Close";

    /// <summary>The id of the alert button, which no guide may lock away.</summary>
    public const string ALERT = "ContactsOnBottom/Button";

    private static readonly List<Entry> _entries = [];
    private static readonly HashSet<string> _pending = [];

    /// <summary>Registers targets under the owner's class name and a name.</summary>
    public static void Register(Control owner, string name, params Control?[] targets) =>
        RegisterAs(owner, owner.GetType().Name, name, targets);

    /// <summary>Registers targets under a name that several classes share. Without any target a former registration stays.</summary>
    public static void RegisterAs(Control owner, string ownerName, string name, params Control?[] targets)
    {
        var given = targets.OfType<Control>().ToList();
        if (given.Count > 0)
            Add(new Entry(owner, $"{ownerName}/{name}", given, false));
    }

    /// <summary>Registers a list, of which the first row that can be seen is meant.</summary>
    public static void RegisterList(Control owner, string name, Panel rows, string? ownerName = null) =>
        Add(new Entry(owner, $"{ownerName ?? owner.GetType().Name}/{name}", [rows], true));

    /// <summary>Tells that the content behind an id is still loading, so that a guide waits for it.</summary>
    public static void SetPending(string id, bool pending)
    {
        if (pending)
            _pending.Add(id);
        else
            _pending.Remove(id);
    }

    public static bool IsPending(string? id) => !string.IsNullOrEmpty(id) && _pending.Contains(id);

    /// <summary>The targets of an id that can be seen just now; of several registrations the oldest one that has any.</summary>
    public static bool TryFind(string? id, out Control[] targets)
    {
        _entries.RemoveAll(entry => entry.isDead);
        targets = _entries.Where(entry => entry.id == id).Select(entry => entry.FindVisible()).FirstOrDefault(found => found.Length > 0)
            ?? FindInPopup(id ?? "");
        return targets.Length > 0;
    }

    private static void Add(Entry added)
    {
        _entries.RemoveAll(entry => entry.isDead || entry.Replaces(added));
        _entries.Add(added);
    }

    /// <summary>Every popup's panel and close button can be pointed at without a registration.</summary>
    private static Control[] FindInPopup(string id)
    {
        var parts = id.Split('/', 2);
        var popup = Shell.current?.popups.popupRoot.Children.OfType<Popup>()
            .LastOrDefault(open => open.isOpen && open.GetType().Name == parts[0]);
        if (popup == null || parts.Length < 2)
            return [];
        Control? target = parts[1] switch
        {
            PANEL => popup.panel ?? (Control)popup,
            CLOSE => popup.GetVisualDescendants().OfType<Button>().FirstOrDefault(button => button is { Name: "PART_Close", IsVisible: true }),
            _ => null,
        };
        return target != null ? [target] : [];
    }

    private static bool CanBeSeen(Control control) =>
        control.IsAttachedToVisualTree() && control is { IsEffectivelyVisible: true, Bounds: { Width: >= 1, Height: >= 1 } };

    /// <summary>One registration. Weak, because the registry outlives all views.</summary>
    private sealed class Entry(Control owner, string id, List<Control> targets, bool isList)
    {
        private readonly WeakReference<Control> _owner = new(owner);
        private readonly WeakReference<Control>[] _targets = [.. targets.Select(target => new WeakReference<Control>(target))];

        public string id { get; } = id;

        public bool isDead => !_owner.TryGetTarget(out _);

        public bool Replaces(Entry later) =>
            later.id == id && _owner.TryGetTarget(out var mine) && later._owner.TryGetTarget(out var its) && mine == its;

        public Control[] FindVisible()
        {
            if (!_owner.TryGetTarget(out var shown) || !shown.IsAttachedToVisualTree() || !shown.IsEffectivelyVisible)
                return [];
            var targets = _targets.Select(target => target.TryGetTarget(out var control) ? control : null).OfType<Control>();
            return isList
                ? [.. targets.OfType<Panel>().SelectMany(rows => rows.Children).Where(CanBeSeen).Take(1)]
                : [.. targets.Where(CanBeSeen)];
        }
    }
}
