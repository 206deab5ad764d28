namespace Tovin.Documents;

/// <summary>Something that the user's establishment publishes.</summary>
public sealed class EstablishmentDocument(Dictionary<string, object?> first) : DocumentRecord(first)
{
    public const string SOURCE_ESTABLISHMENT = "establishment";

    public string? establishmentId => Text(KEY_ESTABLISHMENT_ID);

    public string? title => Text("title");

    public string? fileUrl => Text("file_url");

    public string? imageUrl => Text("image_url");

    public string? thumbnailUrl => Text("thumbnail_url");

    public int position => Number("position") ?? 0;

    public DateTime createdAt => Time("created_at");

    public string? establishmentName => Text("establishment_name");

    public string? establishmentSlug => Text("establishment_slug");

    public string? source => Text("source");

    /// <summary>The others are documents of users, which a server may list here too.</summary>
    public bool IsOwnedByEstablishment => source is null or SOURCE_ESTABLISHMENT;
}
