using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.App;

/// <summary>All tools by category. The pin turns the tiles into switches for their place on the home screen.</summary>
public partial class MenuWidgets : Menu
{
    private bool _isChoosing;

    public MenuWidgets()
    {
        InitializeComponent();
        _choose.Click += (_, _) => SetChoosing(!_isChoosing);
        _done.Click += (_, _) => SetChoosing(false);
        Build();
    }

    public override bool isRoot => true;

    public override bool showsNavBar => true;

    /// <summary>Opens or leaves the choice of what stands on the home screen.</summary>
    public void SetChoosing(bool isChoosing)
    {
        _isChoosing = isChoosing;
        _hint.IsVisible = _done.IsVisible = isChoosing;
        _choose.Classes.Set("tinted", isChoosing);
        Look.SetIconVariant(_choose, isChoosing ? FluentIcons.Common.IconVariant.Filled : FluentIcons.Common.IconVariant.Regular);
        Build();
    }

    private void Build()
    {
        var categories = MenuHomeViewAssets.tools.GroupBy(tool => ViewCategories[tool]).Select(MakeCategory).ToList();
        _categories.Children.Clear();
        _categories.Children.AddRange(categories);
        GuideAnchors.Register(this, "FirstWidget", categories[0].firstTile);
    }

    private MenuHomeCategories MakeCategory(IGrouping<EViewCategory, EViewType> tools)
    {
        var category = new MenuHomeCategories();
        category.SetData(tools.Key, tools, _isChoosing);
        return category;
    }
}
