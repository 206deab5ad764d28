using Tovin.Foundation;
using Tovin.Toolbox.Randomness;

namespace Tovin.Toolbox.Global;

// The ".enc" files are written before packaging and read from the package. They keep no secret: see RC4.
public static partial class GlobalTools
{
    private const string EncryptedExtension = ".enc";

    /// <summary>Writes to exactly that path.</summary>
    /// <exception cref="InvalidOperationException">No key is set.</exception>
    public static void SaveEncryptedTextFile(string? sPath, string? sContent)
    {
        if (sPath is not null)
            File.WriteAllBytes(sPath, new RC4().Encrypt(sContent ?? "") ?? throw new InvalidOperationException("No key is set for encrypted files."));
    }

    /// <summary>The text of a packaged file, named without its extension; null without the file or without a key.</summary>
    public static string? LoadEncryptedTextFile(string sPath)
    {
        var text = new RC4().EncryptToString(LoadBinaryFile(sPath, EncryptedExtension));
        if (text is null)
            AppLog.Warning($"Unable to load {sPath}{EncryptedExtension}");
        return WithoutMark(text);
    }
}
