namespace Tovin.Gallery;

/// <summary>Everything that can be looked at. A new screen, popup or control gets its line in the list of its folder.</summary>
public static class Scenes
{
    public static IReadOnlyList<Scene> all { get; } =
    [
        .. FormScenes.All,
        .. SignInScenes.All,
        .. AccountScenes.All,
        .. ShellScenes.All,
        .. ToolScenes.All,
        .. PickerScenes.All,
        .. ListScenes.All,
        .. WellbeingScenes.All,
        .. ChatScenes.All,
        .. CalendarScenes.All,
        .. AgendaScenes.All,
        .. ContactScenes.All,
    ];
}
