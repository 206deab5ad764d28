using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Input.Platform;
using Avalonia.Interactivity;
using Avalonia.Threading;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>What all forms do alike.</summary>
public static class Form
{
    /// <summary>So long the program works without showing that it is busy.</summary>
    public const double QuietSeconds = 1.5;

    private static readonly HashSet<Control> Waiting = [];

    /// <summary>Whether a view, or a form in it, is on its way to the server.</summary>
    public static bool IsWaiting(Control view) => Waiting.Any(form => form == view || view.IsVisualAncestorOf(form));

    /// <summary>Enter in a field presses the button that sends the form.</summary>
    public static void PressOnEnter(this Button button, params SkinnedInputFieldLabel[] fields)
    {
        foreach (var field in fields)
            field.inputField.KeyDown += OnKeyDown;

        void OnKeyDown(object? sender, KeyEventArgs e)
        {
            if (e.Key != Key.Enter)
                return;
            e.Handled = true;
            if (button.IsEffectivelyEnabled)
                button.RaiseEvent(new RoutedEventArgs(Button.ClickEvent));
        }
    }

    /// <summary>Says under a field what is wrong with it, and goes there. What was typed stays.</summary>
    public static void Refuse(this SkinnedInputFieldLabel field, string textId)
    {
        field.SetError(() => L.Get(textId));
        field.TakeFocus();
    }

    /// <summary>Goes to a field, also to one that has just come, and shows it with its caption and its error.</summary>
    public static void TakeFocus(this SkinnedInputFieldLabel field)
    {
        field.UpdateLayout();
        Shell.current!.popups.Focus(field.inputField);
        field.BringIntoView();
    }

    /// <summary>What stands in the fields of a form, each in a line with its caption. Passwords are left out.</summary>
    public static string ReadFields(this Control form) => string.Join('\n', form.GetVisualDescendants().Select(part => part switch
    {
        Field { words: { Length: > 0 } words } field => $"{field.Header} – {words}",
        TextBox { PasswordChar: default(char), IsReadOnly: false } box when box.FindAncestorOfType<Field>() == null => box.Text,
        _ => null,
    }).Where(line => !string.IsNullOrWhiteSpace(line)));

    /// <summary>Puts a text on the clipboard, and says so on the button. False without a clipboard.</summary>
    public static async Task<bool> CopyAsync(this Button button, string? text)
    {
        if (TopLevel.GetTopLevel(button)?.Clipboard is not { } clipboard)
            return false;
        await clipboard.SetTextAsync(text);
        TextLocalisation.SetId(button, "Global_Copied");
        AccessibilityManager.Announce(L.Get("Global_Copied"));
        return true;
    }

    /// <summary>
    /// Runs what the user waits for. The form is off until then, and what takes long shows that the program is busy.
    /// What an earlier try found wrong with the fields is no longer said.
    /// </summary>
    public static async Task WaitForAsync(this Control form, Func<Task> work)
    {
        foreach (var field in form.GetVisualDescendants().OfType<SkinnedInputFieldLabel>())
            field.SetError(null);
        var focused = TopLevel.GetTopLevel(form)?.FocusManager?.GetFocusedElement() as Control;
        form.IsEnabled = false;
        Waiting.Add(form);
        try
        {
            await Shell.current!.busyLock.RunAsync(work, QuietSeconds, BusyLock.Work.Saves);
        }
        finally
        {
            Waiting.Remove(form);
            form.IsEnabled = true;
            if (form is Popup popup)
                Dispatcher.UIThread.Post(() => Shell.current?.popups.BringBack(popup)); // whoever waited for the answer closes it first, if it is done
            if (focused != null && form.IsVisualAncestorOf(focused))
                Shell.current?.popups.Focus(focused);
        }
    }

    /// <inheritdoc cref="WaitForAsync(Control, Func{Task})"/>
    public static async Task<T> WaitForAsync<T>(this Control form, Func<Task<T>> work)
    {
        T result = default!;
        await form.WaitForAsync(async () => { result = await work(); });
        return result;
    }

    /// <summary>
    /// Sends an editor's form, one request at a time. The request answers with what is to be done once the form is usable again.
    /// None is a failure: the editor stays open, and says so unless the request has named a reason.
    /// </summary>
    /// <param name="pressed">Gets the keyboard back when a question before the request had taken it.</param>
    public static void Submit(this Popup editor, MessageLine errorLine, string failureId, Func<Task<Action?>> request, Button? pressed = null) =>
        editor.lifetime.Run(async () =>
        {
            if (!editor.IsEnabled || !editor.isOpen)
                return;
            errorLine.Hide();
            var visit = Shell.current!.visit;
            var next = await editor.WaitForAsync(request);
            if (visit.hasEnded)
                return;
            if (!editor.isOpen)
            {
                if (next == null)
                    Shell.current!.popups.TellUnasked(AutomationProperties.GetName(editor), L.Get(failureId));
                return;
            }
            if (next == null && !errorLine.IsVisible)
                errorLine.Show(failureId);
            if (Shell.current!.popups.topPopup == editor && !editor.IsKeyboardFocusWithin && pressed?.Focus() != true)
                editor.TakeFocus();
            next?.Invoke();
        });

    /// <summary>Sends an editor's form. With the record that the server answers, the editor reports it and closes.</summary>
    public static void Submit<T>(this Popup editor, MessageLine errorLine, Func<Task<T?>> call, Action<T> report, bool deletes) where T : class =>
        editor.Submit(errorLine, "Global_Error", async () => await call() is { } record ? editor.Finish(() => report(record), deletes) : null);

    /// <summary>The end of an editor whose change is saved. Who cannot see the change is told of it, under this class's name as topic.</summary>
    public static Action Finish(this Popup editor, Action? report = null, bool isDeleted = false) => () =>
    {
        TellDone(isDeleted);
        report?.Invoke();
        editor.ClosePopup();
    };

    /// <summary>The same words for a change that was made without an editor.</summary>
    public static void TellDone(bool isDeleted) =>
        AccessibilityManager.Announce(L.Get(isDeleted ? "Accessibility_Deleted" : "Accessibility_Saved"), nameof(Form));
}
