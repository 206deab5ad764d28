using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.Presenters;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Input.Platform;
using Avalonia.Interactivity;
using Avalonia.Threading;
using Avalonia.VisualTree;

namespace Tovin.Tests.Ui;

/// <summary>The fields of a form, used the way a person uses them.</summary>
public sealed class FieldTests : ProgramTest
{
    private readonly StackPanel _form = new() { Spacing = 16 };
    private readonly ScrollViewer _scroll;

    public FieldTests() : base(new DateTime(2026, 3, 5, 13, 0, 0))
    {
        Open();
        _scroll = new ScrollViewer { Content = _form };
        window.root.menus.Children.Add(_scroll);
    }

    private PopupManager Popups => app.popupManager;

    public override ValueTask DisposeAsync()
    {
        MobileKeyboardWatcher.Publish(0);
        return base.DisposeAsync();
    }

    [AvaloniaTheory]
    [InlineData(false, "")]
    [InlineData(true, "14/3/2026")]
    public void An_empty_date_field_tells_its_first_date_once_it_is_confirmed(bool confirmed, string told)
    {
        var field = Show(new FieldLabeledDate());
        var dates = Listen(field);

        Press(field);
        field.OnDateSelect(12, 3, 2026);
        field.OnDateSelect(14, 3, 2026);
        if (!confirmed)
            Popups.topPopup!.OnNativeBack();
        else
            Popups.topPopup!.ClosePopup();

        Assert.Equal(told, string.Join(" ", dates));
        Assert.Equal(confirmed, field.isValid);
    }

    [AvaloniaTheory]
    [InlineData("abcd\n", 5, false, "xabcd", null)]
    [InlineData("abcde", 5, false, "xabcd", "LostPaste_Cut")]
    [InlineData("ab\ncd", 0, false, "xab", "LostPaste_Cut")]
    [InlineData("ab\ncd", 0, true, "xab\ncd", null)]
    [InlineData("", 0, true, "xy", "LostPaste_Nothing")]
    public async Task A_paste_that_does_not_arrive_whole_is_told(string copied, int room, bool hasLines, string arrived, string? sentence)
    {
        var box = new TextBox { MaxLength = room, AcceptsReturn = hasLines, Text = "xy", SelectionStart = 1, SelectionEnd = 2 };
        _form.Children.Add(box);
        stage.window.UpdateLayout();
        await window.Clipboard!.SetTextAsync(copied);
        box.Paste();
        await stage.SettleAsync();
        Assert.Equal(sentence == null ? null : L.Get(sentence), (Popups.topPopup as PopupInfo)?._body.Text);
        Assert.Equal(arrived, box.Text);
    }

