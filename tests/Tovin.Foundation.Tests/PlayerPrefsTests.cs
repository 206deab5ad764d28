using System.Runtime.ExceptionServices;
using Avalonia.Threading;

namespace Tovin.Foundation.Tests;

public sealed class PlayerPrefsTests : IDisposable
{
    private readonly string _file = Path.Combine(Directory.CreateTempSubdirectory().FullName, "settings.json");

    public PlayerPrefsTests() => PlayerPrefs.Open(_file);

    public void Dispose() => Directory.Delete(Path.GetDirectoryName(_file)!, recursive: true);

    [Fact]
    public void KeepsSettingsOnceTheCurrentWorkIsDone()
    {
        PlayerPrefs.SetString("language", "1");
        PlayerPrefs.SetInt("count", -3);
        PlayerPrefs.SetFloat("zoom", 1.1f);
        PlayerPrefs.SetFloat("whole", 2);
        PlayerPrefs.SetInt("gone", 1);
        PlayerPrefsExt.SetDirty();
        PlayerPrefs.DeleteKey("gone");
        Dispatcher.UIThread.RunJobs();

        PlayerPrefs.Open(_file);

        Assert.Equal("1", PlayerPrefs.GetString("language"));
        Assert.Equal(-3, PlayerPrefs.GetInt("count"));
        Assert.Equal(1.1f, PlayerPrefs.GetFloat("zoom"));
        Assert.Equal(2f, PlayerPrefs.GetFloat("whole"));
        Assert.False(PlayerPrefs.HasKey("gone"));
        Assert.Equal(5, PlayerPrefs.GetInt("language", 5)); // stored as another type
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(_file));
    }

    [Theory]
    [InlineData("")]
    [InlineData("{\"language\":\"0\",\"fam")]
    [InlineData("\0\0\0\0")]
    public void SetsAnUnreadableFileAside(string content)
    {
        File.WriteAllText(_file, content);

        PlayerPrefs.Open(_file);
        PlayerPrefs.SetInt("new", 1);
        PlayerPrefs.Save();

        var aside = Assert.Single(Directory.GetFiles(Path.GetDirectoryName(_file)!, "*.unreadable"));
        Assert.Equal(content, File.ReadAllText(aside));
        Assert.Equal("{\"new\":1}", File.ReadAllText(_file));
    }

    [Fact]
    public void KeepsWhatAnotherProgramHoldsForAMoment()
    {
        PlayerPrefs.SetInt("kept", 1);
        PlayerPrefs.Save();
        var holder = new FileStream(_file, FileMode.Open, FileAccess.ReadWrite, FileShare.None);
        AppDomain.CurrentDomain.FirstChanceException += LetGo;

        PlayerPrefs.Open(_file);

        AppDomain.CurrentDomain.FirstChanceException -= LetGo;
        Assert.Equal(1, PlayerPrefs.GetInt("kept"));

        void LetGo(object? sender, FirstChanceExceptionEventArgs e)
        {
            if (e.Exception is IOException)
                holder.Dispose();
        }
    }

    [Fact]
    public void KeepsWhatASecondWindowHasSavedMeanwhile()
    {
        PlayerPrefs.SetInt("gone", 1);
        PlayerPrefs.SetInt("mine", 1);
        PlayerPrefs.Save();
        File.WriteAllText(_file, """{"gone":1,"mine":1,"theirs":2}""");

        PlayerPrefs.SetInt("mine", 3);
        PlayerPrefs.DeleteKey("gone");
        PlayerPrefs.Save();

        Assert.Equal("""{"mine":3,"theirs":2}""", File.ReadAllText(_file));
        Assert.Equal(2, PlayerPrefs.GetInt("theirs"));
    }

    [Fact]
    public async Task WaitsForASecondWindowThatIsSaving()
    {
        Directory.CreateDirectory(AppPaths.data);
        var theirs = SafeFile.TakeTurn();
        var saving = Task.Run(() =>
        {
            PlayerPrefs.SetInt("mine", 1);
            PlayerPrefs.Save();
        }, TestContext.Current.CancellationToken);
        Thread.Sleep(100);
        Assert.False(saving.IsCompleted);
        File.WriteAllText(_file, """{"theirs":2}""");
        theirs!.Dispose();
        await saving;

        Assert.Equal("""{"theirs":2,"mine":1}""", File.ReadAllText(_file));
    }

    [Fact]
    public void TriesAgainAfterAFailedWrite()
    {
        PlayerPrefs.SetInt("kept", 1);
        PlayerPrefs.Save();
        PlayerPrefs.SetInt("kept", 2);
        var obstacle = Directory.CreateDirectory(_file + ".new");
        PlayerPrefs.Save();
        Assert.Equal("{\"kept\":1}", File.ReadAllText(_file));

        obstacle.Delete();
        PlayerPrefsExt.Flush();

        Assert.Equal("{\"kept\":2}", File.ReadAllText(_file));
    }
}
