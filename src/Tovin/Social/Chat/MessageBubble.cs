/*
 * Draws one chat message and presents it to screen readers as a single list item. SetData fills
 * the bubble and, for a message from somebody else with a positive sender id, stores the tap
 * action that pointer and Enter key share. Otherwise _tap stays null and the bubble only displays
 * text.
 */
using Avalonia.Automation;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Media;

namespace Tovin.Social;

/// <summary>One message. That of somebody else can be pressed, and held or asked for with the right button or the menu key.</summary>
public class MessageBubble : Border
{
    private const double LONG_PRESS_SECONDS = 0.6;

    /// <summary>
    /// Null means that the bubble cannot be pressed; OnKeyDown relies on this.
    /// </summary>
    private Action? _tap;

    public MessageBubble()
    {
        Classes.Add("bubble");
        Focusable = true;
    }

    /// <summary>
    /// Lets the styles written for Border apply, which Avalonia would otherwise not match to the
    /// derived type.
    /// </summary>
    protected override Type StyleKeyOverride => typeof(Border);

    /// <summary>Who says what, for a screen reader.</summary>
    public static string Spoken(Message message, int currentUserId) =>
        (message.SenderId == currentUserId ? L.Get("MenuConversation_Me") : message.SenderDisplayName) is { Length: > 0 } sender
            ? $"{sender}, {message.Content}"
            : message.Content ?? "";

    /// <summary>Fills a new bubble.</summary>
    public void SetData(Message message, int currentUserId, Action<Message> onLongPress, Action<Message> onTap)
    {
        var isOwn = message.SenderId == currentUserId;
        var content = new TextBlock { Classes = { "Text" }, TextWrapping = TextWrapping.Wrap, Text = message.Content };
        // The sender line appears only above messages of others, and only when a name is known.
        Child = isOwn || string.IsNullOrEmpty(message.SenderDisplayName) ? content : new StackPanel { Children = { MakeSenderLine(message), content } };
        Classes.Set("own", isOwn);
        AutomationProperties.SetName(this, Spoken(message, currentUserId));
        // Both actions concern another person, so own messages and those without a positive sender
        // id get no press handling and no hint.
        if (isOwn || message.SenderId <= 0)
            return;
        _tap = () => onTap(message);
        var surface = new SlideableButton(this) { longClickTime = TimeSpan.FromSeconds(LONG_PRESS_SECONDS) };
        surface.onClick += _ => _tap();
        surface.onLongClick += () => onLongPress(message);
        AutomationProperties.SetHelpText(this, L.Get("MenuConversation_Bubble_Hint"));
    }

    protected override void OnKeyDown(KeyEventArgs e)
    {
        base.OnKeyDown(e);
        if (e.Key != Key.Enter || _tap == null)
            return;
        // Keeps Enter from also triggering something further up once the bubble has acted on it.
        e.Handled = true;
        _tap();
    }

    protected override AutomationPeer OnCreateAutomationPeer() => new Peer(this);

    private static TextBlock MakeSenderLine(Message message) =>
        new() { Classes = { "Label", "strong", "accent" }, TextTrimming = TextTrimming.CharacterEllipsis, MaxLines = 1, Text = message.SenderDisplayName };

    private sealed class Peer(MessageBubble owner) : ControlAutomationPeer(owner)
    {
        protected override AutomationControlType GetAutomationControlTypeCore() => AutomationControlType.ListItem;

        /// <summary>
        /// Hides the text blocks inside, since the name set in SetData already holds sender and
        /// content and they would be read twice.
        /// </summary>
        protected override IReadOnlyList<AutomationPeer>? GetChildrenCore() => null;
    }
}
