using Avalonia.Controls;
using static Tovin.MenuHomeViewAssets;

namespace Tovin;

/// <summary>A tile of the home screen: opens its tool.</summary>
public partial class MenuHomeView : Button
{
    public MenuHomeView() => InitializeComponent();

    public EViewType viewType { get; private set; }

    protected override Type StyleKeyOverride => typeof(Button);

    public void SetData(EViewType viewType)
    {
        this.viewType = viewType;
        Look.SetIcon(_plate, ViewSprites[viewType]);
        _plate.Classes.Add(CategorySkin[ViewCategories[viewType]]!);
        TextLocalisation.SetId(_name, NameIdOf(viewType));
        TextLocalisation.SetNameId(this, NameIdOf(viewType));
    }

    protected override void OnClick()
    {
        base.OnClick();
        MenuHomeViewAssets.Open(viewType);
    }
}
