using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.Ui;

/// <summary>The base of the tools' screens: names the tool in the top bar and reports when it was in use.</summary>
public class MenuWidgetBase : Menu
{
    private EViewType? _viewType;

    /// <summary>A tool was opened or closed.</summary>
    public static Signal<(EViewType tool, bool isOpen)> onUsed { get; } = new();

    public override bool showsNavBar => true;

    /// <summary>The tool that the screen stands for; called before the screen opens.</summary>
    public void SetViewType(EViewType viewType)
    {
        if (_viewType != null)
            return;
        _viewType = viewType;
        onUsed.Raise((viewType, true));
        lifetime.OnEnd(() => onUsed.Raise((viewType, false)));
    }

    /// <summary>The top bar comes with the first layout. Nothing waits for that, so that the tool can ask the server before it.</summary>
    internal void Adopt(MenuWidget_Top topBar)
    {
        if (_viewType is { } viewType)
            topBar.SetTool(viewType);
    }
}
