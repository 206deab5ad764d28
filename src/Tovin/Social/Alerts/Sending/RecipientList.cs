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

    public void SetData(IEnumerable<Referent> referents, HashSet<string> selected)
    {
        Children.Clear();
        Children.AddRange(referents.Select(referent => new RecipientRow(referent) { IsChecked = selected.Contains(referent.Id) }));
    }

    public List<string> SelectedIds() => [.. Children.OfType<RecipientRow>().Where(row => row.IsChecked == true).Select(row => row.Id)];

    private sealed class RecipientRow : CheckBox
    {
        public RecipientRow(Referent referent)
        {
            Id = referent.Id;
            var name = new TextBlock { Classes = { "Text" }, Text = referent.Name, TextWrapping = TextWrapping.Wrap };
            var way = new TextBlock { Classes = { "Caption" }, Text = referent.Subtitle(), TextWrapping = TextWrapping.Wrap };
            way.Classes.Add(referent.Reachable ? "soft" : "warning");
            Content = new StackPanel { Margin = new Thickness(0, 6), Children = { name, way } };
            HorizontalAlignment = HorizontalAlignment.Stretch;
            AutomationProperties.SetName(this, $"{name.Text}, {way.Text}");
        }

        public string Id { get; }

        protected override Type StyleKeyOverride => typeof(CheckBox);
    }
}
