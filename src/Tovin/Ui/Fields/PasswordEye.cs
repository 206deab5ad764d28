using Avalonia;
using Avalonia.Controls;
using Avalonia.VisualTree;
using FluentIcons.Common;

namespace Tovin.Ui;

/// <summary>The eye at the end of a password field: shows and hides what was typed. The field hides it again when the keyboard leaves.</summary>
public class PasswordEye : Button
{
    private TextBox? _field;

    public PasswordEye()
    {
        Classes.Add("icon");
        Show(false);
    }

    protected override Type StyleKeyOverride => typeof(Button);

    protected override void OnAttachedToVisualTree(VisualTreeAttachmentEventArgs e)
    {
        base.OnAttachedToVisualTree(e);
        if (_field != null)
            return;
        _field = this.FindAncestorOfType<TextBox>();
        _field?.PropertyChanged += (_, change) =>
        {
            if (change.Property == TextBox.RevealPasswordProperty)
                Show(_field.RevealPassword);
        };
    }

    protected override void OnClick()
    {
        base.OnClick();
        _field?.RevealPassword = !_field.RevealPassword;
    }

    private void Show(bool revealed)
    {
        Look.SetIcon(this, revealed ? Symbol.EyeOff : Symbol.Eye);
        TextLocalisation.SetTipId(this, revealed ? "Global_HidePassword" : "Global_ShowPassword");
    }
}
