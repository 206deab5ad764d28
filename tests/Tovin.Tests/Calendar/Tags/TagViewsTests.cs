/*
 * Checks with real key presses in a headless window how the toggle of a partly set tag answers
 * them.
 */
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.Calendar;

namespace Tovin.Tests;

public sealed class TagViewsTests : CalendarTest
{
    /// <summary>
    /// The stage and window used below need the opened app, so this runs ahead of each test.
    /// </summary>
    public TagViewsTests() => Open();

    [AvaloniaFact]
    public void A_tag_that_some_events_have_goes_to_all_with_the_first_press()
    {
        var toggle = new TagViewTogglePartial();
        var told = new List<bool>();
        toggle.onTagSelectionChanged += (_, state) => told.Add(state);
        // Selected is false and partial true, so the first press reports true for all events and
        // the second false.
        toggle.Init(new UserTags.Tag(Parse("""{"id": "1", "label": "Cours"}""")), new UserTags.Category(Parse("""{"id": "2"}""")), selected: false, partial: true);
        Assert.False(toggle.isSelected);

        stage.ShowAlone(toggle);
        window.UpdateLayout();
        toggle.Focus();
        PressSpace();
        PressSpace();
        Assert.Equal([true, false], told);
    }

    private void PressSpace()
    {
        // Down and up together make one press of the focused toggle.
        window.KeyPressQwerty(PhysicalKey.Space, RawInputModifiers.None);
        window.KeyReleaseQwerty(PhysicalKey.Space, RawInputModifiers.None);
    }
}
