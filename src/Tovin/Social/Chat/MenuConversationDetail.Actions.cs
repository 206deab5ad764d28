/*
 * Connects the input, the buttons and the message bubbles of a chat to what they do. The
 * constructor calls WireActions once, while OpenDraft runs for each visit and replaces _draft, the
 * text that typing and sending share. Sending goes through the draft, whose onSent event then
 * leads to a fetch of what is missing from the history. Muting changes the screen first and the
 * server afterwards.
 */
using FluentIcons.Common;

namespace Tovin.Social;

/// <summary>What the user does in a chat: writing, muting, and asking about a message or the group.</summary>
public partial class MenuConversationDetail
{
    private Draft _draft = null!;

    private void WireActions()
    {
        _input.OnUserChange(OnInputChanged);
        _input.onSend += OnSendClicked;
        _sendButton.Click += (_, _) => OnSendClicked();
        _muteButton.Click += (_, _) => OnMuteClicked();
        _muteRow.Click += (_, _) => OnMuteClicked();
        _settingsButton.Click += (_, _) => OnSettingsClicked();
        _settingsRow.Click += (_, _) => OnSettingsClicked();
    }

    /// <summary>
    /// Must run before anything that reads _draft. The listeners hang on the visit, so a draft left
    /// behind no longer writes into the input.
    /// </summary>
    private void OpenDraft(Lifetime visit)
    {
        _draft = _app.account.Get<Drafts>().Of(conversationId);
        _draft.onReturned.Listen(visit, ShowDraft);
        _draft.onSent.Listen(visit, OnSent);
        _input.IsUndoEnabled = false; // empties its memory: words meant for one chat must not come back in another
        ShowDraft();
        // Turned on again only after the text is in, so that undo cannot take the loaded draft
        // away.
        _input.IsUndoEnabled = true;
    }

    private void ShowDraft()
    {
        _input.SetValue(_draft.text);
        _input.CaretIndex = _draft.text.Length;
    }

    private void ShowPlaceholder(bool goesToTeachers)
    {
        var textId = goesToTeachers ? "MenuConversation_Placeholder_BroadcastStudent" : "MenuConversation_Placeholder_Normal";
        TextLocalisation.SetPlaceholderId(_input, textId);
        TextLocalisation.SetNameId(_input, textId);
    }

    private void OnInputChanged(string? text)
    {
        // The draft follows each change, so leaving the chat needs no saving step of its own. Text
        // of spaces alone still counts as typing here, though OnSendClicked refuses it.
        _draft.SetText(text ?? "");
        if (string.IsNullOrEmpty(text))
            _realtime.SendTypingStop(conversationId);
        else
            _realtime.SendTypingStart(conversationId);
    }

    private void OnSendClicked()
    {
        // Measured without outer spaces: a blank text sends nothing, and one of exactly
        // Message.MaxLength still goes.
        var length = _draft.text.Trim().Length;
        if (length == 0)
            return;
        if (length > Message.MaxLength)
        {
            _app.popupManager.Tell(L.Get("MenuConversation_Send"), L.Get("MenuConversation_TooLong"));
            return;
        }
        // Started before ShowDraft, so that the input shows what the draft holds once sending has
        // begun. WaitAsync below gives up only the waiting when the screen closes; it does not
        // cancel the send.
        var sending = _draft.SendAsync();
        ShowDraft();
        GoToNewest();
        _realtime.SendTypingStop(conversationId);
        Run(() => _app.RunQuietlyAsync(() => sending.WaitAsync(closing)));
    }

    private void OnSent(Message message)
    {
        AccessibilityManager.Announce(L.Get("MenuConversation_Sent"));
        if (message.WasRedirected)
            ShowPlaceholder(true);
        // With 40 seen last and 42 just sent, this fetches everything after 40, so a 41 from
        // somebody else is not skipped. If 42 has already come over the connection, nothing is
        // fetched.
        if (message.Id > _history.lastSeenId)
            RequestAppend();
        _realtime.Connect(); // after a drop, the server is evidently back
    }

    private void ApplyMuteState()
    {
        // An unknown conversation falls to the unmuted look, but its button is hidden below.
        var (icon, textId) = _conversation is { Muted: true } ? (Symbol.AlertOff, "MenuConversation_Mute_Off") : (Symbol.Alert, "MenuConversation_Mute_On");
        _muteButton.IsVisible = _conversation != null;
        Look.SetIcon(_muteButton, icon);
        Look.SetIcon(_muteRow, icon);
        TextLocalisation.SetTipId(_muteButton, textId);
        TextLocalisation.SetId(_muteRow, textId);
    }

    private void OnMuteClicked()
    {
        if (_conversation != null)
            Run(() => SetMuteAsync(conversationId, !_conversation.Muted));
    }

    /// <summary>
    /// Shows the wanted state at once, then the one the save reports. When the save returns null,
    /// the wanted state stays on screen.
    /// </summary>
    private async Task SetMuteAsync(int id, bool muted)
    {
        ShowMuted(id, muted);
        if (await Conversation.SaveMuteAsync(id, muted) is { } isMuted)
            ShowMuted(id, isMuted);
    }

    private void ShowMuted(int id, bool muted)
    {
        // The screen may have moved to another chat while the save ran; its mute state must not be
        // touched.
        if (_conversation?.Id != id)
            return;
        _conversation.Muted = muted;
        ApplyMuteState();
    }

    private void OnSettingsClicked()
    {
        // Stops for an unknown conversation and for a missing or zero group id. The id is
        // captured, so a mute change made on the sheet is applied to this chat alone.
        if (_conversation is not { GroupId: > 0 and int groupId, Id: var id })
            return;
        _app.menuManager.Open<MenuGroupDetail>(sheet =>
        {
            sheet.SetGroupId(groupId);
            if (_peerUserId > 0)
                sheet.SetDirect(title);
            sheet.SetOpenedFromConversation(muted => ShowMuted(id, muted));
        });
    }

    private static void OnMessageLongPressed(Message message) => ReportFlow.ForMessage(message.Id, message.SenderDisplayName);

    private static void OnMessageTapped(Message message) => PopupContactDetail.OpenForUser(message.SenderId, message.SenderDisplayName);
}
