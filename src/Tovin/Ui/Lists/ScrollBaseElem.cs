using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>One tab of a strip.</summary>
public class ScrollBaseElem : RadioButton
{
    public ScrollBaseElem(ScrollTabElem elem)
    {
        this.elem = elem;
        Content = elem.label;
        if (L.HasKey(elem.label))
            TextLocalisation.SetId(this, elem.label);
        Look.SetIcon(this, elem.sprite);
        this.OnUserChange(isOn =>
        {
            if (isOn)
                onChosen?.Invoke();
        });
    }

    /// <summary>Pressed, or reached with the arrow keys; also when it was the chosen one already.</summary>
    public event Action? onChosen;

    public ScrollTabElem elem { get; }

    protected override Type StyleKeyOverride => typeof(RadioButton);

    protected override void OnClick()
    {
        var wasChosen = IsChecked == true;
        base.OnClick();
        if (wasChosen)
            onChosen?.Invoke();
    }
}
