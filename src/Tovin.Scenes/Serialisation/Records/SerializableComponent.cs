namespace Tovin.Scenes.Serialisation;

/// <summary>What is saved of one component.</summary>
public abstract class SerializableComponent
{
    /// <summary>Whether the record is worth writing when it holds nothing but its type.</summary>
    public virtual bool IsTypeAloneEnough => true;

    /// <summary>The type of the component that the record stands for.</summary>
    public abstract Type GetSerializedType();

    /// <summary>The record as a JSON value, normally an object.</summary>
    public abstract object? ExportData();

    /// <summary>The record as it is written, with its type; null when there is nothing to write.</summary>
    public object? GetExportedData()
    {
        var data = ExportData();
        if (data is not Dictionary<string, object?> map)
            return data;
        if (map.Count == 0)
            return null;
        map.TryAdd("type", GetSerializedType().FullName);
        return map.Count > 1 || IsTypeAloneEnough ? map : null;
    }
}
