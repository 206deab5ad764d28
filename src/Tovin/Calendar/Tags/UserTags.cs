using Avalonia.Media;
using Tovin.Accounts;

namespace Tovin.Calendar;

/// <summary>The signed-in user's tags and their categories, in the order in which they are shown. Events refer to tags by id.</summary>
public sealed class UserTags : IAccountData
{
    /// <summary>Raised with each tag that leaves the list.</summary>
    public Signal<Tag> onTagDeleted { get; } = new();

    /// <summary>Raised when the server's lists have come.</summary>
    public Signal onChanged { get; } = new();

    public List<Tag> tagList { get; } = [];

    public List<Category> categoryList { get; } = [];

    /// <summary>Whether the server's lists have come; until then an empty list says nothing.</summary>
    public bool isLoaded { get; private set; }

    public Task LoadAsync() => FetchTagsAsync();

    /// <summary>Reads the tags and their categories again.</summary>
    public async Task FetchTagsAsync()
    {
        var (tags, categories) = (new WebServiceApiTagsGet().ReadAsync(), new WebServiceApiTagsCategoriesGet().ReadAsync());
        Refresh(await tags, await categories);
    }

    /// <summary>
    /// Merges the server's lists: known entries take their new values, new ones are added, those that are missing go.
    /// A list that could not be fetched is none and changes nothing.
    /// </summary>
    public void Refresh(List<Tag>? tags, List<Category>? categories)
    {
        isLoaded |= tags != null && categories != null;
        Merge(categoryList, categories);
        foreach (var dropped in Merge(tagList, tags))
            onTagDeleted.Raise(dropped);
        onChanged.Raise();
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
            onTagDeleted.Raise(tag);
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

    private static void Replace<T>(List<T> list, T entry) where T : Entry<T>
    {
        if (list.RemoveAll(other => other.id == entry.id) > 0)
            list.Add(entry);
    }

    /// <summary>Answers with the entries that had to go, the last one first.</summary>
    private static List<T> Merge<T>(List<T> list, List<T>? fresh) where T : Entry<T>
    {
        if (fresh == null)
            return [];
        var dropped = list.Where(known => fresh.All(entry => entry.id != known.id)).Reverse().ToList();
        list.RemoveAll(dropped.Contains);
        foreach (var entry in fresh)
        {
            if (list.Find(known => known.id == entry.id) is { } known)
                known.UpdateData(entry);
            else
                list.Add(entry);
        }
        return dropped;
    }

    /// <summary>What the server knows by an id.</summary>
    public abstract class Entry<T>(Dictionary<string, object?> dic)
    {
        public string id { get; } = dic.NeedText("id");

        /// <summary>Takes the values of a newer record, so that whoever holds this one sees them.</summary>
        public abstract void UpdateData(T fresh);
    }

    /// <summary>A tag: what it is called, looks like, and costs (below 0) or gives back.</summary>
    public sealed class Tag(Dictionary<string, object?> dic) : Entry<Tag>(dic)
    {
        public string? categoryId { get; private set; } = DicTools.GetValueString(dic, "category_id");

        public string? label { get; private set; } = DicTools.GetValueString(dic, "label");

        public Color color { get; private set; } = UtilsColor.FromHTML(DicTools.GetValueString(dic, "color"), Colors.Magenta);

        public int energy { get; private set; } = DicTools.GetValueInt32(dic, "energy_points");

        public override void UpdateData(Tag fresh) => (categoryId, label, color, energy) = (fresh.categoryId, fresh.label, fresh.color, fresh.energy);
    }

    /// <summary>A group of tags.</summary>
    public sealed class Category(Dictionary<string, object?> dic) : Entry<Category>(dic)
    {
        public string? name { get; private set; } = DicTools.GetValueString(dic, "name");

        public string? description { get; private set; } = DicTools.GetValueString(dic, "description");

        public override void UpdateData(Category fresh) => (name, description) = (fresh.name, fresh.description);
    }
}
