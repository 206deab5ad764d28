using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.Calendar;
using Tovin.Gallery;

namespace Tovin.Tests.Journeys;

/// <summary>In the smallest window with the largest text, what matters is seen without scrolling.</summary>
public sealed class LargeTextJourneys : AgendaJourney
{
    [AvaloniaFact]
    public async Task A_refused_sign_in_shows_its_reason()
    {
        Start();
        Shrink();
        await SignInAsync("lea", "faux");
        await SeeAsync("MenuLogin_Error_Unknow");
        await AssertInSightAsync(window.FindDescendantOfType<MessageLine>()!);
    }

    [AvaloniaFact]
    public async Task No_button_covers_the_digits_of_the_timer()
    {
        await OpenAsAsync();
        Shrink();
        var screen = await TimerScenes.OpenAsync(stage);
        await AssertInSightAsync(screen._digits);
        await PressAsync("MenuWidgetTimeTimer_Start");
        await AssertInSightAsync(screen._digits);
    }

    [AvaloniaFact]
    public async Task The_agenda_scrolls_to_a_new_event()
    {
        var agenda = await OpenAgendaAsync();
        Shrink();
        agenda.ShowDate(FreeDay, CalendarManager.Period.Day);
        foreach (var hour in new[] { 2, 21 })
        {
            await stage.SettleAsync();
            await CreateAsync($"Chimie {hour}", FreeDay.AddHours(hour));
            await stage.SettleAsync();
            var blocs = agenda._pages.pages[0].GetVisualDescendants().OfType<AgendaBloc>();
            await AssertInSightAsync(blocs.First(bloc => bloc.item?.title == $"Chimie {hour}"));
        }
    }

    private void Shrink() => (window.Width, window.Height, UITextStyleManager.scale) = (360, 640, 2);

    /// <summary>Its foot lies in the window, and nothing that can be pressed lies over it.</summary>
    private async Task AssertInSightAsync(Control control)
    {
        await stage.SettleAsync();
        window.CaptureRenderedFrame()?.Dispose(); // only what is drawn can be hit
        var foot = control.TranslatePoint(new Point(control.Bounds.Width / 2, control.Bounds.Height - 6), window)!.Value;
        var page = control.FindAncestorOfType<ScrollViewer>()!;
        Assert.InRange(control.TranslatePoint(new Point(0, control.Bounds.Height - 6), page)!.Value.Y, 0, page.Bounds.Height);
        Assert.Contains((window.InputHitTest(foot) as Visual)?.FindAncestorOfType<Button>(true), new[] { null, control as Button });
    }
}
