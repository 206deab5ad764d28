/*
 * Holds one colour behind a button that shows its HTML code on a background of that colour. A
 * click opens the picker with the current colour, and each colour it reports passes through
 * SetColor before onColorChanged is raised. Calls to SetColor or SetEmpty from outside change the
 * display without raising the event.
 */
using Avalonia.Controls;
using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>A colour, shown as it is with its code.</summary>
public class FieldLabeledColor : Field
{
    private readonly Button _button = new() { Classes = { "field", "color" } };
    /// <summary>
    /// Tells an unset field from a chosen colour, which the color property can't, since it holds
    /// the popup background while empty.
    /// </summary>
    private bool _isEmpty;

    public FieldLabeledColor()
    {
        Content = _button;
        _button.Click += (_, _) => OpenPicker();
        AccessibleElement.Ensure(_button).valueGetter = () => _isEmpty ? _button.Content as string : SpokenColor.NameOf(color);
        SetEmpty();
    }

    /// <summary>The user chose another colour.</summary>
    public event Action<FieldLabeledColor, Color>? onColorChanged;

    public Color color { get; private set; }

    protected override Control Target => _button;

    /// <summary>Shows a colour without telling the owner.</summary>
    public void SetColor(Color value)
    {
        _isEmpty = false;
        color = value;
        // Drops the text id that SetEmpty gave the button, as the content is now the colour's
        // code.
        TextLocalisation.SetId(_button, null);
        _button.Content = UtilsColor.ToHTML(value);
        _button.Background = new SolidColorBrush(value);
        _button.Foreground = value.FullInk();
        _button.Classes.Remove("empty");
        AccessibleElement.Ensure(_button).SetNodeProperties();
    }

    /// <summary>Shows that no colour has been chosen yet.</summary>
    public void SetEmpty()
    {
        _isEmpty = true;
        color = UISkinManager.currentModel.GetColor(SkinColorDefinitions.PopupBkg);
        // Clearing the local values lets the button's style decide its colours again.
        _button.ClearValue(BackgroundProperty);
        _button.ClearValue(ForegroundProperty);
        _button.Classes.Add("empty");
        TextLocalisation.SetId(_button, "FieldLabeledColor_Empty");
    }

    public void SetInteractable(bool interactable) => Locked = !interactable;

    private void OpenPicker()
    {
        var picker = Shell.current!.popups.OpenPopup<PopupColorPicker>();
        picker.InitColor(_isEmpty ? Colors.White : color);
        picker.onColorChanged += OnColorChanged;
    }

    private void OnColorChanged(Color chosen)
    {
        // Comes first, so that handlers reading color already find the new one.
        SetColor(chosen);
        onColorChanged?.Invoke(this, chosen);
    }
}
