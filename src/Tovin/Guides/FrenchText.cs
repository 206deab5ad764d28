namespace Tovin.Guides;

/// <summary>A text of the server, which is in French only. Each time it is read it addresses the user as they have chosen by then.</summary>
public readonly record struct FrenchText(string tu, string vous)
{
    public static implicit operator string(FrenchText text) => text.ToString();

    /// <summary>A server that knows one form only sends it under the plain key.</summary>
    public static FrenchText Read(Dictionary<string, object?>? record, string key)
    {
        var plain = DicTools.GetValueString(record, key) ?? "";
        return new(plain, DicTools.GetValueString(record, key + "_vous") ?? plain);
    }

    public override string ToString() => L.isFormal ? vous : tu;
}
