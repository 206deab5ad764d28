using Avalonia;
using Avalonia.Controls;
using Avalonia.Markup.Xaml.MarkupExtensions;
using Avalonia.Media;

namespace Tovin.Calendar;

/// <summary>Floats beside a carried event and shows the start that it would get.</summary>
public class AgendaBlocDragLabel : Border
{
    private readonly TextBlock _text = new() { Classes = { "Text", "strong" }, TextWrapping = TextWrapping.Wrap };
    private readonly TextBlock _keys = new() { Classes = { "Caption", "soft" }, TextWrapping = TextWrapping.Wrap };

    public AgendaBlocDragLabel()
    {
        (CornerRadius, Padding) = (new CornerRadius(10), new Thickness(10, 4));
        this[!BackgroundProperty] = new DynamicResourceExtension("PopupBkg");
        this[!BoxShadowProperty] = new DynamicResourceExtension("Depth1");
        TextLocalisation.SetId(_keys, "AgendaBloc_MoveKeys");
        Child = new StackPanel { Children = { _text, _keys } };
    }

    /// <param name="showsKeys">Also tells how the keyboard ends the move.</param>
    public void SetText(string text, bool showsKeys) => (_text.Text, _keys.IsVisible) = (text, showsKeys);
}
