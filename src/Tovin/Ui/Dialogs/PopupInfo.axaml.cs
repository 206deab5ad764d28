using Avalonia.Animation.Easings;
using Avalonia.Input;
using Avalonia.Media;

namespace Tovin.Ui;

/// <summary>A message with OK, and sometimes a second button.</summary>
public partial class PopupInfo : Popup
{
    private Action? _secondAction;

    public PopupInfo()
    {
        InitializeComponent();
        _ok.Click += (_, _) => ClosePopup();
        _second.Click += (_, _) => _secondAction?.Invoke();
    }

    /// <summary>The end of the session waits until it has been read.</summary>
    public bool mustBeRead { get; set; }

    /// <summary>Shown letter by letter, whoever wrote it.</summary>
    public void SetBody(string? body) => _body.Text = body;

    public void SetBodyAlignment(TextAlignment alignment) => _body.TextAlignment = alignment;

    /// <summary>For a message that OK would not answer.</summary>
    public void SetButtonLabel(string label)
    {
        TextLocalisation.SetId(_ok, null);
        _ok.Content = label;
    }

    /// <summary>A message that must not be passed by hides OK as well.</summary>
    public override void SetClosable(bool closable)
    {
        base.SetClosable(closable);
        _ok.IsVisible = closable;
    }

    /// <summary>Shows the second button; a further call changes nothing.</summary>
    /// <param name="animate">For one that comes while the message is being read: it fades in.</param>
    public void ShowVideoButton(string label, Action action, bool animate = false)
    {
        if (_second.IsVisible)
            return;
        _second.Content = label;
        _secondAction = action;
        _second.IsVisible = true;
        _second.Classes.Set("primary", !_ok.IsVisible);
        TakeFocus();
        if (animate)
            Run(() => Tween.RunAsync(_second, Tween.FadeSeconds, new CubicEaseOut(), t => _second.Opacity = t));
    }

    protected override IInputElement FirstFocus() => _ok.IsVisible ? _ok : _second;
}
