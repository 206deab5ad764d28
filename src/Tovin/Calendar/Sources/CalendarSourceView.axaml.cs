/*
 * Shows one calendar source and turns clicks on its buttons into SourceViewEvent values; the
 * source itself is changed by whoever listens to onSourceViewAction. Sync and edit are raised at
 * once, archive and delete only after the user has confirmed a question. Init fills the view and
 * sets _isBroken, which later also picks the wording of the delete question.
 */
using Avalonia.Controls;
using Avalonia.Media;
using Avalonia.Media.Immutable;
using static Tovin.Calendar.CalendarSource;

namespace Tovin.Calendar;

/// <summary>One calendar of the list: its name, address and health, and what can be done with it.</summary>
public partial class CalendarSourceView : UserControl
{
    private bool _isBroken;

    public CalendarSourceView()
    {
        InitializeComponent();
        _syncButton.Click += (_, _) => onSourceViewAction?.Invoke(SourceViewEvent.SYNC);
        _editButton.Click += (_, _) => onSourceViewAction?.Invoke(SourceViewEvent.EDIT);
        _archiveButton.Click += (_, _) => OnArchiveClicked();
        _deleteButton.Click += (_, _) => OnDeleteClicked();
    }

    /// <summary>What the user wants; archiving and deleting have been confirmed.</summary>
    public event Action<SourceViewEvent>? onSourceViewAction;

    public enum SourceViewEvent { EDIT, DELETE, SYNC, ARCHIVE }

    /// <summary>
    /// A call adds a class to the badge and takes none away, so a view is meant to show one state
    /// of one source.
    /// </summary>
    public void Init(CalendarSource source)
    {
        _nameLabel.Text = $"{source.displayName} ({source.provider})";
        // The address last in effect goes before the one that was entered, which serves only while
        // the other is null or empty.
        _urlLabel.Text = WebLink.GetReadable(string.IsNullOrEmpty(source.lastEffectiveUrl) ? source.url : source.lastEffectiveUrl);
        _enabledLabel.Text = source.health switch
        {
            Health.OK => L.Get("CalendarSourceView_Enabled"),
            Health.FAILING => string.Format(L.Get("CalendarSourceView_Failing"), source.brokenDays),
            Health.PAUSED => L.Get("CalendarSourceView_Paused"),
            Health.ARCHIVED => L.Get("CalendarSourceView_Archived"),
            _ => L.Get("CalendarSourceView_Disabled"),
        };
        // Archiving is offered only for a source that is failing or paused.
        _archiveButton.IsVisible = _isBroken = source.health is Health.FAILING or Health.PAUSED;
        _syncButton.IsEnabled = source.enabled; // the server reads no feed that is off
        // Broken is tested first: a failing source that is still enabled gets "broken", not "ok".
        _badge.Classes.Add(_isBroken ? "broken" : source.enabled ? "ok" : "off");
        if (!string.IsNullOrEmpty(source.colorHex))
            _colorSwatch.Background = new ImmutableSolidColorBrush(UtilsColor.FromHTML(source.colorHex, Colors.White));
        // In a list the same four buttons recur for each calendar, so the spoken label adds the
        // name, as in "Delete, Work". Each button needs a tip id, because its text is the first
        // half.
        foreach (var button in new[] { _syncButton, _editButton, _archiveButton, _deleteButton })
            AccessibleElement.Ensure(button).runtimeLabel = $"{L.Get(TextLocalisation.GetTipId(button)!)}, {source.displayName}";
    }

    private void OnDeleteClicked()
    {
        var bodyId = _isBroken ? "PopupConfirm_DeleteSource_Body_Broken" : "PopupConfirm_DeleteSource_Body";
        var question = Shell.current!.popups.Ask("PopupConfirm_DeleteSource_Title", bodyId, "CalendarSourceView_Delete");
        question.SetDestructive();
        // Raised only when the question is answered with yes; turning it down leaves no trace.
        question.onValidPopup += () => onSourceViewAction?.Invoke(SourceViewEvent.DELETE);
    }

    private void OnArchiveClicked()
    {
        var question = Shell.current!.popups.Ask("PopupConfirm_ArchiveSource_Title", "PopupConfirm_ArchiveSource_Body", "CalendarSourceView_Archive");
        question.onValidPopup += () => onSourceViewAction?.Invoke(SourceViewEvent.ARCHIVE);
    }
}
