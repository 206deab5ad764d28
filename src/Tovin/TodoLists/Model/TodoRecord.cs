namespace Tovin.TodoLists;

/// <summary>What tasks, lists and templates have alike. There is one object for an id: whoever holds it sees its changes.</summary>
public abstract class TodoRecord(Dictionary<string, object?> dic)
{
    public const string KEY_ID = "id";
    public const string KEY_TITLE = "title";
    public const string KEY_DESC = "description";
    public const string KEY_POSITION = "position";
    public const string KEY_IS_IMPORTANT = "is_important";

    public string id { get; } = dic.NeedText(KEY_ID);

    public string? title { get; private set; } = DicTools.GetValueString(dic, KEY_TITLE);

    public int position { get; private set; } = DicTools.GetValueInt32(dic, KEY_POSITION);

    public bool isImportant { get; private set; } = DicTools.GetValueBool(dic, KEY_IS_IMPORTANT);

    /// <summary>The description of a list, the notes of a task.</summary>
    public abstract string? details { get; }

    /// <summary>The line that the user reads.</summary>
    public string label => string.IsNullOrEmpty(details) ? title ?? "" : $"{title} ({details})";

    public void SetPosition(int newPosition) => position = newPosition;

    /// <summary>Takes the values of a newer record of the same kind.</summary>
    public virtual void UpdateData(TodoRecord fresh) => (title, position, isImportant) = (fresh.title, fresh.position, fresh.isImportant);
}

/// <summary>Sequences of records, matched by their ids.</summary>
internal static class TodoRecords
{
    extension<T>(List<T> records) where T : TodoRecord
    {
        public T? WithId(string? id) => records.Find(record => record.id == id);

        /// <summary>Gives a known record the new values, adds an unknown one at the end. Answers with the one that is kept.</summary>
        public T Put(T fresh)
        {
            if (records.WithId(fresh.id) is { } known)
            {
                known.UpdateData(fresh);
                return known;
            }
            records.Add(fresh);
            return fresh;
        }

        /// <summary>Puts all fresh records and drops those that are not among them.</summary>
        public void Merge(List<T> fresh)
        {
            var kept = fresh.Select(records.Put).ToHashSet();
            records.RemoveAll(record => !kept.Contains(record));
        }

        /// <summary>Equal places keep their order.</summary>
        public void SortBy(Func<T, int> place)
        {
            var sorted = records.OrderBy(place).ToList();
            records.Clear();
            records.AddRange(sorted);
        }

        /// <summary>The named records take the positions 0, 1 and so on; the others keep theirs.</summary>
        public void Reorder(IEnumerable<string> orderedIds)
        {
            foreach (var (index, id) in orderedIds.Index())
                records.WithId(id)?.SetPosition(index);
            records.SortBy(record => record.position);
        }

        public void Move(int from, int to)
        {
            var moved = records[from];
            records.RemoveAt(from);
            records.Insert(to, moved);
        }
    }
}
