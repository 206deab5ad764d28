/*
 * Composes sample forms out of small factories, such as Text, Date and Choice, which each make one
 * filled field. Fields, Toggles, Sliders, Sections, Empty, Wrong and Long gather these into a
 * Form, and Disabled, In and Large change a form and hand back the same control. Scenes receive
 * functions and not finished controls, so a form is made anew for its scene; a control can have
 * only one parent at a time. The text scale and the keyboard height are shared by the whole app,
 * so the scenes that change them also put them back.
 */
using Avalonia.Controls;
using Avalonia.Controls.Primitives;
using Avalonia.Media;
using Avalonia.VisualTree;
using FluentIcons.Common;

namespace Tovin.Gallery;

/// <summary>The fields that forms are made of, in all their states.</summary>
static class FormScenes
{
    /// <summary>
    /// Serves as caption, value, choice and heading in Long, to show how each place copes with a
    /// text wider than itself.
    /// </summary>
    private const string LongText = "Toutes les deux semaines, le mardi et le jeudi, jusqu’aux vacances de Noël";

    public static readonly Scene[] All =
    [
        Scene.Of("Forms/Fields", Fields),
        Scene.Popup<PopupInfo>("Forms/InPopup", popup => (popup.TitleId, popup.Content) = ("Global_Edit", Form(Fields(), Sliders()))),
        Scene.Of("Forms/Sliders", Sliders),
        Scene.Of("Forms/Sections", Sections),
        Scene.Of("Forms/Toggles", Toggles),
        Scene.Of("Forms/DisabledToggles", () => Disabled(Toggles())),
        Scene.Of("Forms/Empty", Empty),
        Scene.Of("Forms/Hover", () => In(":pointerover", Fields())),
        Scene.Of("Forms/Focus", () => In(":focus", Fields())),
        Scene.Of("Forms/Disabled", () => Disabled(Fields())),
        Scene.Of("Forms/DisabledSliders", () => Disabled(Sliders())),
        Scene.Of("Forms/Wrong", Wrong),
        Scene.Of("Forms/LongText", Long),
        Scene.Of("Forms/LargeText", () => Large(Fields())),
        Scene.Of("Forms/LargeTextSliders", () => Large(Sliders())),
        Scene.Of("Forms/LargeTextWrong", () => Large(Wrong())),
        Scene.Popup<PopupInfo>("Forms/PopupInputField", AboveKeyboard),
    ];

    /// <summary>
    /// Times are seconds since midnight: 15 * 3600 is 54000, or 15:00, and 16.5 * 3600 is 59400, or
    /// 16:30.
    /// </summary>
    private static Control Fields() => Form(
        Text("Titre", "Café avec Inès"),
        Date("Date", 18, 10, 2025),
        new UniformGrid { Columns = 2, ColumnSpacing = 12, Children = { Time("Début", 15 * 3600), Time("Fin", 16.5f * 3600) } },
        Choice("Répéter", Symbol.ArrowRepeatAll, "Toutes les semaines"),
        Several("Campus", "Saint-Charles", "La Timone"),
        Colour("Couleur", Color.Parse("#B9DFC0")),
        Number("Énergie par jour", "20"));

    private static Control Toggles()
    {
        var dropdown = new SkinnedDropdownLabel();
        dropdown.SetLabel("Campus");
        dropdown.SetOptions(["Saint-Charles", "La Timone"]);
        // Comes after SetOptions, since the index points into those options.
        dropdown.SetSelected(1);
        // The string yields one toggle per letter, seven in all. The pattern checks L and J, the
        // first and the fourth. The toggles after them appear in pairs or groups, so that checked
        // and unchecked can be compared side by side.
        return Form(
            Row([.. "LMMJVSD".Select(day => new SkinnedToggleDay { Content = $"{day}", IsChecked = day is 'L' or 'J' })]),
            new SkinnedToggleIcon { Content = "Important", IsImportant = true, IsChecked = true },
            new SkinnedToggleIcon { Content = "Important", IsImportant = true },
            new SkinnedToggleIcon { Content = "En sourdine", [Look.IconProperty] = Symbol.AlertOff },
            Row(
                new SkinnedToggleIcon { Content = "Bien", IsTile = true, IsChecked = true, [Look.IconProperty] = Symbol.Emoji },
                new SkinnedToggleIcon { Content = "Triste", IsTile = true, [Look.IconProperty] = Symbol.EmojiSad }),
            Row(
                new SkinnedToggleRadioIcon { Content = "Dispo", [Look.IconProperty] = Symbol.Chat },
                new SkinnedToggleRadioIcon { Content = "Par écrit", IsChecked = true, [Look.IconProperty] = Symbol.Edit },
                new SkinnedToggleRadioIcon { Content = "Pas dispo", [Look.IconProperty] = Symbol.ChatOff }),
            Row(
                new SkinnedToggleRaw { IsChecked = true, [Look.IconProperty] = Symbol.Pin, [ToolTip.TipProperty] = "Épingler" },
                new SkinnedToggleRaw { [Look.IconProperty] = Symbol.Heart, [ToolTip.TipProperty] = "Favori" }),
            dropdown);
    }

