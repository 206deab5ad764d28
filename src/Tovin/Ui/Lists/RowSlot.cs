using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>The place of an item in a list. It is no control: a list may have tens of thousands, of which few are ever seen.</summary>
internal sealed class RowSlot(object? item, Func<object?, Control> make, double expectedHeight)
{
    public object? item { get; } = item;

    /// <summary>None until it is first needed.</summary>
    public ListRow? row { get; private set; }

    public int column { get; set; }

    public double top { get; set; }

    public double height { get; set; }

    public double bottom => top + height;

    /// <summary>None when it was never shown.</summary>
    public double? knownHeight => row?.DesiredSize.Height is > 0 and var measured ? measured : expectedHeight > 0 ? expectedHeight : null;

    public ListRow Build() => row ??= new ListRow { Child = make(item) };
}