    [AvaloniaTheory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_long_hint_is_read_whole_and_the_field_keeps_its_height_for_a_text(bool hasLines)
    {
        var box = new TextBox { Width = 200, PlaceholderText = "8 caractères ou plus, sans espace", AcceptsReturn = hasLines };
        _form.Children.Add(box);
        window.UpdateLayout();
        var (hint, text) = (box.FindDescendantOfType<TextBlock>()!, box.FindDescendantOfType<TextPresenter>()!);
        var height = box.Bounds.Height;
        Assert.Equal((1, true), (hint.Opacity, hint.TextLayout.TextLines.Count > 1));
        Assert.InRange(hint.TextLayout.Height, 1, hint.Bounds.Height);
        Assert.InRange(hint.TranslatePoint(new Point(0, hint.Bounds.Height), box)!.Value.Y, 0, height);
        Assert.Equal(hint.TranslatePoint(default, window), text.TranslatePoint(default, window));
        box.Text = "a";
        window.UpdateLayout();
        Assert.Equal((0, hasLines), (hint.Opacity, box.Bounds.Height < height)); // a text of several lines needs no room but its own
    }

    [AvaloniaFact]
    public void A_date_that_is_over_is_refused_with_a_sentence_until_a_later_one_comes()
    {
        var field = Show(new FieldLabeledDate { DisablePastDates = true });
        field.SetValue(10, 3, 2026);
        var dates = Listen(field);

        field.OnDateSelect(4, 3, 2026);
        Assert.False(field.isValid);
        Assert.Equal(new DateTime(2026, 3, 5), field.DateTime);
        Assert.Equal(L.Get("Global_Date_ErrorDateTooOld"), field.ErrorText);

        field.OnDateSelect(5, 3, 2026);
        Assert.True(field.isValid);
        Assert.Null(field.ErrorText);
        Assert.Equal(["4/3/2026", "5/3/2026"], dates);
    }

    [AvaloniaFact]
    public void A_locked_date_field_opens_no_calendar()
    {
        var field = Show(new FieldLabeledDate { Locked = true });
        Press(field);
        field.OnDateButtonClicked(field.input);
        Assert.Null(Popups.topPopup);
    }

    [AvaloniaFact]
    public void A_time_follows_its_range_and_its_picker()
    {
        var field = Show(new FieldLabeledTime { Header = "Fin :" });
        var times = new List<float>();
        field.onTimeChanged += times.Add;
        field.InitTime(5000, false, true);
        field.SetRange(0, 3600);
        Assert.Equal("01:00", Button(field).Content);
        Assert.Empty(times);

        Press(field);
        Assert.Equal("Fin", Avalonia.Automation.AutomationProperties.GetName(Popups.topPopup!));
        Popups.topPopup!.OnNativeBack();
        Assert.Equal([3600], times);
    }

    [AvaloniaTheory]
    [InlineData(0, false, "0 h")]
    [InlineData(23 * 3600 + 59 * 60, false, "23 h 59")]
    [InlineData(0, true, "0 s")]
    public void A_time_of_day_is_spoken_as_one(float seconds, bool isDuration, string spoken)
    {
        var field = Show(new FieldLabeledTime());
        field.InitTime(seconds, isDuration, true);
        Assert.EndsWith(", " + spoken, Avalonia.Automation.AutomationProperties.GetName(Button(field)));
    }

    [AvaloniaTheory]
    [InlineData("12", 12, false)]
    [InlineData("9", null, true)]
    [InlineData("dix", null, true)]
    [InlineData("", null, true)]
    public void A_wrong_number_stays_in_the_field_and_is_answered(string typed, int? number, bool isAnswered)
    {
        var field = Show(new SkinnedInputFieldLabel());
        field.SetNumberRange(10, 100);
        field.inputField.Focus();
        window.KeyTextInput(typed);
        Assert.Null(field.ErrorText);

        window.KeyPress(Key.Enter, RawInputModifiers.None, PhysicalKey.Enter, null);

        Assert.Equal(typed, field.inputField.Text ?? "");
        Assert.Equal(number, field.number);
        Assert.Equal(isAnswered, field.ErrorText?.Contains("100") == true);
    }

    [AvaloniaFact]
    public void Several_choices_keep_the_order_in_which_they_were_made()
    {
        var field = Show(new MultiSelectDropdown { multiSelect = true, options = ["A", "B", "C"] });
        var told = new List<int>();
        field.onValueChanged += told.Add;
        field.values = [2, 9, -1];
        Assert.Equal([2], field.values);

        Press(field);
        var boxes = Popups.topPopup!.GetVisualDescendants().OfType<CheckBox>().ToList();
        boxes[0].IsChecked = true;
        Click(Popups.topPopup!.GetVisualDescendants().OfType<Button>().Single(button => button.Classes.Contains("primary")));

        Assert.Equal([2, 0], field.values);
        Assert.Equal("C, A", Button(field).Content);
        Assert.Equal([2, 2], told);
    }

    [AvaloniaFact]
    public void A_slider_tells_only_where_it_stops()
    {
        var listener = new SliderListener();
        var field = Show(new FieldLabeledSlider());
        field.ValueChanged.AddListener(listener);
        field.ValueChangedInt.AddListener(listener);
        field.InitSlider(0, 10, 0.5f, null);
        field.SetValue(1f);

        Slider(field).Focus();
        Press(Key.Right);
        Press(Key.PageUp);
        Assert.Equal(6.5f.ToString("F2", AccessibilityLabels.culture), field.ValueText);
        Assert.Empty(listener.Told);
        Wait(0.1);
        Assert.Equal(["6.5"], listener.Told);
    }

    [AvaloniaFact]
    public void The_wheel_scrolls_the_form_and_moves_only_the_slider_in_use()
    {
        var slider = new Slider { Maximum = 100, Value = 50 };
        var text = new TextBox { AcceptsReturn = true, Height = 100, Text = string.Join('\n', Enumerable.Range(0, 50)) };
        _form.Children.AddRange([slider, text, new Border { Height = 2000 }]);
        window.UpdateLayout();

        Turn(slider, -1);
        Assert.Equal(50, slider.Value);
        var scrolled = _scroll.Offset.Y;
        Assert.True(scrolled > 0);
        Turn(text, -1);
        Assert.True(_scroll.Offset.Y > scrolled);

        _scroll.Offset = default;
        window.UpdateLayout();
        slider.Focus();
        Turn(slider, -0.5);
        Turn(slider, -0.5);
        Assert.Equal(49, slider.Value);
        Assert.Equal(0, _scroll.Offset.Y);
    }

    [AvaloniaTheory]
    [InlineData(0, 0, 25)] // a tap
    [InlineData(100, 30, 50)]
    [InlineData(10, 200, 80)]
    public void A_finger_moves_a_slider_sideways_and_scrolls_over_it(double right, double up, double value)
    {
        var slider = new Slider { Maximum = 100, Value = 80, IsSnapToTickEnabled = true, TickFrequency = 5 };
        _form.Children.AddRange([new Border { Height = 300 }, slider, new Border { Height = 2000 }]);
        window.UpdateLayout();
        var from = Center(slider) - new Point(100, 0);

        var finger = window.TouchBegin(from);
        for (var share = 0.1; share <= 1; share += 0.1)
            window.TouchMove(finger, from + new Point(right, -up) * share);
        window.TouchEnd(finger, from + new Point(right, -up));

        Assert.Equal(value, slider.Value);
        Assert.Equal(up > right, _scroll.Offset.Y > 100);
    }

    [AvaloniaFact]
    public void A_finger_that_begins_on_a_text_box_scrolls_the_form_and_opens_no_keyboard()
    {
        var box = new TextBox();
        _form.Children.AddRange([new Border { Height = 300 }, box, new Border { Height = 2000 }]);
        window.UpdateLayout();
        var at = Center(box);

        var finger = window.TouchBegin(at);
        for (var y = 0; y <= 200; y += 20)
            window.TouchMove(finger, at - new Point(0, y));
        window.TouchEnd(finger, at - new Point(0, 200));
        Assert.True(_scroll.Offset.Y > 100);
        Assert.False(box.IsFocused);

        _scroll.Offset = default;
        window.UpdateLayout();
        window.TouchEnd(window.TouchBegin(at), at);
        Assert.True(box.IsFocused);
    }

    [AvaloniaFact]
    [Stays("zoom=1 text=1", "only there is the row under the keyboard")]
    public void A_row_under_the_screen_keyboard_is_lifted_and_comes_back_to_its_place()
    {
        var row = new SkinnedInputFieldLabel();
        _form.Children.AddRange([new Border { Height = 700 }, row, new TextBox()]);
        window.UpdateLayout();
        row.inputField.Focus();

        MobileKeyboardWatcher.Publish(300);
        window.UpdateLayout();
        Assert.IsType<PopupInputField>(Popups.topPopup);
        Assert.True(row.inputField.IsFocused);
        Assert.True(Center(row.inputField).Y < 600);
        window.KeyTextInput("mot");

        MobileKeyboardWatcher.Publish(0);
        Wait(0.5);
        Assert.Null(Popups.topPopup);
        Assert.Equal(1, _form.Children.IndexOf(row));
        Assert.Equal("mot", row.inputField.Text);

        SelectInputField.SetForcePopup(row.inputField, true);
        row.inputField.Focus();
        Wait(0.2);
        Wait(1);
        Assert.IsType<PopupInputField>(Popups.topPopup).ClosePopup();
        Wait(1);
        Assert.Null(Popups.topPopup);
    }

    [AvaloniaFact]
    public void A_date_field_that_is_typed_in_is_void_while_the_date_is_wrong()
    {
        var field = new FieldLabeledDate { input = { CanType = true } };
        var days = new List<int>();
        field.onValueChanged += (_, day, _, _) => days.Add(day);
        _form.Children.Add(field);
        window.UpdateLayout();

        field.input.Type("31/02/2026");
        Assert.False(field.input.Validate() || field.isValid);
        field.input.Type("28/02/2026");
        Assert.True(field.isValid);
        Assert.Equal([-1, 28], days);
    }

    [AvaloniaFact]
    public void A_scroll_view_follows_another_by_the_share_of_its_way()
    {
        var (source, target) = (Scrolling(300), Scrolling(500));
        _form.Children.AddRange([source, target]);
        var sync = new SyncScrollRects(source, target);
        Assert.Equal(200, FollowerAt(100));
        sync.isSyncEnabled = false;
        Assert.Equal(200, FollowerAt(200));
        sync.isSyncEnabled = true;
        Assert.Equal(400, target.Offset.Y);

        static ScrollViewer Scrolling(double length) => new() { Height = 100, Content = new Border { Height = length } };

        double FollowerAt(double offset)
        {
            window.UpdateLayout();
            source.Offset = new Vector(0, offset);
            window.UpdateLayout();
            return target.Offset.Y;
        }
    }

    [AvaloniaFact]
    public void A_label_keeps_its_prefix_and_suffix_in_every_language_and_is_found_under_the_pointer()
    {
        var label = new TextBlock { Background = Avalonia.Media.Brushes.White };
        _form.Children.Add(label);
        TextLocalisation.SetId(label, "Accessibility_ClosePopup");
        TextLocalisationPrefixSuffix.SetPrefix(label, "(");
        TextLocalisationPrefixSuffix.SetSuffix(label, ")");
        Assert.Equal("(Fermer)", label.Text);
        L.SetLanguage(SystemLanguage.English);
        Assert.Equal("(Close)", label.Text);

        Wait(0.1);
        Assert.False(UtilsUI.IsPointerOverUIObject(control => control == label));
        window.MouseMove(Center(label));
        Assert.True(UtilsUI.IsPointerOverUIObject(control => control == label));
    }

    [AvaloniaFact]
    public void The_keyboard_never_stands_under_what_floats_over_the_form()
    {
        _form.Margin = new Thickness(0, 0, 0, 100);
        _form.Children.AddRange(Enumerable.Range(0, 40).Select(_ => new TextBox()));
        window.UpdateLayout();
        for (var i = 0; i < 20; i++)
            Press(Key.Tab);
        Assert.Equal(window.Height - 100, Center((Control)window.FocusManager!.GetFocusedElement()!).Y, 30.0);
    }

    [AvaloniaFact]
    public void An_address_is_written_in_small_letters()
    {
        var box = new TextBox { Text = "Lila" };
        InputFieldNoAutoCaps.SetIsOn(box, true);
        _form.Children.Add(box);
        window.UpdateLayout();
        box.Focus();
        box.CaretIndex = 0;
        window.KeyTextInput("É");
        window.KeyTextInput("X");
        Dispatcher.UIThread.RunJobs();
        Assert.Equal(("éxlila", "éxlila"), (box.Text, box.FindDescendantOfType<TextPresenter>()?.Text));
    }

    [AvaloniaTheory]
    [InlineData(Key.End, RawInputModifiers.None, "zoe@example.org")]
    [InlineData(Key.Home, RawInputModifiers.None, "example.orgzoe@")]
    [InlineData(Key.Right, RawInputModifiers.Control, "zoe@example.org")]
    public void A_key_leads_where_it_says_after_the_keyboard_came_back_to_a_field(Key key, RawInputModifiers modifiers, string text)
    {
        var box = new TextBox();
        _form.Children.AddRange([box, new TextBox()]);
        window.UpdateLayout();
        box.Focus();
        window.KeyTextInput("zoe@");

        Press(Key.Tab);
        window.KeyPress(Key.Tab, RawInputModifiers.Shift, PhysicalKey.Tab, null);
        window.KeyPress(key, modifiers, PhysicalKey.None, null);
        window.KeyTextInput("example.org");

        Assert.Equal(text, box.Text);
    }

    [AvaloniaFact]
    public void The_eye_of_a_password_tells_what_the_field_does()
    {
        var eye = new PasswordEye();
        var box = new TextBox { PasswordChar = '•', InnerRightContent = eye };
        _form.Children.AddRange([box, new TextBox()]);
        window.UpdateLayout();
        box.Focus();
        window.KeyTextInput("bienvenue");
        var offer = Avalonia.Automation.AutomationProperties.GetName(eye);

        eye.Focus();
        window.KeyPressQwerty(PhysicalKey.Space, RawInputModifiers.None);
        window.KeyReleaseQwerty(PhysicalKey.Space, RawInputModifiers.None);
        Assert.True(box.RevealPassword);
        Assert.NotEqual(offer, Avalonia.Automation.AutomationProperties.GetName(eye));
        _form.Children[^1].Focus();

        Assert.False(box.RevealPassword);
        Assert.Equal(offer, Avalonia.Automation.AutomationProperties.GetName(eye));
    }

    [AvaloniaFact]
    public void A_folded_section_gives_nothing_to_the_keyboard()
    {
        var inside = new TextBox();
        var section = new RetractableCategory { Header = "Courses", Content = inside };
        _form.Children.Add(section);
        window.UpdateLayout();
        Assert.False(inside.Focus());

        section.Expand();
        window.UpdateLayout();
        Assert.True(inside.Focus());
        Assert.True(section.Bounds.Height > inside.Bounds.Height + 50);

        section.Retract();
        window.UpdateLayout();
        Assert.False(inside.IsEffectivelyVisible);
    }

    private T Show<T>(T field) where T : Field
    {
        _form.Children.Add(field);
        window.UpdateLayout();
        return field;
    }

    private static List<string> Listen(FieldLabeledDate field)
    {
        var dates = new List<string>();
        field.onValueChanged += (_, day, month, year) => dates.Add($"{day}/{month}/{year}");
        return dates;
    }

    private static Button Button(Field field) => field.GetVisualDescendants().OfType<Button>().First();

    private static Slider Slider(Field field) => field.GetVisualDescendants().OfType<Slider>().First();

    private static void Click(Button button) => button.RaiseEvent(new RoutedEventArgs(Avalonia.Controls.Button.ClickEvent));

    private static void Press(Field field) => Click(Button(field));

    private void Press(Key key) => window.KeyPress(key, RawInputModifiers.None, PhysicalKey.None, null);

    private void Turn(Control control, double notches) => window.MouseWheel(Center(control), new Vector(0, notches));

    private Point Center(Control control) => control.TranslatePoint(new Point(control.Bounds.Width / 2, control.Bounds.Height / 2), window)!.Value;

    private void Wait(double seconds)
    {
        time.Advance(TimeSpan.FromSeconds(seconds));
        Dispatcher.UIThread.RunJobs();
    }

    private sealed class SliderListener : FieldLabeledSlider.IValueChanged, FieldLabeledSlider.IValueChangedInt
    {
        public List<string> Told { get; } = [];

        public void OnValueChanged(FieldLabeledSlider field, float value) => Told.Add(FormattableString.Invariant($"{value}"));

        public void OnValueChanged(FieldLabeledSlider field, int value) => Told.Add($"int {value}");
    }
}
