using System.IO.Compression;

namespace Tovin.Toolbox.Files;

/// <summary>ZIP archives in memory, as contents by file name. A damaged archive raises <see cref="InvalidDataException"/>.</summary>
public static class ZipTools
{
    /// <summary>The job that unpacks an archive.</summary>
    public class ThreadedDecompress : ThreadedJob
    {
        public required byte[] inData { get; init; }

        public Dictionary<string, byte[]>? outData { get; private set; }

        protected override void ThreadFunction() => outData = Decompress(inData);
    }

    // A few kilobytes of archive can unfold to gigabytes.
    private const long MaxUnpackedSize = 256 << 20;

    // Deflate packs no tighter than this, so an archive that claims more for its length lies.
    private const long MaxRatio = 1032;

    private static readonly uint[] ChecksumSteps = [.. Enumerable.Range(0, 256).Select(ChecksumStep)];

    public static byte[] Compress(IEnumerable<KeyValuePair<string, byte[]>> datasMemory)
    {
        using var bytes = new MemoryStream();
        using (var archive = new ZipArchive(bytes, ZipArchiveMode.Create))
        {
            foreach (var (name, content) in datasMemory)
            {
                using var entry = archive.CreateEntry(name).Open();
                entry.Write(content);
            }
        }
        return bytes.ToArray();
    }

    /// <summary>Stores one file as an archive.</summary>
    public static void QuickCompress(string sFilePath, string sZipFilePath) =>
        File.WriteAllBytes(sZipFilePath, Compress([new(Path.GetFileName(sFilePath), File.ReadAllBytes(sFilePath))]));

    /// <summary>The names come without their folders, so none leads out of a folder that it is written to.</summary>
    /// <exception cref="ArgumentException">Two files have the same name.</exception>
    public static Dictionary<string, byte[]> Decompress(byte[] datas)
    {
        using var archive = new ZipArchive(new MemoryStream(datas));
        var files = archive.Entries.Where(entry => NameOf(entry) is not ("" or "." or "..")).ToList();
        CheckSize(files, datas.Length);
        return files.ToDictionary(NameOf, Read);
    }

    /// <summary>The first file of that name in any folder; null when there is none.</summary>
    public static byte[]? DecompressFile(string filename, byte[] datas)
    {
        using var archive = new ZipArchive(new MemoryStream(datas));
        if (archive.Entries.FirstOrDefault(entry => NameOf(entry) == filename) is not { } file)
            return null;
        CheckSize([file], datas.Length);
        return Read(file);
    }

    private static string NameOf(ZipArchiveEntry entry) => Path.GetFileName(IOUtility.GetFileName(entry.FullName));

    private static void CheckSize(List<ZipArchiveEntry> files, int archiveLength)
    {
        var most = Math.Min(MaxUnpackedSize, archiveLength * MaxRatio);
        if (files.Any(file => file.Length < 0 || file.Length > most) || files.Sum(file => file.Length) > most)
            throw new InvalidDataException("The archive is damaged, or too large to unpack.");
    }

    private static byte[] Read(ZipArchiveEntry entry)
    {
        using var stream = entry.Open();
        var content = new byte[entry.Length];

        // The platform hands out damaged content without a word.
        if (stream.ReadAtLeast(content, content.Length, throwOnEndOfStream: false) < content.Length || Checksum(content) != entry.Crc32)
            throw new InvalidDataException($"The archive's file {entry.FullName} is damaged.");
        return content;
    }

    private static uint Checksum(byte[] content)
    {
        var sum = uint.MaxValue;
        foreach (var value in content)
            sum = ChecksumSteps[(byte)(sum ^ value)] ^ (sum >> 8);
        return ~sum;
    }

    private static uint ChecksumStep(int value)
    {
        var sum = (uint)value;
        for (var bit = 0; bit < 8; bit++)
            sum = (sum >> 1) ^ (sum & 1) * 0xEDB88320;
        return sum;
    }
}
