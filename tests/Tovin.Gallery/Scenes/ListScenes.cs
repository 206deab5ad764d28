/*
 * Shows tab strips, tiles that can be carried and lists that can be reordered, some of them
 * nested. Page builds a list when its scene is shown, places it alone in a page, lets it settle
 * and then applies a state such as reorder mode. Cards and ManyRows fill the lists, and their rows
 * come from Row, which adds a check box to a Line.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;
using Avalonia.Media;
using Avalonia.VisualTree;
using FluentIcons.Common;

namespace Tovin.Gallery;

/// <summary>Tab strips, and lists that the user can put in another order.</summary>
static class ListScenes
{
    private static readonly string[] Tasks = ["Relire la lettre", "Demander la signature", "Envoyer le dossier à Mme Perrin avant vendredi midi"];

    public static readonly Scene[] All =
    [
        Scene.Of("Lists/ScrollBase", () => new StackPanel
        {
            Spacing = 24,
            Children =
            {
                Tabs("", "Contacts", "Contacts", "En attente (2)", "Urgence"),
                Tabs("", "Semaine", "Jour", "Semaine", "Mois", "Trimestre", "Semestre", "Année"),
                Tabs("", "Année", "Jour", "Semaine", "Mois", "Trimestre", "Semestre", "Année"),
                Tabs("underlined", "Tous", "Tous", "Amis", "Famille"),
                Tabs("underlined", "Référents", "Tous", "Amis", "Enseignants", "Référents", "Chorale", "Voisins"),
                Several(),
            },
        }),
        Scene.Of("Lists/Carrying", Tiles),
        Page("Lists/ReorderableList", Cards, _ => { }),
        Page("Lists/ReorderableList, rows in reorder mode", Cards, cards =>
        {
            // The outer list is not among its own descendants, so First gives the rows inside the
            // first card.
            var rows = cards.GetVisualDescendants().OfType<ReorderableList>().First();
            rows.EnterReorderMode();
            // The class gives the last row the look of being dragged without any pointer.
            rows.Children[^1].Classes.Add("lifted");
        }),
        Page("Lists/ReorderableList, cards in reorder mode", Cards, cards =>
        {
            cards.EnterReorderMode();
            cards.Children[^1].Classes.Add("lifted");
        }),
        Page("Lists/ReorderableList, 1000 rows", ManyRows, _ => { }),
    ];

    private static ScrollBase Tabs(string look, string chosen, params string[] labels)
    {
        var strip = new ScrollBase { Classes = { look } };
        // The label is passed as both of the first two arguments, which lets the callers name the
        // chosen tab by its text.
        strip.InitElems(labels.Select(label => new ScrollTabElem(label, label, label == "Urgence" ? Symbol.PersonAlert : null)), _ => { });
        strip.SetElemSelected(chosen);
        return strip;
    }

    private static ScrollBase Several()
    {
        var strip = Tabs("", "Amis", "Tous", "Amis", "Famille");
        strip.SetMultiSelection(true, true);
        return strip;
    }

    private static Scene Page(string name, Func<ReorderableList> make, Action<ReorderableList> set) => new(name, async stage =>
    {
        var list = make();
        stage.ShowAlone(new Page { Content = list, Main = new Button { Classes = { "primary" }, Content = "Nouvelle liste" } });
        // Actions that search the visual tree need the list laid out, so they wait until after
        // this.
        await stage.SettleAsync();
        set(list);
    });

    /// <summary>Tiles that can be carried about, as on the home screen.</summary>
    private static TilePanel Tiles()
    {
        var tiles = new TilePanel();
        foreach (var number in Enumerable.Range(1, 8))
        {
            var tile = new Button { Content = $"{number}", MinHeight = 116, HorizontalAlignment = HorizontalAlignment.Stretch };
            // One wide tile, the fourth of eight, shows how the narrow ones flow around it.
            TilePanel.SetIsWide(tile, number == 4);
            tiles.Children.Add(tile);
        }
        // Made for its effect on the panel, so no reference is kept here.
        _ = new Carrying(tiles);
        return tiles;
    }

    /// <summary>Cards that can be moved, with rows in them that can be moved too.</summary>
    private static ReorderableList Cards()
    {
        var cards = new ReorderableList();
        cards.SetRows(["Dossier de stage", "Courses de la semaine", "Vacances"], title =>
        {
            // A separate list inside each card, so rows are ordered within their card and the
            // cards among themselves.
            var rows = new ReorderableList { Gap = 0 };
            rows.SetRows(Tasks, Row);
            return Card(new StackPanel { Children = { Line(new TextBlock { Classes = { "Heading" }, Text = title }), rows } });
        });
        return cards;
    }

    private static ReorderableList ManyRows()
    {
        var list = new ReorderableList();
        // The remainder cycles through the three tasks: row 1 takes index 1, row 2 index 2 and row
        // 3 index 0. The 3 must not exceed the length of Tasks.
        list.SetRows(Enumerable.Range(1, 1000), number => Card(Row($"{number}. {Tasks[number % 3]}")));
        return list;
    }

    private static Border Card(Control content) => new() { Classes = { "card" }, Child = content };

    private static DockPanel Row(string task)
    {
        var line = Line(new TextBlock { Text = task, Margin = new Thickness(8, 0) });
        // Line leaves the edit button at 0, the handle at 1 and the text at 2, so the box goes in
        // just before the text. The text has to remain last, because a DockPanel gives the
        // remaining room to its last child.
        line.Children.Insert(2, new CheckBox { Classes = { "alone" } });
        return line;
    }

    private static DockPanel Line(TextBlock text)
    {
        var edit = new Button { Classes = { "icon", "unlessReordering" } };
        Look.SetIcon(edit, Symbol.Edit);
        (text.VerticalAlignment, text.TextWrapping) = (VerticalAlignment.Center, TextWrapping.Wrap);
        // Children are docked in this order: the edit button takes the right edge, the handle sits
        // to its left, and the text fills what is left. Row relies on these positions.
        return new DockPanel { MinHeight = 48, Children = { AtEnd(edit), AtEnd(new ReorderableRowHandle()), text } };
    }

    private static Control AtEnd(Control button)
    {
        // Dock is an attached property, so it is set by a call, and the button is returned for use
        // inside an initializer.
        DockPanel.SetDock(button, Dock.Right);
        return button;
    }
}
