/*
 * Shows a localized word in green or neutral colours; each call of Show sets text and colours
 * together.
 */
using Avalonia.Controls;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Reflective;

/// <summary>The state of a talk or of a proposal, in a word.</summary>
public class ReflectiveBadge : ContentControl
{
    public ReflectiveBadge() => Classes.Add("badge");

    /// <summary>
    /// Avalonia looks up themes by this key; with the subclass's own type it would not find
    /// ContentControl's.
    /// </summary>
    protected override Type StyleKeyOverride => typeof(ContentControl);

    public void Show(string textId, bool isGreen)
    {
        TextLocalisation.SetId(this, textId);
        Background = UISkinManager.GetBrush(isGreen ? SkinColorDefinitions.Palette4_050 : SkinColorDefinitions.Neutral_100);
        Foreground = UISkinManager.GetBrush(isGreen ? SkinColorDefinitions.Success : SkinColorDefinitions.Neutral_700);
    }
}
