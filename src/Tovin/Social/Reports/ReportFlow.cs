namespace Tovin.Social;

/// <summary>Reports a message or a person to the moderators: asks why, sends it, thanks, and may offer to block.</summary>
public sealed class ReportFlow
{
    private static readonly (string Code, string TextId)[] REASONS =
    [
        ("harassment", "Report_Reason_Harassment"),
        ("hate", "Report_Reason_Hate"),
        ("sexual", "Report_Reason_Sexual"),
        ("spam", "Report_Reason_Spam"),
        ("other", "Report_Reason_Other"),
    ];

    private readonly AppManager _app = AppManager.instance!;
    private readonly int _messageId;
    private readonly int _userId;
    private readonly string? _name;
    private readonly Action? _onBlock;
    private readonly Func<Task<string?>>? _describeEnd;

    private ReportFlow(int messageId, int userId, string? name, Action? onBlock = null, Func<Task<string?>>? describeEnd = null) =>
        (_messageId, _userId, _name, _onBlock, _describeEnd) = (messageId, userId, name, onBlock, describeEnd);

    public static void ForMessage(int messageId, string? senderName) =>
        new ReportFlow(messageId, 0, senderName).OpenReasons(L.Get("Report_TitleMessage"));

    /// <param name="onBlock">With it, the user is asked afterwards whether to block the person too.</param>
    /// <param name="describeEnd">Says what else would end with the block. Without an answer the question is not asked.</param>
    public static void ForUser(int userId, string? name, Action? onBlock = null, Func<Task<string?>>? describeEnd = null) =>
        new ReportFlow(0, userId, name, onBlock, describeEnd).OpenReasons(string.Format(L.Get("Report_TitleUser"), name));

    private void OpenReasons(string title) => _app.popupManager.OpenPopup<PopupChoice>().Init(
        title, L.Get("Report_Question"), [.. REASONS.Select(reason => L.Get(reason.TextId))], -1, OnReasonChosen, false);

    private void OnReasonChosen(int index, string text) => _app.Run(() => SendAsync(REASONS[index].Code));

    private async Task SendAsync(string reason)
    {
        if (!await _app.SaveAsync(new WebServiceApiReportCreate(_messageId, _userId, reason), new() { textId = "Report_Error" }))
            return;
        if (_onBlock != null && await _describeEnd!() is { } end)
            OfferBlock(end);
        else
            _app.popupManager.Tell(L.Get("Report_Sent_Title"), L.Get("Report_Sent_Body"));
    }

    private void OfferBlock(string end)
    {
        var question = _app.popupManager.OpenPopup<PopupConfirm>();
        question.SetTitle(L.Get("Report_Sent_Title"));
        question.SetBody($"{L.Get("Report_Sent_Body")}\n\n{string.Format(L.Get("Report_BlockToo"), _name)} {end}".TrimEnd());
        question.SetButtonLabels(L.Get("MenuContacts_Action_Block"), L.Get("Report_Later"));
        question.SetDestructive(); // it comes by itself: a key that is still going down must block nobody
        question.onValidPopup += _onBlock;
    }
}

/// <summary>Reports a message or, without one, a user.</summary>
public sealed class WebServiceApiReportCreate(int messageId, int userId, string reason) : WebServiceApiBase(
    RequestType.POST, $"/reports", new() { ["reason"] = reason, [messageId > 0 ? "message_id" : "user_id"] = messageId > 0 ? messageId : userId });
