/*
 * Checks the sprite cache and its record files: delayed saving, ageing, deletion, and refusal of
 * bad ids and damaged files. The library is static, so each test gets a temporary folder, a fake
 * clock and an id of its own, and Dispose puts folder and clock back. SetSprite and
 * UpdateTimestamp queue records, ApplySaving writes them, and SpriteInfo.Load reads them. Logged
 * errors gather in the recorder, where tests count them.
 */
using Microsoft.Extensions.Time.Testing;
using SkiaSharp;
using Tovin.Foundation;
using Tovin.Toolbox.Sprites;

namespace Tovin.Toolbox.Tests.Sprites;

public sealed class SpriteLibraryTests : IDisposable
{
    private readonly string _root = Directory.CreateTempSubdirectory("tovin-sprites-").FullName;
    private readonly FakeTimeProvider _time = new();
    private readonly ErrorRecorder _errors = [];
    private readonly SKBitmap _picture = new(3, 2);

    /// <summary>The library forgets nothing while the process lives.</summary>
    private readonly string _id = Guid.NewGuid().ToString();

    public SpriteLibraryTests()
    {
        Clock.provider = _time;
        SpriteLibrary.SetDirPath(_root + "/images/");
        _picture.Erase(new SKColor(200, 100, 50));
    }

    private string RecordFile => SpriteLibrary.GetDirPath() + _id;

    public void Dispose()
    {
        Clock.provider = TimeProvider.System;
        SpriteLibrary.SetDirPath(null);
        _errors.Dispose();
        _picture.Dispose();
        Directory.Delete(_root, recursive: true);
    }

    [Theory]
    [InlineData(EncodeFormat.PNG, 0)]
    [InlineData(EncodeFormat.JPG, 4)]
    public void RecordsReachTheDiskOneACallAndComeBack(EncodeFormat format, int tolerance)
    {
        SpriteLibrary.SetSprite(_id + ".new", null, "ignored", format, saveSprite: true);
        SpriteLibrary.SetSprite(_id, _picture, "last May", format, saveSprite: true);
        SpriteLibrary.ApplySaving();
        // The first call wrote the record that was queued first, so this one is not on disk yet.
        Assert.Null(SpriteInfo.Load(_id));
        SpriteLibrary.ApplySaving();
        _time.Advance(TimeSpan.FromSeconds(59));

        var (loaded, missing) = (SpriteInfo.Load(_id)!, SpriteInfo.Load(_id + ".new")!);
        Assert.Equal(("last May", format, 3, 2), (loaded.m_lastDate, loaded.m_format, loaded.GetSprite()!.Width, loaded.GetSprite()!.Height));
        Assert.InRange(loaded.GetSprite()!.GetPixel(2, 1).Red, 200 - tolerance, 200 + tolerance);
        // A record without a picture does not keep the date it was given.
        Assert.Equal(("", null), (missing.m_lastDate, missing.GetSprite()));
        Assert.True(loaded.IsRecent());
        // This makes 60 seconds since the record was set, and the limit itself is no longer
        // recent.
        _time.Advance(TimeSpan.FromSeconds(1));
        Assert.False(loaded.IsRecent());
    }

    [Theory]
    [InlineData(true, 30, true)]
    [InlineData(true, 60, false)]
    [InlineData(false, 4, true)]
    [InlineData(false, 10, false)]
    public void APictureAndItsAbsenceAgeDifferently(bool hasPicture, int minutes, bool isFresh)
    {
        SpriteLibrary.SetSprite(_id, hasPicture ? _picture : null, "", EncodeFormat.PNG, saveSprite: false);
        _time.Advance(TimeSpan.FromMinutes(minutes));
        // The variable starts with a picture, so the test sees that a stale or empty record sets
        // it to null.
        var texture = _picture;
        Assert.Equal(isFresh, SpriteLibrary.GetSpriteWithDelayMax(_id, ref texture, 60, 5));
        Assert.Same(hasPicture && isFresh ? _picture : null, texture);

        SpriteLibrary.UpdateTimestamp(_id, saveSprite: false);
        Assert.True(SpriteLibrary.GetSpriteWithDelayMax(_id, ref texture, 60, 5));
    }

