using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Layout;

namespace Tovin.Ui;

/// <summary>Where a message is written. Enter alone makes a new line, so that nothing leaves by accident.</summary>
public class MessageInput : TextBox
{
    public MessageInput()
    {
        Classes.Add("round");
        (AcceptsReturn, NewLine, MaxLines, VerticalContentAlignment) = (true, "\n", 5, VerticalAlignment.Center);
    }

    /// <summary>Ctrl+Enter was pressed.</summary>
    public event Action? onSend;

    protected override Type StyleKeyOverride => typeof(TextBox);

    protected override void OnKeyDown(KeyEventArgs e)
    {
        if (e is not { Key: Key.Enter, KeyModifiers: KeyModifiers.Control or KeyModifiers.Meta })
        {
            base.OnKeyDown(e);
            return;
        }
        e.Handled = true;
        onSend?.Invoke();
    }
}
