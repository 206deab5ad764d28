using System.Diagnostics.CodeAnalysis;
using Avalonia;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Markup.Xaml.MarkupExtensions;
using Avalonia.Media;
using Avalonia.Media.TextFormatting;
using FluentIcons.Common;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>One tab of a strip.</summary>
public class ScrollBaseElem : RadioButton
{
    private (SkinColorDefinitions selected, SkinColorDefinitions notSelected)? _bkgSkin;
    private bool _isOneOfSeveral;
    private bool _showsAddIcon;

    public ScrollBaseElem(ScrollTabElem elem)
    {
        GroupName = Guid.NewGuid().ToString(); // the strip decides which tabs go off, not the toolkit
        InitElem(elem);
        this.OnUserChange(_ => onChosen?.Invoke());
    }

    /// <summary>Pressed, or reached with the arrow keys; also when it was the chosen one already.</summary>
    public event Action? onChosen;

    public ScrollTabElem elem { get; private set; }

    public string id => elem.id;

    public bool isSelected => IsChecked == true;

    /// <summary>A locked tab stays as it is, whatever is pressed.</summary>
    public bool isLocked { get; private set; }

    protected override Type StyleKeyOverride => typeof(RadioButton);

    /// <summary>Shows a state without telling anybody.</summary>
    public void SetSelected(bool selected)
    {
        if (!isLocked)
            this.SetValue(selected);
    }

    public void SetLocked(bool locked) => isLocked = locked;

    public void SetBkgSkin(SkinColorDefinitions selected, SkinColorDefinitions notSelected)
    {
        _bkgSkin = (selected, notSelected);
        ShowState();
    }

    [MemberNotNull(nameof(elem))]
    internal void InitElem(ScrollTabElem shown)
    {
        elem = shown;
        Content = shown.label;
        TextLocalisation.SetId(this, L.HasKey(shown.label) ? shown.label : null);
        Look.SetIcon(this, shown.sprite);
    }

    /// <summary>One of several goes off at a second press, and may show by a plus that it can be added.</summary>
    internal void SetOneOfSeveral(bool isOneOfSeveral, bool showsAddIcon)
    {
        (_isOneOfSeveral, _showsAddIcon) = (isOneOfSeveral, showsAddIcon);
        ShowState();
    }

    protected override void Toggle()
    {
        if (isLocked || isSelected && !_isOneOfSeveral)
            onChosen?.Invoke();
        else
            IsChecked = !isSelected;
    }

    /// <summary>With room for the heavier letters of the chosen tab, so that no other one moves with the choice.</summary>
    protected override Size MeasureOverride(Size available)
    {
        var size = base.MeasureOverride(available);
        return size.WithWidth(size.Width + MeasureText(UITextStyleManager.GetWeight("Weight_Strong")) - MeasureText(FontWeight));
    }

    protected override AutomationPeer OnCreateAutomationPeer() =>
        _isOneOfSeveral ? new ToggleButtonAutomationPeer(this) : base.OnCreateAutomationPeer();

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == IsCheckedProperty)
            ShowState();
    }

    private double MeasureText(FontWeight weight)
    {
        using var text = new TextLayout($"{Content}", new Typeface(FontFamily, weight: weight), FontSize, null);
        return Math.Ceiling(text.Width);
    }

    private void ShowState()
    {
        Look.SetEndIcon(this, _showsAddIcon && !isSelected ? Symbol.Add : null);
        if (_bkgSkin is var (selected, notSelected))
            this[!BackgroundProperty] = new DynamicResourceExtension($"{(isSelected ? selected : notSelected)}");
    }
}
