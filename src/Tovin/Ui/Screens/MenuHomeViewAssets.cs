using Avalonia.Controls;
using FluentIcons.Common;

namespace Tovin.Ui;

/// <summary>The tools that the home screen can show as tiles: their kinds, pictures and colours.</summary>
public static class MenuHomeViewAssets
{
    private static readonly List<EViewType> _inOrder = [];

    static MenuHomeViewAssets()
    {
        Add(EViewType.MyInfos, EViewCategory.Infos, Symbol.PersonNote);
        Add(EViewType.CampusInfos, EViewCategory.Infos, Symbol.Building);
        Add(EViewType.UsefullAppsInfos, EViewCategory.Infos, Symbol.AppsAddIn);
        Add(EViewType.ToDoLists, EViewCategory.Orga, Symbol.TaskList);
        Add(EViewType.TimeTimer, EViewCategory.Orga, Symbol.Timer);
        Add(EViewType.ActivityReport, EViewCategory.Orga, Symbol.DataBarVertical);
        Add(EViewType.UsefullAppsOrga, EViewCategory.Orga, Symbol.AppsAddIn);
        Add(EViewType.PreRecordedMessages, EViewCategory.Understand, Symbol.ChatBubblesQuestion);
        Add(EViewType.UsefullAppsUnderstand, EViewCategory.Understand, Symbol.AppsAddIn);
        Add(EViewType.CalmMeDown, EViewCategory.Care, Symbol.WeatherSqualls);
        Add(EViewType.MyGarden, EViewCategory.Care, Symbol.LeafThree, EViewSize.Wide);
        Add(EViewType.MyEnergy, EViewCategory.Care, Symbol.Flash);
        Add(EViewType.MyAmbiances, EViewCategory.Care, Symbol.Headphones);
        Add(EViewType.MySounds, EViewCategory.Care, Symbol.MusicNote2);
        Add(EViewType.ReflexiveTime, EViewCategory.Care, Symbol.Thinking);
        Add(EViewType.NoiseLevel, EViewCategory.Care, Symbol.Speaker2);
        Add(EViewType.LightLevel, EViewCategory.Care, Symbol.BrightnessHigh);
        Add(EViewType.UsefullAppsCare, EViewCategory.Care, Symbol.AppsAddIn);
    }

    /// <summary>Names and numbers are known to the server and to the guides: append only.</summary>
    public enum EViewType
    {
        MyInfos = 0,
        CampusInfos = 1,
        ToDoLists = 2,
        TimeTimer = 3,
        ActivityReport = 4,
        UsefullAppsOrga = 5,
        PreRecordedMessages = 6,
        UsefullAppsUnderstand = 7,
        CalmMeDown = 8,
        NoiseLevel = 9,
        LightLevel = 10,
        MyEnergy = 11,
        MySounds = 12,
        ReflexiveTime = 13,
        MyGarden = 14,
        UsefullAppsCare = 15,
        MyAmbiances = 16,
        UsefullAppsInfos = 17,
    }

    public enum EViewCategory
    {
        Infos,
        Orga,
        Understand,
        Care,
        None,
    }

    public enum EViewSize
    {
        /// <summary>Half the width, with an icon.</summary>
        Small,

        /// <summary>The whole width, with a picture.</summary>
        Wide,
    }

    /// <summary>The size that a tool's tile has at first.</summary>
    public static EnumArray<EViewType, EViewSize> ViewTypes { get; } = new();

    public static EnumArray<EViewType, EViewCategory> ViewCategories { get; } = new();

    public static EnumArray<EViewType, Symbol> ViewSprites { get; } = new();

    /// <summary>How a feature makes the picture that fills the wide tile of its tool. Each tile gets a new one.</summary>
    public static EnumArray<EViewType, Func<Control>?> ViewPictures { get; } = new();

    /// <summary>The style class of the plate that a category's icons stand on.</summary>
    public static EnumArray<EViewCategory, string> CategorySkin { get; } = new()
    {
        [EViewCategory.Infos] = "palette2",
        [EViewCategory.Orga] = "palette1",
        [EViewCategory.Understand] = "palette3",
        [EViewCategory.Care] = "palette4",
        [EViewCategory.None] = "neutral",
    };

    /// <summary>All tools, in the order of the tools screen.</summary>
    public static IReadOnlyList<EViewType> tools => _inOrder;

    public static string NameIdOf(EViewType type) => "Widget_" + type;

    /// <summary>Puts a tool's icon on a plate, in the colours of its category.</summary>
    public static void ShowIcon(Control plate, EViewType type)
    {
        Look.SetIcon(plate, ViewSprites[type]);
        plate.Classes.Add(CategorySkin[ViewCategories[type]]!);
    }

    /// <summary>Opens the screen of a tool.</summary>
    public static void Open(EViewType type) => Shell.current!.menus.Open(ScreenOf(type), menu => ((MenuWidgetBase)menu).SetViewType(type));

    private static MenuId ScreenOf(EViewType type) => Enum.Parse<MenuId>("MenuWidget" + type);

    private static void Add(EViewType type, EViewCategory category, Symbol sprite, EViewSize size = EViewSize.Small)
    {
        _inOrder.Add(type);
        ViewCategories[type] = category;
        ViewSprites[type] = sprite;
        ViewTypes[type] = size;
    }
}
