/*
 * Makes one home tile from a tool's type and size, and opens that tool on a click. The type is
 * fixed at construction, and the home screen uses it to recognise tiles it can keep and to save
 * their order.
 */
using Avalonia.Controls;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.App;

/// <summary>A tile of the home screen: opens its tool.</summary>
public partial class MenuHomeView : Button
{
    public MenuHomeView() => InitializeComponent();

    /// <param name="size">A tool without a picture stays small.</param>
    public MenuHomeView(EViewType viewType, EViewSize size)
        : this()
    {
        this.viewType = viewType;
        ShowIcon(_plate, viewType);
        TextLocalisation.SetId(_name, NameIdOf(viewType));
        TextLocalisation.SetNameId(this, NameIdOf(viewType));
        // Both are needed: a wide tool without a picture stays small. The entry is a factory,
        // called once per tile, since a control cannot sit in two places.
        if (size == EViewSize.Wide && ViewPictures[viewType] is { } makePicture)
            Widen(makePicture());
    }

    public EViewType viewType { get; }

    /// <summary>
    /// Gives the tile the theme of a plain button; by default the style would be looked up under
    /// its own type.
    /// </summary>
    protected override Type StyleKeyOverride => typeof(Button);

    protected override void OnClick()
    {
        base.OnClick();
        MenuHomeViewAssets.Open(viewType);
    }

    private void Widen(Control picture)
    {
        Classes.Add("wide");
        TilePanel.SetIsWide(this, true);
        _picture.Child = picture;
        _picture.IsVisible = _veil.IsVisible = true;
        _plate.IsVisible = false;
    }
}
