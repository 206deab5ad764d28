using Avalonia;
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Layout;
using Avalonia.Media;

namespace Tovin.Social;

/// <summary>The emergency contacts, to tick. Until they have come it shows that it waits.</summary>
public sealed class RecipientList : StackPanel
{
    public RecipientList() => Children.Add(new WaitingRing { HorizontalAlignment = HorizontalAlignment.Center, Margin = new Thickness(0, 32) });

    private IEnumerable<RecipientRow> rows => Children.OfType<RecipientRow>();

    /// <summary>Whom the user has left out stays so when the list has come anew.</summary>
    public void SetData(IEnumerable<Referent> referents, HashSet<string> selected)
    {
        var leftOut = rows.Where(row => row.IsChecked != true).Select(row => row.Id).ToHashSet();
        Children.Clear();
        Children.AddRange(referents.Select(one => new RecipientRow(one) { IsChecked = selected.Contains(one.Id) && !leftOut.Contains(one.Id) }));
    }

    public List<string> SelectedIds() => [.. rows.Where(row => row.IsChecked == true).Select(row => row.Id)];

    public IEnumerable<string?> NamesOf(IReadOnlyList<string> ids) => rows.Where(row => ids.Contains(row.Id)).Select(row => row.PersonName);

    private sealed class RecipientRow : CheckBox
    {
        public RecipientRow(Referent referent)
        {
            (Id, PersonName) = (referent.Id, referent.Name);
            var name = new TextBlock { Classes = { "Text" }, Text = referent.Name, TextWrapping = TextWrapping.Wrap };
            var way = new TextBlock { Classes = { "Caption" }, Text = referent.Subtitle(), TextWrapping = TextWrapping.Wrap };
            way.Classes.Add(referent.Reachable ? "soft" : "warning");
            Content = new StackPanel { Margin = new Thickness(0, 6), Children = { name, way } };
            HorizontalAlignment = HorizontalAlignment.Stretch;
            AutomationProperties.SetName(this, $"{name.Text}, {way.Text}");
        }

        public string Id { get; }

        public string? PersonName { get; }

        protected override Type StyleKeyOverride => typeof(CheckBox);
    }
}
