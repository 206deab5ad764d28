using Avalonia.Controls;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.App;

/// <summary>A tile of the home screen: opens its tool.</summary>
public partial class MenuHomeView : Button
{
    public MenuHomeView() => InitializeComponent();

    public EViewType viewType
    {
        get;
        init
        {
            field = value;
            Look.SetIcon(_plate, ViewSprites[value]);
            _plate.Classes.Add(CategorySkin[ViewCategories[value]]!);
            TextLocalisation.SetId(_name, NameIdOf(value));
            TextLocalisation.SetNameId(this, NameIdOf(value));
        }
    }

    protected override Type StyleKeyOverride => typeof(Button);

    protected override void OnClick()
    {
        base.OnClick();
        MenuHomeViewAssets.Open(viewType);
    }
}
