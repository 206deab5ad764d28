using Avalonia.Automation;

namespace Tovin.Ui;

/// <summary>A text in large letters, to be shown to somebody else.</summary>
public partial class PopupShowMessage : Popup
{
    public PopupShowMessage()
    {
        InitializeComponent();
        _ok.Click += (_, _) => ClosePopup();
    }

    public void Init(string? text)
    {
        _message.Text = text ?? "";
        AutomationProperties.SetName(this, _message.Text);
    }
}
