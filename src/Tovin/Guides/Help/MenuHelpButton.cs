using Avalonia.Controls;
using Avalonia.VisualTree;
using FluentIcons.Common;

namespace Tovin.Guides;

/// <summary>The question mark in the head of a screen. It shows once the server has an article about that screen.</summary>
public class MenuHelpButton : Button
{
    /// <summary>A little longer than a failure is remembered, so that each try reaches the server.</summary>
    private static readonly TimeSpan RetryDelay = TimeSpan.FromSeconds(HelpTopicService.ERROR_RETRY_SECONDS + 5);

    public MenuHelpButton()
    {
        Classes.Add("icon");
        IsVisible = false;
        Look.SetIcon(this, Symbol.QuestionCircle);
        TextLocalisation.SetTipId(this, "MenuHelpButton_Name");
        this.WhileAttached(lifetime => lifetime.Run(() => RefreshAsync(lifetime.closing)));
        Click += (_, _) => Shell.current?.popups.OpenPopup<PopupHelpTopics>().Init(topic);
    }

    /// <summary>The class name of its screen.</summary>
    public string topic => this.FindAncestorOfType<Menu>()?.GetType().Name ?? "";

    protected override Type StyleKeyOverride => typeof(Button);

    private async Task RefreshAsync(CancellationToken cancellation)
    {
        var help = AppManager.instance!.helpTopics;
        if (!help.TryGetCachedList(topic, out _) && this.FindAncestorOfType<Menu>() != Shell.current?.menus.currentMenu)
            await Task.Yield(); // a screen that was only made to warm up has gone by then, and asks nothing
        cancellation.ThrowIfCancellationRequested();
        while (true)
        {
            IsVisible = (await help.FetchListAsync(topic, cancellation)).Count > 0;
            if (!help.ListFailed(topic))
                return;
            await Task.Delay(RetryDelay, Clock.provider, cancellation);
        }
    }
}
