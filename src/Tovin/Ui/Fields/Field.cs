using Avalonia;
using Avalonia.Automation;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Controls.Primitives;
using Avalonia.Interactivity;
using FluentIcons.Common;

namespace Tovin.Ui;

/// <summary>A field of a form: its caption, the control that holds the value, and a sentence while the value is wrong.</summary>
public abstract class Field : HeaderedContentControl, ITextLocalizer
{
    public static readonly StyledProperty<string?> ErrorTextProperty = AvaloniaProperty.Register<Field, string?>(nameof(ErrorText));
    public static readonly StyledProperty<Control?> HelpProperty = AvaloniaProperty.Register<Field, Control?>(nameof(Help));

    private Func<string>? _error;

    protected Field() => L.AddTextLocalizerListener(this);

    /// <summary>The sentence under the field.</summary>
    public string? ErrorText => GetValue(ErrorTextProperty);

    /// <summary>A help bubble, which stands after the caption.</summary>
    public Control? Help { get => GetValue(HelpProperty); set => SetValue(HelpProperty, value); }

    /// <summary>A locked field shows its value and takes no other one.</summary>
    public bool Locked { get; set => Target.IsEnabled = !(field = value); }

    /// <summary>The value as the user would write it down; none for what is no text, date or time.</summary>
    public virtual string? words => null;

    /// <summary>The control that takes the keyboard and is read out with the caption.</summary>
    protected abstract Control Target { get; }

    protected override Type StyleKeyOverride => typeof(Field);

    /// <summary>Says what is wrong with the value, none when all is well. The text is asked for again when the language changes.</summary>
    public void SetError(Func<string>? text)
    {
        _error = text;
        SetValue(ErrorTextProperty, text?.Invoke());
    }

    public virtual void ResetField()
    {
    }

    public virtual void OnLanguageChanged() => SetError(_error);

    /// <summary>Who begins to type on the closed field goes on in its picker: the key itself lands there.</summary>
    protected static void OpenOnDigit(Button button) => button.KeyDown += (_, e) =>
    {
        if (e.KeySymbol is [>= '0' and <= '9'])
            button.RaiseEvent(new RoutedEventArgs(Button.ClickEvent));
    };

    /// <summary>Makes the button the field's own, with the list that it opens.</summary>
    protected void OpenFrom(Button button, Action open)
    {
        Content = button;
        Look.SetEndIcon(button, Symbol.ChevronDown);
        AutomationProperties.SetControlTypeOverride(button, AutomationControlType.ComboBox);
        button.Click += (_, _) => open();
        AccessibleElement.Ensure(button).valueGetter = () => button.Content as string;
    }

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == HeaderProperty || change.Property == ContentProperty || change.Property == Look.IconProperty)
        {
            AccessibleElement.Ensure(Target).runtimeLabel = Header as string;
            if (Look.GetIcon(this) is { } icon)
                Look.SetIcon(Target, icon);
        }
        else if (change.Property == ErrorTextProperty || change.Property == AutomationProperties.HelpTextProperty)
        {
            PseudoClasses.Set(":wrong", ErrorText != null);
            AccessibleElement.Ensure(Target).hint = ErrorText ?? AutomationProperties.GetHelpText(this);
        }
    }
}
