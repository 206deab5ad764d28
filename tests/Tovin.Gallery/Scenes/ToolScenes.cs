/*
 * Shows home screen tiles and tool top bars outside their usual screens. Tiles loads the tile
 * styles itself and lends the garden a picture while the tiles are made. Top builds one bar with a
 * settings button for the given tool.
 */
using Avalonia.Controls;
using Avalonia.Markup.Xaml.Styling;
using Avalonia.Media;
using FluentIcons.Common;
using Tovin.App;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.Gallery;

/// <summary>How a tool shows itself: its tile on the home screen and its top bar.</summary>
static class ToolScenes
{
    public static readonly Scene[] All =
    [
        Scene.Of("Shell/MenuHomeView", Tiles),
        Scene.Of("Shell/MenuWidget_Top", () => new StackPanel
        {
            Children = { Top(EViewType.TimeTimer), Top(EViewType.CampusInfos), Top(EViewType.PreRecordedMessages), Top(EViewType.MyGarden) },
        }),
    ];

    private static TilePanel Tiles()
    {
        var tiles = new TilePanel();
        tiles.Styles.Add(new StyleInclude((Uri?)null) { Source = new Uri("avares://Tovin/Ui/Theme/Tiles.axaml") });
        // ViewPictures is shared by the whole program, so the former entry is kept, even when it
        // is null, and put back below.
        var former = ViewPictures[EViewType.MyGarden];
        // Fills the entry only if it is null; a picture that is already registered is used as it
        // is.
        ViewPictures[EViewType.MyGarden] ??= () => new SvgPicture { Source = "garden-4-lush", Stretch = Stretch.UniformToFill };
        EViewType[] tools = [EViewType.ToDoLists, EViewType.MyGarden, EViewType.TimeTimer, EViewType.CalmMeDown, EViewType.CampusInfos];
        // AddRange runs the Select to its end, so the tiles are created while the lent picture is
        // still in place.
        tiles.Children.AddRange(tools.Select(tool => new MenuHomeView(tool, ViewTypes[tool])));
        ViewPictures[EViewType.MyGarden] = former;
        return tiles;
    }

    private static MenuWidget_Top Top(EViewType tool)
    {
        var top = new MenuWidget_Top { Actions = new Button { Classes = { "icon" }, [Look.IconProperty] = Symbol.Settings } };
        top.SetTool(tool);
        return top;
    }
}
