using Avalonia.Controls;
using Avalonia.VisualTree;
using FluentIcons.Common;

namespace Tovin.Ui;

/// <summary>The eye at the end of a password field: shows and hides what was typed.</summary>
public class PasswordEye : Button
{
    public PasswordEye()
    {
        Classes.Add("icon");
        Show(false);
    }

    protected override Type StyleKeyOverride => typeof(Button);

    protected override void OnClick()
    {
        base.OnClick();
        if (this.FindAncestorOfType<TextBox>() is not { } field)
            return;
        field.RevealPassword = !field.RevealPassword;
        Show(field.RevealPassword);
    }

    private void Show(bool revealed)
    {
        Look.SetIcon(this, revealed ? Symbol.EyeOff : Symbol.Eye);
        TextLocalisation.SetTipId(this, revealed ? "Global_HidePassword" : "Global_ShowPassword");
    }
}
