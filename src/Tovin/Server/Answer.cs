namespace Tovin.Server;

/// <summary>How a call reads its answer into records. A reader that misses something throws, and the call has failed.</summary>
public static class Answer
{
    /// <summary>An object.</summary>
    public static Func<object?, T> Object<T>(Func<Dictionary<string, object?>, T> read) => json =>
        read(json as Dictionary<string, object?> ?? throw new FormatException("An object was expected"));

    /// <summary>An array of objects.</summary>
    public static Func<object?, List<T>> List<T>(Func<Dictionary<string, object?>, T> read) => json =>
        (json as List<object?> ?? throw new FormatException("An array was expected")).Select(Object(read)).ToList();

    /// <summary>One page of a list, with the number of all its records.</summary>
    public static Func<object?, Paged<T>> Page<T>(Func<Dictionary<string, object?>, T> read) =>
        Object(page => new Paged<T>(page.NeedList("items", read), DicTools.GetValueInt32(page, "total")));

    /// <summary>The members without which a record makes no sense. The others are read with <see cref="DicTools"/>.</summary>
    extension(Dictionary<string, object?> record)
    {
        /// <summary>A number above 0.</summary>
        public int NeedId(string key = "id") => DicTools.GetValueInt32(record, key) is > 0 and var id ? id : throw Missing(key);

        /// <summary>A text that is not empty.</summary>
        public string NeedText(string key) => DicTools.GetValueString(record, key) is { Length: > 0 } text ? text : throw Missing(key);

        public bool NeedBool(string key) => DicTools.GetValue(record, key) as bool? ?? throw Missing(key);

        public Dictionary<string, object?> NeedObject(string key) => DicTools.GetValueDictionary(record, key) ?? throw Missing(key);

        public List<T> NeedList<T>(string key, Func<Dictionary<string, object?>, T> read) => List(read)(DicTools.GetValue(record, key));
    }

    private static FormatException Missing(string key) => new($"\"{key}\" is missing");
}

/// <summary>One page of a list.</summary>
public sealed record Paged<T>(List<T> items, int total);
