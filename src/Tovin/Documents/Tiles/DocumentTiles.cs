/*
 * Keeps a panel of tiles in step with a list of documents by changing only what differs. Show
 * takes out the tiles of missing documents first and then inserts the new ones, while Remove
 * passes the keyboard on. Tiles that stay are not moved, so the remaining documents must keep
 * their order.
 */
using Avalonia.Controls;
using Avalonia.VisualTree;

namespace Tovin.Documents;

/// <summary>Document tiles side by side. A document that stays keeps its tile, and with it the keyboard.</summary>
public class DocumentTiles : TilePanel
{
    public DocumentTiles() => (Columns, TileWidth) = (4, 154);

    public IEnumerable<DocumentView> tiles => Children.OfType<DocumentView>();

    /// <param name="prepare">Is given each new tile.</param>
    public void Show(IReadOnlyList<DocumentRecord> docs, Action<DocumentView>? prepare = null)
    {
        foreach (var gone in tiles.Where(tile => !docs.Contains(tile.doc)).ToList())
            Remove(gone);
        var shown = tiles.Select(tile => tile.doc).ToHashSet();
        foreach (var (index, doc) in docs.Index().Where(entry => !shown.Contains(entry.Item)))
        {
            var tile = new DocumentView().InitDoc(doc);
            prepare?.Invoke(tile);
            // Works because the gone tiles are out and the index rises: with tiles A, C and the
            // list A, B, C, B goes in at 1.
            Children.Insert(index, tile);
        }
        IsVisible = docs.Count > 0;
    }

    private void Remove(DocumentView tile)
    {
        // Read before the removal, which ends both. If the last of three goes, Min(2, 1) picks the
        // one before it; if the only one goes, -1 finds no tile and the menu is focused.
        var (index, hadFocus) = (Children.IndexOf(tile), tile.IsKeyboardFocusWithin);
        Children.RemoveAt(index);
        if (hadFocus)
            (tiles.ElementAtOrDefault(Math.Min(index, Children.Count - 1))?._button ?? (Control?)this.FindAncestorOfType<Menu>())?.Focus();
    }
}
