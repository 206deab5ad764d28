using System.Globalization;

namespace Tovin.Server;

/// <summary>The members of the server's records that may be missing.</summary>
internal static class RecordValues
{
    extension(Dictionary<string, object?>? map)
    {
        public int? NullableInt(string key) => DicTools.GetValue(map, key) is { } value ? ConvertTools.ToInt32(value) : null;

        /// <summary>The objects of an array; whatever else it holds is passed over.</summary>
        public List<T> Records<T>(string key, Func<Dictionary<string, object?>, T> read) =>
            [.. (DicTools.GetValueList(map, key) ?? []).OfType<Dictionary<string, object?>>().Select(read)];

        /// <summary>The earliest date when it cannot be read.</summary>
        public DateTime LocalTime(string key) =>
            DateTime.TryParse(DicTools.GetValueString(map, key), CultureInfo.InvariantCulture, out var time) ? time : DateTime.MinValue;
    }
}
