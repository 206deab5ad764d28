using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;
using static Tovin.Ui.SpriteLabelAssets;

namespace Tovin.Wellbeing;

/// <summary>The emotions that the user has chosen, in a row that can be pressed.</summary>
public sealed class EmotionListButton : Button, ITextLocalizer
{
    private readonly WrapPanel _elemsRoot = new() { ItemSpacing = 12, LineSpacing = 8 };
    private string[] _emotions = [];

    public EmotionListButton()
    {
        Classes.Add("row");
        (Content, Padding, VerticalContentAlignment) = (_elemsRoot, new Thickness(6), VerticalAlignment.Top);
        AccessibleElement.Ensure(this).labelKey = "MenuHome_Mood";
        L.AddTextLocalizerListener(this);
    }

    protected override Type StyleKeyOverride => typeof(Button);

    /// <summary>Names that this program does not know are left out. Without any, the empty sign shows.</summary>
    public void Init(string[] names)
    {
        _emotions = names;
        var known = names.Select(emotions.GetSpriteLabelFromName).OfType<SpriteLabel>().ToList();
        _elemsRoot.Children.Clear();
        foreach (var emotion in known.DefaultIfEmpty(emotions.GetSpriteLabelFromName(NONE)!))
        {
            var elem = new EmotionElem();
            elem.Init(emotion, emotion.name == NONE ? "" : L.Get(emotion.label));
            _elemsRoot.Children.Add(elem);
        }
        AccessibleElement.Ensure(this).valueGetter = () => string.Join(", ", known.Select(emotion => L.Get(emotion.label)));
    }

    public void OnLanguageChanged() => Init(_emotions);
}
