using Avalonia.Media;

namespace Tovin.Calendar;

/// <summary>The signed-in user's tags and their categories, in the order in which they are shown. Events refer to tags by id.</summary>
public sealed class UserTags
{
    /// <summary>Raised with each tag that leaves the list.</summary>
    public event Action<Tag>? onTagDeleted;

    public List<Tag> tagList { get; } = [];

    public List<Category> categoryList { get; } = [];

    /// <summary>
    /// Merges the server's lists: known entries take their new values, new ones are added, those that are missing go.
    /// A list that could not be fetched is none and changes nothing.
    /// </summary>
    public void Refresh(List<object?>? tags, List<object?>? categories)
    {
        Merge(categoryList, categories, dic => new Category(dic));
        foreach (var dropped in Merge(tagList, tags, dic => new Tag(dic)))
            onTagDeleted?.Invoke(dropped);
    }

    public Tag? GetTagFromId(string? id) => tagList.Find(tag => tag.id == id);

    public Category? GetCategoryFromId(string? id) => categoryList.Find(category => category.id == id);

    public Tag? GetTagFromNameInCategory(string name, string? categoryId) => tagList.Find(tag => tag.label == name && tag.categoryId == categoryId);

    /// <summary>Letter case does not matter.</summary>
    public Tag? GetTagFromName(string? name) =>
        string.IsNullOrEmpty(name) ? null : tagList.Find(tag => string.Equals(tag.label, name, StringComparison.OrdinalIgnoreCase));

    public Category? GetCategoryFromName(string name) => categoryList.Find(category => category.name == name);

    /// <summary>Puts a changed tag in the place of the one with its id, at the end.</summary>
    public void UpdateTag(Tag tag) => Replace(tagList, tag);

    public void RemoveTag(Tag tag)
    {
        if (tagList.Remove(tag))
            onTagDeleted?.Invoke(tag);
    }

    /// <summary>Puts a changed category in the place of the one with its id, at the end.</summary>
    public void UpdateCategory(Category category) => Replace(categoryList, category);

    /// <summary>Removes a category with its tags.</summary>
    public void RemoveCategory(Category category)
    {
        foreach (var tag in tagList.Where(tag => tag.categoryId == category.id).Reverse().ToArray())
            RemoveTag(tag);
        categoryList.Remove(category);
    }

    /// <summary>The energy of all tags of an event; unknown ones count nothing.</summary>
    public int GetTagsEnergy(IEnumerable<string>? tagIds) => GetTags(tagIds).Sum(tag => tag.energy);

    public string GetTagsAsString(IEnumerable<string>? tagIds) => string.Join(", ", GetTags(tagIds).Select(tag => tag.label));

    /// <summary>The tags of these ids; unknown ones are left out.</summary>
    public IEnumerable<Tag> GetTags(IEnumerable<string>? tagIds) => (tagIds ?? []).Select(GetTagFromId).OfType<Tag>();

    private static void Replace<T>(List<T> list, T entry) where T : Entry
    {
        if (list.RemoveAll(other => other.id == entry.id) > 0)
            list.Add(entry);
    }

    /// <summary>Answers with the entries that had to go, the last one first.</summary>
    private static List<T> Merge<T>(List<T> list, List<object?>? records, Func<Dictionary<string, object?>, T> create) where T : Entry
    {
        if (records == null)
            return [];
        // All are read before anything changes: a list that cannot be understood counts as none.
        var fresh = records.ConvertAll(record => (Dic: (Dictionary<string, object?>)record!, Entry: create((Dictionary<string, object?>)record!)));
        var dropped = list.Where(known => fresh.All(one => one.Entry.id != known.id)).Reverse().ToList();
        list.RemoveAll(dropped.Contains);
        foreach (var (dic, entry) in fresh)
        {
            if (list.Find(known => known.id == entry.id) is { } known)
                known.UpdateData(dic);
            else
                list.Add(entry);
        }
        return dropped;
    }

    /// <summary>What the server knows by an id.</summary>
    public abstract class Entry
    {
        public string id { get; private set; } = "";

        /// <exception cref="FormatException">The record has no id.</exception>
        public virtual void UpdateData(Dictionary<string, object?> dic) =>
            id = DicTools.GetValueString(dic, "id") ?? throw new FormatException("A record without id");
    }

    /// <summary>A tag: what it is called, looks like, and costs (below 0) or gives back.</summary>
    public sealed class Tag : Entry
    {
        public Tag(Dictionary<string, object?> dic) => UpdateData(dic);

        public string? categoryId { get; private set; }

        public string? label { get; private set; }

        public Color color { get; private set; }

        public int energy { get; private set; }

        public override void UpdateData(Dictionary<string, object?> dic)
        {
            base.UpdateData(dic);
            categoryId = DicTools.GetValueString(dic, "category_id");
            label = DicTools.GetValueString(dic, "label");
            color = UtilsColor.FromHTML(DicTools.GetValueString(dic, "color"), Colors.Magenta);
            energy = DicTools.GetValueInt32(dic, "energy_points");
        }
    }

    /// <summary>A group of tags.</summary>
    public sealed class Category : Entry
    {
        public Category(Dictionary<string, object?> dic) => UpdateData(dic);

        public string? name { get; private set; }

        public string? description { get; private set; }

        public override void UpdateData(Dictionary<string, object?> dic)
        {
            base.UpdateData(dic);
            name = DicTools.GetValueString(dic, "name");
            description = DicTools.GetValueString(dic, "description");
        }
    }
}
