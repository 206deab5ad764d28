using System.Text;

namespace Tovin.Backend.Tests;

public class FileKindTests
{
    [Theory]
    [InlineData("%PDF-1.7 ........", "x.pdf", "application/pdf", true)]
    [InlineData("RIFF....WEBPVP8 ", "x.webp", "image/webp", true)]
    [InlineData("PK\x03\x04............", "Notes.DOCX", "application/vnd.openxmlformats-officedocument.wordprocessingml.document", false)]
    [InlineData("PK\x03\x04............", "x.zip", "application/octet-stream", false)]
    [InlineData("<script>alert(1)", "x.png", "application/octet-stream", false)]
    [InlineData("", "x.jpg", "application/octet-stream", false)]
    public void Kind_follows_the_bytes(string start, string name, string contentType, bool opensInBrowser) =>
        Assert.Equal(new FileKind(contentType, opensInBrowser), FileKind.Of(Encoding.Latin1.GetBytes(start), name));
}
