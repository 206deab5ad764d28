using System.Text;
using System.Text.Json;

namespace Tovin.Gallery;

/// <summary>
/// A model of a few nodes with the inputs and the output of a trained voice. It turns each phoneme id into <see cref="SamplesPerId"/>
/// samples of the value (id + speaker) × level × length scale, so that its sound tells what it was given.
/// </summary>
public sealed record TinyVoice(string Id, string Language = "fr", float Level = 0.005f, int Speakers = 1, string SpeakerId = "")
{
    public const int SamplesPerId = 64;

    /// <summary>The place of a symbol is its id.</summary>
    public const string Phonemes = "_^$ !,.:;?abdefhijklmnopstuvwyzæðøŋœɑɒɔəɛɜɡɥɪɲɹʁʃʊʌʒˈˌːθ\u0303";

    private const int Float = 1;
    private const int Int64 = 7;

    public string config => JsonSerializer.Serialize(new
    {
        audio = new { sample_rate = 16000 },
        language = new { family = Language },
        num_speakers = Speakers,
        phoneme_id_map = Phonemes.Index().ToDictionary(symbol => symbol.Item.ToString(), symbol => new[] { symbol.Index }),
    });

    /// <summary>The file, in the wire format of protocol buffers.</summary>
    public byte[] model => [.. Number(1, 8), .. Field(8, Number(2, 13)), .. Field(7, graph)];

    private byte[] graph =>
    [
        .. Node(Speakers > 1 ? "Add" : "Identity", "shifted", Speakers > 1 ? ["input", "sid"] : ["input"]),
        .. Field(1, [.. Text(1, "shifted"), .. Text(2, "values"), .. Text(4, "Cast"),
            .. Field(5, [.. Text(1, "to"), .. Number(3, Float), .. Number(20, 2)])]),
        .. Node("Gather", "stretch", "scales", "one"),
        .. Node("Mul", "scaled", "values", "stretch"),
        .. Node("Unsqueeze", "column", "scaled", "last"),
        .. Node("Mul", "output", "column", "levels"),
        .. Text(2, "tiny"),
        .. Constant("one", Int64, 1, BitConverter.GetBytes(1L)),
        .. Constant("last", Int64, 1, BitConverter.GetBytes(2L)),
        .. Constant("levels", Float, SamplesPerId, [.. Enumerable.Repeat(Level, SamplesPerId).SelectMany(BitConverter.GetBytes)]),
        .. Port(11, "input", Int64, 1, null),
        .. Port(11, "input_lengths", Int64, 1),
        .. Port(11, "scales", Float, 3),
        .. Speakers > 1 ? Port(11, "sid", Int64, 1) : [],
        .. Port(12, "output", Float, 1, null, SamplesPerId),
    ];

    /// <summary>Has the program's own server offer this voice, in place of an earlier one of its id, and answers with its folder.</summary>
    public string Publish()
    {
        var folder = Directory.CreateDirectory(Path.Combine(LocalServer.folder, "voices", Id)).FullName;
        File.WriteAllBytes(Path.Combine(folder, Id + ".onnx"), model);
        File.WriteAllText(Path.Combine(folder, Id + ".onnx.json"), config);
        File.WriteAllText(Path.Combine(folder, "voice.json"),
            JsonSerializer.Serialize(new { id = Id, displayIndex = 9, gender = "Neutral", languageCode = Language, speakerId = SpeakerId, license = "CC0" }));
        return folder;
    }

    private static byte[] Node(string operation, string output, params string[] inputs) =>
        Field(1, [.. inputs.SelectMany(input => Text(1, input)), .. Text(2, output), .. Text(4, operation)]);

    private static byte[] Constant(string name, int type, int count, byte[] data) =>
        Field(5, [.. Number(1, count), .. Number(2, type), .. Text(8, name), .. Field(9, data)]);

    /// <summary>An input or output; a size that is none varies.</summary>
    private static byte[] Port(int field, string name, int type, params int?[] sizes)
    {
        byte[] shape = [.. sizes.SelectMany(size => Field(1, size is { } known ? Number(1, known) : Text(2, "phonemes")))];
        return Field(field, [.. Text(1, name), .. Field(2, Field(1, [.. Number(1, type), .. Field(2, shape)]))]);
    }

    private static byte[] Text(int field, string text) => Field(field, Encoding.UTF8.GetBytes(text));

    private static byte[] Field(int field, byte[] content) => [.. VarInt(field << 3 | 2), .. VarInt(content.Length), .. content];

    private static byte[] Number(int field, int value) => [.. VarInt(field << 3), .. VarInt(value)];

    private static byte[] VarInt(int value) => value < 0x80 ? [(byte)value] : [(byte)(value | 0x80), .. VarInt(value >> 7)];
}
