/*
 * Checks with real key presses in a headless window how the toggle of a tag that some of the
 * chosen events have changes its state.
 */
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.Calendar;
using Tovin.Gallery;

namespace Tovin.Tests;

public sealed class TagViewsTests : CalendarTest
{
    private readonly Stage _stage = Stage.Open();

    /// <summary>
    /// The window is closed before the base class clears up what lies beneath it.
    /// </summary>
    public override ValueTask DisposeAsync()
    {
        _stage.Close();
        return base.DisposeAsync();
    }

    [AvaloniaFact]
    public void A_tag_that_some_events_have_goes_to_all_with_the_first_press()
    {
        var toggle = new TagViewTogglePartial();
        var told = new List<bool>();
        toggle.onTagSelectionChanged += (_, state) => told.Add(state);
        // Partial is a state of its own: the toggle does not count as selected, so the first press
        // selects the tag for all and the second takes it away.
        toggle.Init(new UserTags.Tag(Parse("""{"id": "1", "label": "Cours"}""")), new UserTags.Category(Parse("""{"id": "2"}""")), selected: false, partial: true);
        Assert.False(toggle.isSelected);

        _stage.ShowAlone(toggle);
        _stage.window.UpdateLayout();
        toggle.Focus();
        PressSpace();
        PressSpace();
        Assert.Equal([true, false], told);
    }

    private void PressSpace()
    {
        // A press needs both halves, key down and key up.
        _stage.window.KeyPressQwerty(PhysicalKey.Space, RawInputModifiers.None);
        _stage.window.KeyReleaseQwerty(PhysicalKey.Space, RawInputModifiers.None);
    }
}
