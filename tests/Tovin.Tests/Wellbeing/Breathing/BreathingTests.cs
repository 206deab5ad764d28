/*
 * Checks the breathing rhythm as plain arithmetic, then the animated circle in a headless window,
 * where the test moves the clock and forces the frames itself.
 */
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Media;
using Avalonia.VisualTree;
using Tovin.Wellbeing;

namespace Tovin.Tests.Wellbeing;

/// <summary>The rhythm of the breathing guide.</summary>
public sealed class BreathingTests : ProgramTest
{
    /// <summary>
    /// The four phases add up to 18 seconds, so 20.5 is 2.5 seconds into the second breath, half
    /// full again. The fill is eased: a fifth of the way in gives 0.104, not 0.2.
    /// </summary>
    [Theory]
    [InlineData(1, 0.104)]
    [InlineData(8, 1)]
    [InlineData(11.5, 0.5)]
    [InlineData(17, 0)]
    [InlineData(20.5, 0.5)]
    public void A_breath_can_be_held_at_both_ends(double seconds, double fill) => Assert.Equal(fill, new BreathingRhythm(5, 4, 5, 4).GetFill(seconds), 3);

    [AvaloniaFact]
    public async Task The_circle_goes_by_the_clock_however_few_the_frames_and_rests_unseen()
    {
        await OpenAsAsync();
        await app.menuManager.OpenAsync<MenuWidgetCalmMeDown>();
        var circle = window.GetVisualDescendants().OfType<BreathingAnimator>().Single();

        // The seconds add up: the last step reaches 72.5, which shows the same size as 2.5.
        foreach (var (seconds, size) in new[] { (0, 0.7), (2.5, 0.85), (2.5, 1), (5, 0.7), (62.5, 0.85) })
            Assert.Equal(size, await SizeAfterAsync(seconds), 3);
        window.WindowState = WindowState.Minimized;
        Assert.Equal(0.85, await SizeAfterAsync(2), 3);
        window.WindowState = WindowState.Normal;
        Assert.Equal(1, await SizeAfterAsync(5), 3); // it has begun anew

        async Task<double> SizeAfterAsync(double seconds)
        {
            Pass(TimeSpan.FromSeconds(seconds));
            var frames = 0;
            // The callback returns false on its first frame, so it counts one frame and ends.
            FrameClock.Start(_ => ++frames < 1);
            await UntilAsync(() =>
            {
                AvaloniaHeadlessPlatform.ForceRenderTimerTick();
                return frames > 0;
            });
            return ((ScaleTransform)circle.RenderTransform!).ScaleX;
        }
    }
}
