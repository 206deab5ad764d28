namespace Tovin.Ui;

/// <summary>
/// What the user lets the program listen to and look at. A desktop asks nobody, so the program asks itself:
/// without a yes no device is opened.
/// </summary>
public static class AppPermissions
{
    public enum Kind
    {
        Microphone,
        Camera,
    }

    public static Signal<Kind> onChanged { get; } = new();

    public static bool IsGranted(Kind kind) => PlayerPrefs.GetInt(KeyOf(kind)) == 1;

    /// <summary>Asks once. Whoever said no finds the switch in the settings.</summary>
    public static Task<bool> RequestAsync(Kind kind) => PlayerPrefs.HasKey(KeyOf(kind)) ? Task.FromResult(IsGranted(kind)) : AskAsync(kind);

    /// <summary>Asks, whatever was answered before.</summary>
    public static async Task<bool> AskAsync(Kind kind)
    {
        var answer = new TaskCompletionSource();
        var question = Shell.current!.popups.Ask(
            $"PopupPermissions_{kind}_Ask_Title", $"PopupPermissions_{kind}_Ask_Body", "PopupPermissions_Allow", "PopupPermissions_Refuse");
        question.onValidPopup += () => Set(kind, true);
        question.onCancelPopup += () => Set(kind, false);
        question.onClosed += answer.SetResult;
        await answer.Task;
        return IsGranted(kind);
    }

    public static void Set(Kind kind, bool granted)
    {
        PlayerPrefs.SetInt(KeyOf(kind), granted ? 1 : 0);
        PlayerPrefs.Save();
        onChanged.Raise(kind);
    }

    private static string KeyOf(Kind kind) => "permission_" + kind.ToString().ToLowerInvariant();
}