    private static UniformGrid Row(params Control[] toggles)
    {
        // With one row and no column count, the grid makes as many equal columns as it has
        // children: seven for the days, two or three for the other rows.
        var row = new UniformGrid { Rows = 1, ColumnSpacing = 6 };
        row.Children.AddRange(toggles);
        return row;
    }

    private static Control Sliders()
    {
        var rating = Slider("Chaleur", 60);
        var steps = new FieldLabeledSlider { Header = "Pause", Unit = "h" };
        // The range is set before the value. 1.5 is a multiple of the 0.5 given here, and F1
        // formats a number with one decimal.
        steps.InitSlider(0, 5, 0.5f, "F1");
        steps.SetValue(1.5f);
        var question = new InputQuestion();
        question.SetValue(1);
        // The second question is left without a value, beside the one set to 1. The two energy
        // sliders run from -8 to 8 with zero in the middle, and -5 and 3 show one value on either
        // side of it.
        return Form(
            rating, steps, question, new InputQuestion(),
            new Slider { Classes = { "energy" }, Minimum = -8, Maximum = 8, Value = -5 },
            new Slider { Classes = { "energy" }, Minimum = -8, Maximum = 8, Value = 3 });
    }

    /// <summary>
    /// Covers three cases: a section expanded with an action button, one left as it is created, and
    /// one that is made non-editable and then expanded.
    /// </summary>
    private static Control Sections()
    {
        var open = Section("Dossier de stage");
        open.Actions = new Button { Classes = { "icon" }, [Look.IconProperty] = Symbol.Edit };
        open.Expand();
        var plain = Section("Sans flèche");
        plain.SetEditable(false);
        plain.Expand();
        return Form(Card(open), Card(Section("Courses de la semaine")), Card(plain));
    }

    /// <summary>
    /// No value is set on these fields, so they show what they look like before the user has
    /// entered anything.
    /// </summary>
    private static Control Empty() => Form(
        new SkinnedInputFieldLabel { Header = "Titre", Content = new TextBox { PlaceholderText = "Ajoute un titre" } },
        new FieldLabeledDate { Header = "Date de naissance" },
        new MultiSelectDropdown { Header = "Campus" },
        new FieldLabeledColor { Header = "Couleur" });

    private static Control Wrong()
    {
        var date = Date("Date", 18, 10, 2025);
        // Set before the 2020 date is selected below, so that the rule is in force when the field
        // receives a day in the past. The other three fields are handed their errors through
        // SetError.
        date.DisablePastDates = true;
        date.OnDateSelect(1, 1, 2020);
        var mail = Text("E-mail", "lila.martin@");
        mail.SetError(() => "Il manque la fin de l’adresse.");
        var number = Number("Énergie par jour", "200");
        // The message is a function, so the text is looked up and its two placeholders filled when
        // the field asks for it. The 200 entered above lies outside the 10 to 100 that it names.
        number.SetError(() => L.Get("Field_NumberRange").Replace("%MIN%", "10").Replace("%MAX%", "100"));
        var choice = Choice("Répéter", Symbol.ArrowRepeatAll, "Jamais");
        choice.SetError(() => "Choisis une réponse.");
        return Form(date, mail, number, choice);
    }

    private static Control Long() => Form(
        Text(LongText, LongText),
        Choice("Répéter", Symbol.ArrowRepeatAll, LongText),
        Several("Campus", "Saint-Charles", "La Timone", "Luminy", "Aix-en-Provence"),
        Number(LongText, "20"),
        Slider(LongText, 100),
        Card(Section(LongText)));

    /// <summary>As on a tablet whose keyboard covers the lower part of the window.</summary>
    private static void AboveKeyboard(Popup popup)
    {
        var name = Text("Lieu", "Le Comptoir");
        // The empty border of 400 pushes the field down to where the keyboard will cover the
        // window.
        popup.Content = Form(new Border { Height = 400 }, name);
        // The new content has to be laid out and in the visual tree before the field can take the
        // focus.
        popup.UpdateLayout();
        name.inputField.Focus();
        // Announces a keyboard 300 high, after the focus is set, which is the order on a device:
        // the keyboard follows the focused field.
        MobileKeyboardWatcher.Publish(300);
        // The published height outlives the popup, so it goes back to 0 on closing; the scenes
        // that follow would otherwise still have a keyboard. The popup must already be the top one
        // when this runs.
        AppManager.instance!.popupManager.topPopup!.onClosed += () => MobileKeyboardWatcher.Publish(0);
    }