    [Fact]
    public void ADeletedPictureStaysDeleted()
    {
        SpriteLibrary.SetSprite(_id, _picture, "", EncodeFormat.PNG, saveSprite: true);
        SpriteLibrary.ApplySaving();
        // Two saves are waiting when the picture is deleted. If one stayed queued, ApplySaving
        // would write the file again.
        SpriteLibrary.UpdateTimestamp(_id, saveSprite: true);
        SpriteLibrary.UpdateTimestamp(_id, saveSprite: true);
        SpriteLibrary.BeginRequest(_id);
        SpriteLibrary.DeleteSprite(_id);
        SpriteLibrary.ApplySaving();
        Assert.Equal((false, false, false), (File.Exists(RecordFile), SpriteLibrary.HasSprite(_id), SpriteLibrary.IsBeingRequested(_id)));
    }

    [Fact]
    public void NoIdLeadsOutOfTheFolder()
    {
        var outside = Path.Combine(_root, "outside");
        File.WriteAllText(outside, "kept");
        // A valid record first creates the folder, so that the listing below works and shows
        // exactly this file.
        new SpriteInfo(_id).Save();
        foreach (var id in new[] { "../outside", outside, @"..\outside", "..", "", "a\0b" })
        {
            // Saving would overwrite the outside file and deleting would remove it, and both would
            // break the check for "kept".
            new SpriteInfo(id).Save();
            new SpriteInfo(id).Delete();
            Assert.Null(SpriteInfo.Load(id));
        }
        Assert.Equal("kept", File.ReadAllText(outside));
        Assert.Equal([RecordFile], Directory.GetFiles(SpriteLibrary.GetDirPath()));
        Assert.Empty(_errors);
    }

    [Theory]
    [InlineData(EncodeFormat.PNG)]
    [InlineData(EncodeFormat.JPG)]
    public void ADamagedFileIsNoRecordAndIsLogged(EncodeFormat format)
    {
        new SpriteInfo(_id, "date", _picture, format).Save();
        var whole = File.ReadAllBytes(RecordFile);
        // Steps are one byte up to a length of 39 and then grow, so the head is tested densely and
        // the picture data more sparsely.
        for (var length = 0; length < whole.Length; length += 1 + length / 40)
        {
            _errors.Clear();
            File.WriteAllBytes(RecordFile, whole[..length]);
            Assert.Null(SpriteInfo.Load(_id));
            Assert.Single(_errors);
        }

        var random = new Random(1);
        for (var round = 0; round < 200; round++)
        {
            _errors.Clear();
            // A fresh copy keeps damage from adding up between rounds.
            var damaged = whole.ToArray();
            random.NextBytes(damaged.AsSpan(random.Next(whole.Length - 4), 4));
            File.WriteAllBytes(RecordFile, damaged);
            // Four changed bytes may still leave a loadable record, so null is not demanded. The
            // rule is one error for a refused record and none for a loaded one.
            Assert.Equal(SpriteInfo.Load(_id) is null ? 1 : 0, _errors.Count);
        }
    }

    [Fact]
    public void APictureThatClaimsGigabytesIsNotDecoded()
    {
        new SpriteInfo(_id, "", _picture, EncodeFormat.JPG).Save();
        var bytes = File.ReadAllBytes(RecordFile);
        // Finds the JPEG frame header. After the marker, the length and the precision, five bytes
        // in all, come two bytes of height and two of width. Filled with 0x50 they claim 20560 by
        // 20560 pixels, about 1.7 GB at four bytes each.
        var frameHeader = bytes.AsSpan().IndexOf<byte>([0xFF, 0xC0, 0x00, 0x11]);
        bytes.AsSpan(frameHeader + 5, 4).Fill(0x50);
        File.WriteAllBytes(RecordFile, bytes);

        Assert.Null(SpriteInfo.Load(_id));
        Assert.Contains("usable size", Assert.Single(_errors));
    }
}
