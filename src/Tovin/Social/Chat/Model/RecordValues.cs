using System.Globalization;

namespace Tovin.Social;

/// <summary>The members of the server's records that may be missing.</summary>
internal static class RecordValues
{
    extension(Dictionary<string, object?>? map)
    {
        public int? NullableInt(string key) => DicTools.GetValue(map, key) is { } value ? ConvertTools.ToInt32(value) : null;

        /// <summary>The earliest date when it cannot be read.</summary>
        public DateTime LocalTime(string key) =>
            DateTime.TryParse(DicTools.GetValueString(map, key), CultureInfo.InvariantCulture, out var time) ? time : DateTime.MinValue;
    }
}