    private static SkinnedInputFieldLabel Text(string caption, string text)
    {
        var field = new SkinnedInputFieldLabel { Header = caption };
        field.SetInputText(text);
        return field;
    }

    /// <summary>
    /// A text field that differs from the one made by Text in its "row" class alone, so the number
    /// is passed as a string.
    /// </summary>
    private static SkinnedInputFieldLabel Number(string caption, string text)
    {
        var field = Text(caption, text);
        field.Classes.Add("row");
        return field;
    }

    private static FieldLabeledDate Date(string caption, int day, int month, int year)
    {
        var field = new FieldLabeledDate { Header = caption };
        field.SetValue(day, month, year);
        return field;
    }

    private static FieldLabeledTime Time(string caption, float seconds)
    {
        var field = new FieldLabeledTime { Header = caption };
        field.SetTime(seconds);
        return field;
    }

    private static SkinnedInputChoice Choice(string caption, Symbol icon, string choice)
    {
        var field = new SkinnedInputChoice { [Look.IconProperty] = icon };
        // The wanted choice is placed first, so index 0 selects it whatever its text is.
        field.Init(caption, [choice, "Jamais", "Tous les jours"], 0, (_, _) => { });
        return field;
    }

    /// <summary>
    /// The values are indices into the options, and the range covers them all: two campuses give 0
    /// and 1, so both are selected.
    /// </summary>
    private static MultiSelectDropdown Several(string caption, params string[] choices) =>
        new() { Header = caption, multiSelect = true, options = choices, values = [.. Enumerable.Range(0, choices.Length)] };

    private static FieldLabeledColor Colour(string caption, Color color)
    {
        var field = new FieldLabeledColor { Header = caption };
        field.SetColor(color);
        return field;
    }

    private static FieldLabeledSlider Slider(string caption, int value)
    {
        var field = new FieldLabeledSlider { Header = caption };
        // The value that follows must lie within 0 to 100; the callers pass 60 and 100, the second
        // to show the slider at its end.
        field.InitSlider(0, 100, 0, null);
        field.SetValue(value);
        return field;
    }

    private static RetractableCategory Section(string heading) => new()
    {
        Header = heading,
        Content = new StackPanel { Children = { new CheckBox { Content = "Relire la lettre", IsChecked = true }, new CheckBox { Content = "Demander la signature" } } },
    };

    private static Border Card(Control content) => new() { Classes = { "card" }, Child = content };

    private static StackPanel Form(params Control[] fields)
    {
        var form = new StackPanel { Spacing = 16 };
        form.Children.AddRange(fields);
        // Being done here, the probe reaches every form built by this method, the nested ones of
        // the popup scene included.
        InputDebugProbe.Attach(form);
        return form;
    }

    /// <summary>
    /// Switching off the form is enough, as Avalonia treats the controls inside a disabled one as
    /// disabled too.
    /// </summary>
    private static Control Disabled(Control form)
    {
        form.IsEnabled = false;
        return form;
    }

    /// <summary>Puts every control that can be used into a state that otherwise takes a pointer or the focus.</summary>
    private static Control In(string state, Control form)
    {
        // Waits for Loaded because the inner controls of a field come from its template and are
        // not in the visual tree when the form has just been built.
        form.Loaded += (_, _) =>
        {
            // Slider needs its full name here, since the plain one also names a method of this
            // class. The cast to IPseudoClasses is needed because Avalonia refuses names that
            // start with a colon in the ordinary Classes.Add.
            foreach (var control in form.GetVisualDescendants().OfType<Control>().Where(control => control is Button or TextBox or Avalonia.Controls.Slider))
                ((IPseudoClasses)control.Classes).Add(state);
        };
        return form;
    }

    /// <summary>The same at twice the text size and in the narrowest window.</summary>
    private static Control Large(Control form)
    {
        form.MaxWidth = 320;
        // The scale is static, so it is changed when the form enters the window and not when it is
        // built, and goes back to 1 when the form leaves; the next scene would otherwise inherit
        // the double size.
        form.AttachedToVisualTree += (_, _) => UITextStyleManager.scale = 2;
        form.DetachedFromVisualTree += (_, _) => UITextStyleManager.scale = 1;
        return form;
    }
}
