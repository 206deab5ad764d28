/*
 * Shows the user's ready messages as tiles and keeps those tiles in step with ReadyMessages, which
 * owns and saves the list. Changes go to _messages first, then DisplayViews compares the list with
 * _tiles, removes what is gone, adds what is new and refreshes the texts. Popups do the writing,
 * recording and confirming, and report back through events.
 */
using Avalonia;
using Avalonia.Controls;
using static Tovin.Voice.SoundView;

namespace Tovin.Voice;

/// <summary>Short messages, written or recorded, that speak for the user when speaking is hard.</summary>
public partial class MenuWidgetPreRecordedMessages : MenuWidgetBase
{
    private readonly PopupManager _popups = Shell.current!.popups;
    private readonly ReadyMessages _messages = new(AppManager.instance!.account);
    /// <summary>
    /// Keyed by the message object itself, so a message keeps its tile when its text changes.
    /// </summary>
    private readonly Dictionary<ReadyMessage, Control> _tiles = [];

    public MenuWidgetPreRecordedMessages()
    {
        InitializeComponent();
        GuideAnchors.Register(this, "Add", _writeButton, _recordButton);
        _recordButton.Click += (_, _) => _popups.OpenPopup<PopupRecordMic>().onSaveClicked += OnWaveSaved;
        _voiceButton.Click += (_, _) => _popups.OpenPopup<PopupVoices>();
        _writeButton.Click += (_, _) => _popups.OpenPopup<PopupEditMessage>().onMessageValidated += (_, text) => OnWritten(text);
    }

    public override void Activation()
    {
        base.Activation();
        DisplayViews();
    }

    /// <summary>Written messages first, then recorded ones. Tiles that stay are left alone, with their sound and the keyboard.</summary>
    private void DisplayViews()
    {
        if (lifetime.hasEnded)
            return;
        _messages.DropLost();
        // ToList finishes the comparison before the loop takes entries out of _tiles.
        foreach (var gone in _tiles.Keys.Except(_messages.all).ToList())
        {
            _viewsParent.Children.Remove(_tiles[gone]);
            _tiles.Remove(gone);
        }
        var newSounds = 0;
        // The sort is stable, so each kind keeps the order in which it was added. With written A
        // and recorded R shown, a new written B gets place 1 and pushes R to 2.
        foreach (var (place, message) in _messages.all.OrderBy(message => message.isRecorded).Index())
        {
            if (!_tiles.TryGetValue(message, out var tile))
            {
                // Counts only sounds made in this pass, so a single new recording gets 0 for its
                // delay however many are already shown.
                tile = _tiles[message] = message.isRecorded ? MakeSoundTile(message, newSounds++) : MakeTextTile(message);
                _viewsParent.Children.Insert(place, tile);
            }
            (tile as TTSView)?.Init(message.id, message.text);
            (tile as SoundView)?.SetText(message.text);
        }
        _emptyLabel.IsVisible = _tiles.Count == 0;
    }

    private TTSView MakeTextTile(ReadyMessage message)
    {
        var view = new TTSView();
        view.onViewEvent += (_, viewEvent) =>
        {
            if (viewEvent == TTSView.ViewEvent.EDIT_VIEW)
                Edit(message);
            else
                ConfirmDelete(message);
        };
        return view;
    }

    private SoundMessageView MakeSoundTile(ReadyMessage message, int place)
    {
        var view = new SoundMessageView();
        view.onSoundViewEvents += (_, viewEvent) =>
        {
            if (viewEvent == SoundViewEvent.PLAY)
                view.StopOthers(_tiles.Values.OfType<SoundView>());
            else if (viewEvent == SoundViewEvent.EDIT)
                Edit(message);
            else if (viewEvent == SoundViewEvent.DELETE)
                ConfirmDelete(message);
        };
        Run(async () =>
        {
            // Loads after the tile is on its way to the screen; a damaged file gives a null clip,
            // and the tile stays so that it can be deleted.
            var clip = await _messages.GetClipAsync(message, closing);
            view.SetAudioClip(_messages.GetPath(message), message.text, clip, DelayAt(place));
        });
        return view;
    }

    private void OnWritten(string? text)
    {
        _messages.AddWritten(text);
        ShowNewest();
    }

    private void OnWaveSaved(string name, string filename)
    {
        _messages.AddRecorded(name, filename);
        ShowNewest();
    }

    private void ShowNewest()
    {
        // Additions go to the end of the list, so this is the new message even when its tile
        // stands before the recorded ones.
        var newest = _messages.all[^1];
        DisplayViews();
        // A new tile has no bounds until it is laid out, and the scrolling below needs them.
        UpdateLayout();
        if (_tiles.TryGetValue(newest, out var tile))
            tile.BringIntoView(new Rect(tile.Bounds.Size).Inflate(new Thickness(0, 0, 0, Bounds.Height / 2))); // clear of the docked buttons
    }

    private void Edit(ReadyMessage message)
    {
        var editor = _popups.OpenPopup<PopupEditMessage>();
        editor.EditMessage(message.id, message.text);
        editor.onMessageValidated += (_, text) =>
        {
            // Changes the captured message, so the id that the editor hands back is not needed.
            _messages.SetText(message, text);
            DisplayViews();
        };
    }

    private void ConfirmDelete(ReadyMessage message)
    {
        var question = _popups.Ask("PopupConfirm_DeleteMessage_Title", "PopupConfirm_DeleteMessage_Body", "MessageFace_Delete");
        question.SetDestructive();
        question.onValidPopup += () =>
        {
            if (!_messages.Delete(message))
            {
                _popups.Tell(null, L.Get("MenuWidgetPreRecordedMessages_NotDeleted"));
                return;
            }
            Form.TellDone(isDeleted: true);
            DisplayViews();
        };
    }
}
