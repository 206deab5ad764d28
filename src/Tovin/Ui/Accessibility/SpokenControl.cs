using Avalonia.Automation;
using Avalonia.Automation.Peers;
using Avalonia.Automation.Provider;
using Avalonia.Controls;
using Avalonia.Threading;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>A control as one thing, without the parts that it is made of.</summary>
internal sealed class SpokenControl : ControlAutomationPeer
{
    private readonly ControlAutomationPeer _usual;
    private readonly bool _wasEnabled;
    private IReadOnlyList<Control> _entered = [];

    public SpokenControl(ControlAutomationPeer usual)
        : base(usual.Owner)
    {
        (_usual, _wasEnabled) = (usual, usual.IsEnabled());
        // Readers on Linux are told of the values of fields, and those of sliders under the same name.
        usual.PropertyChanged += (_, e) => RaisePropertyChangedEvent(
            e.Property == RangeValuePatternIdentifiers.ValueProperty ? ValuePatternIdentifiers.ValueProperty : e.Property, e.OldValue, e.NewValue);
        usual.Owner.PropertyChanged += (_, e) =>
        {
            if (e.Property == AutomationProperties.NameProperty)
                TellName();
            else if (e.Property == ContentControl.ContentProperty)
                Dispatcher.UIThread.Post(TellName, DispatcherPriority.Background); // the name is the text that is shown, and that is still the old one
        };
    }

    /// <summary>Readers remember whether a control is greyed, and the toolkit tells of no change. A form that is off for a moment is none.</summary>
    public bool isOutdated => _wasEnabled ? !Owner.IsEnabled : _usual.IsEnabled();

    /// <summary>
    /// What is said before the name: the texts of the groups that the focus has just come into, without what the name itself
    /// begins with.
    /// </summary>
    public IEnumerable<string> surroundings =>
        _entered.SelectMany(TextsOf).Distinct().Where(text => !_usual.GetName().StartsWith(text, StringComparison.Ordinal));

    /// <summary>All that a reader says when the focus comes, but for the name of a plain control.</summary>
    public IEnumerable<string> introduction => [.. surroundings, .. Owner is Popup ? TextsOf(Owner) : [], GetHelpText()];

    /// <summary>
    /// Whether only what it holds is worth saying. A panel that has a name and nothing to use in it is one thing, such as a gauge.
    /// </summary>
    public bool IsGroup(bool holdsControls)
    {
        if (Owner is Menu or Popup || AutomationProperties.GetAccessibilityView(Owner) == AccessibilityView.Raw)
            return true;
        var isPanel = GetAutomationControlType() is AutomationControlType.None or AutomationControlType.Custom or AutomationControlType.Pane
            or AutomationControlType.Group or AutomationControlType.List or AutomationControlType.ScrollViewer;
        if (isPanel && holdsControls)
            return true;
        var name = isPanel ? AutomationProperties.GetName(Owner) : _usual.GetName();
        return !IsKeyboardFocusable() && string.IsNullOrWhiteSpace(name);
    }

    /// <summary>Readers say a new description of the control that has the focus, and of no other.</summary>
    public void Say(string text) => RaisePropertyChangedEvent(AutomationElementIdentifiers.HelpTextProperty, null, text);

    /// <summary>The focus has come from another control: the groups that this one stands in and the other does not are said first.</summary>
    public void Enter(IEnumerable<Control> formerGroups, bool isKnown)
    {
        _entered = [.. Owner.GetVisualAncestors().OfType<Control>().Except(formerGroups).Reverse()];
        if (isKnown && surroundings.Any())
            TellName();
    }

    /// <summary>The user acts here, and knows by now where it stands: a new name is said alone.</summary>
    public void GrowFamiliar() => _entered = [];

    public void Leave()
    {
        _entered = [];
        TellName();
        Say(GetHelpText());
    }

    // The toolkit looks for the control that has the focus under its usual peer.
    public override bool Equals(object? other) => other == this || other == _usual;

    public override int GetHashCode() => _usual.GetHashCode();

    protected override IReadOnlyList<AutomationPeer>? GetChildrenCore() => null;

    protected override string GetNameCore() =>
        string.Join(", ", surroundings.Concat(Owner is Popup ? TextsOf(Owner) : [_usual.GetName()]).Where(text => !string.IsNullOrWhiteSpace(text)));

    protected override string GetHelpTextCore()
    {
        var help = _usual.GetHelpText();
        if (string.IsNullOrEmpty(help) && Owner is TextBox { PasswordChar: not '\0', RevealPassword: false })
            return L.Get("Accessibility_Hidden"); // the toolkit has no role for password fields
        return help != _usual.GetName() && help != _usual.GetPlaceholderText() ? help : "";
    }

    protected override string GetPlaceholderTextCore() => _usual.GetPlaceholderText() is var text && text != _usual.GetName() ? text : "";

    protected override string GetClassNameCore() => " "; // else said where there is no name

    protected override AutomationControlType GetAutomationControlTypeCore() => _usual.GetAutomationControlType();

    /// <summary>Where words stand for a number, the number is not said.</summary>
    protected override object? GetProviderCore(Type providerType) =>
        providerType.IsInstanceOfType(_usual) && !(providerType == typeof(IRangeValueProvider) && AccessibleElement.SaysValue(Owner)) ? _usual : null;

    private void TellName() => RaisePropertyChangedEvent(AutomationElementIdentifiers.NameProperty, null, null);

    /// <summary>The name of a group; of a popup also what it has to say.</summary>
    private static IEnumerable<string> TextsOf(Control group)
    {
        if (AutomationProperties.GetName(group) is { Length: > 0 } name)
            yield return name;
        if (group is not Popup)
            yield break;
        foreach (var text in group.GetVisualDescendants().OfType<TextBlock>())
        {
            if (text.IsEffectivelyVisible && AutomationProperties.GetLiveSetting(text) != AutomationLiveSetting.Off)
                yield return AccessibilityLabels.TextOf(text);
        }
    }
}
