namespace Tovin.Calendar;

/// <summary>How the editors of tags and categories send their form.</summary>
internal static class TagSubmission
{
    /// <summary>Runs one call at a time. With its record the editor reports it and closes; without one it stays open and says why.</summary>
    public static void Submit<T>(this Popup editor, MessageLine errorLine, Func<Task<T?>> call, Action<T> report) where T : class =>
        editor.lifetime.Run(async () =>
        {
            if (!editor.IsEnabled || !editor.isOpen)
                return;
            errorLine.Hide();
            if (await editor.WaitForAsync(call) is not { } record)
            {
                errorLine.Show("Global_Error");
                if (Shell.current!.popups.topPopup == editor && !editor.IsKeyboardFocusWithin)
                    editor.TakeFocus(); // the question before a deletion had the keyboard
            }
            else if (editor.isOpen)
            {
                report(record);
                editor.ClosePopup();
            }
        });
}
