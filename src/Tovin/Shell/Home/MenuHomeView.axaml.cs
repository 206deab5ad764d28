using Avalonia.Controls;
using static Tovin.MenuHomeViewAssets;

namespace Tovin;

/// <summary>A tile of the home screen: opens its tool.</summary>
public partial class MenuHomeView : Button
{
    public MenuHomeView(EViewType viewType)
    {
        InitializeComponent();
        this.viewType = viewType;
        Look.SetIcon(_plate, ViewSprites[viewType]);
        _plate.Classes.Add(CategorySkin[ViewCategories[viewType]]!);
        TextLocalisation.SetId(_name, NameIdOf(viewType));
        TextLocalisation.SetNameId(this, NameIdOf(viewType));
    }

    public EViewType viewType { get; }

    protected override Type StyleKeyOverride => typeof(Button);

    protected override void OnClick()
    {
        base.OnClick();
        MenuHomeViewAssets.Open(viewType);
    }
}
