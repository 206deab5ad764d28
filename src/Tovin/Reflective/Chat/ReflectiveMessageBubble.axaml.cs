/*
 * Draws one message and, if it carries a proposed action, a summary with confirm and cancel
 * buttons or a badge with the outcome. The chat creates a bubble, calls SetMessage once with its
 * two handlers, and may then switch the buttons off. A click disables the buttons before it tells
 * the handler; the bubble itself never changes the message. Its static helpers turn a message into
 * text for the screen and for screen readers.
 */
using Avalonia.Automation;
using Avalonia.Controls;
using FluentIcons.Common;
using static Tovin.Reflective.ReflectiveMessage;

namespace Tovin.Reflective;

/// <summary>One message with its time; of a proposal also what it would do, and its two buttons or what became of it.</summary>
public partial class ReflectiveMessageBubble : Border
{
    private const string Id = "MenuReflectiveChat_Action_";

    public ReflectiveMessageBubble() => InitializeComponent();

    protected override Type StyleKeyOverride => typeof(Border);

    /// <summary>
    /// True gives "MenuReflectiveChat_Action_Confirmed", the text id that the badge localizes.
    /// </summary>
    public static string ResultIdOf(bool confirmed) => Id + (confirmed ? "Confirmed" : "Cancelled");

    /// <summary>Who says what, for a screen reader.</summary>
    public static string Spoken(ReflectiveMessage message) =>
        $"{L.Get(message.role == ReflectiveRole.User ? "MenuConversation_Me" : "MenuReflectiveChat_Title")}, {message.content}";

    public static string BuildSummary(ReflectiveMessage message)
    {
        // A missing start stays null, which string.Format renders as nothing.
        var (title, start) = (message.proposedTitle, message.proposedStart is { } time ? UtilsDateFormat.GetShortDayAndTime(time) : null);
        // Without a title the event goes by its number: event 42 becomes "#42".
        var named = string.IsNullOrEmpty(title) ? $"#{message.eventId}" : title;
        // An action without parameters counts as unknown whatever its name, since there is nothing
        // to describe.
        return (message.PendingActionParams == null ? null : message.PendingActionName) switch
        {
            ACTION_CREATE_EVENT => string.Format(L.Get(Id + "CreateEvent"), title, start),
            ACTION_UPDATE_EVENT => string.Format(L.Get(Id + "UpdateEvent"), named),
            ACTION_DELETE_EVENT => string.Format(L.Get(Id + "DeleteEvent"), named),
            ACTION_LOG_ENERGY => L.Get(Id + "LogEnergy"),
            _ => L.Get(Id + "Unknown"),
        };
    }

    /// <summary>Fills a new bubble.</summary>
    public void SetMessage(ReflectiveMessage message, Action<ReflectiveMessage> onConfirm, Action<ReflectiveMessage> onCancel)
    {
        var isOwn = message.role == ReflectiveRole.User;
        Classes.Set("own", isOwn);
        _time.Classes.Set("soft", !isOwn);
        _content.Text = message.content;
        _time.Text = UtilsDateFormat.GetTimeToString(message.createdAt.InLocalZone());
        AutomationProperties.SetName(this, Spoken(message));
        // Handlers add up, so a second SetMessage on the same bubble would make one click answer
        // twice.
        _confirmButton.Click += (_, _) => Answer(onConfirm);
        _cancelButton.Click += (_, _) => Answer(onCancel);
        ApplyActionState(message);

        void Answer(Action<ReflectiveMessage> tell)
        {
            // Comes before the handler runs, so a second click cannot send another answer
            // meanwhile.
            SetActionInteractable(false);
            tell(message);
        }
    }

    public void SetActionInteractable(bool on) => _actionRow.IsEnabled = on;

    private static Symbol IconOf(string? action) => action switch
    {
        ACTION_CREATE_EVENT => Symbol.CalendarAdd,
        ACTION_UPDATE_EVENT => Symbol.CalendarEdit,
        ACTION_DELETE_EVENT => Symbol.CalendarCancel,
        ACTION_LOG_ENERGY => Symbol.Flash,
        _ => Symbol.QuestionCircle,
    };

    private void ApplyActionState(ReflectiveMessage message)
    {
        _action.IsVisible = message.HasPendingAction;
        if (!message.HasPendingAction)
            return;
        // Summary and buttons show while the proposal is open, the badge once it is answered.
        _summary.IsVisible = _actionRow.IsVisible = !message.IsResolved;
        _resolvedBadge.IsVisible = message.IsResolved;
        // For an open proposal this sets the cancelled text, which stays unseen because the badge
        // is hidden.
        _resolvedBadge.Show(ResultIdOf(message.IsConfirmed), message.IsConfirmed);
        var summary = BuildSummary(message);
        _summary.Content = summary;
        Look.SetIcon(_summary, IconOf(message.PendingActionName));
        // The button's label alone does not say what it would do, so a screen reader gets the
        // summary as well.
        AutomationProperties.SetHelpText(_confirmButton, summary);
        AutomationProperties.SetHelpText(_cancelButton, summary);
    }
}
