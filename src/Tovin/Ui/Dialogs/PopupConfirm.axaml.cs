using Avalonia.Controls;
using Avalonia.Input;

namespace Tovin.Ui;

/// <summary>A question with two answers. Leaving it any other way answers nothing.</summary>
public partial class PopupConfirm : Popup
{
    private bool _destructive;

    public PopupConfirm()
    {
        InitializeComponent();
        _valid.Click += (_, _) => Answer(onValidPopup);
        _cancel.Click += (_, _) => Answer(onCancelPopup);
    }

    public event Action? onValidPopup;

    public event Action? onCancelPopup;

    /// <summary>Shown letter by letter, whoever wrote it.</summary>
    public void SetBody(string? body) => _body.Text = body;

    /// <summary>One of the program's own texts, with its tags. What users typed goes into the values.</summary>
    public void SetRichBody(string text, params (string mark, string? value)[] values) => RichText.Show(_body, text, values);

    /// <summary>An empty label keeps the usual one.</summary>
    public void SetButtonLabels(string? valid, string? cancel)
    {
        SetLabel(_valid, valid);
        SetLabel(_cancel, cancel);
    }

    /// <summary>For what cannot be taken back: the action in the alert colour, the keyboard on the quiet answer.</summary>
    public void SetDestructive()
    {
        _destructive = true;
        _valid.Classes.Set("primary", false);
        _valid.Classes.Set("destructive", true);
        TakeFocus();
    }

    protected override IInputElement FirstFocus() => _destructive ? _cancel : _valid;

    private static void SetLabel(Button button, string? label)
    {
        if (string.IsNullOrEmpty(label))
            return;
        TextLocalisation.SetId(button, null);
        button.Content = label;
    }

    private void Answer(Action? answer)
    {
        if (!isOpen)
            return;
        answer?.Invoke();
        ClosePopup();
    }
}
