namespace Tovin.Foundation.Tests;

public class AppLogTests
{
    [Fact]
    public void ReportsErrorsAndNeverThrows()
    {
        var errors = new List<string>();
        void Listen(string line)
        {
            errors.Add(line);
            throw new InvalidOperationException("a listener that fails");
        }
        AppLog.onError += Listen;
        // A file stands where the folder should be.
        Environment.SetEnvironmentVariable("TOVIN_DATA", typeof(AppLog).Assembly.Location);
        try
        {
            AppLog.Warning("only a warning");
            AppLog.Error("it broke", new FormatException("the reason"));
        }
        finally
        {
            Environment.SetEnvironmentVariable("TOVIN_DATA", TestFolder.Path);
            AppLog.onError -= Listen;
        }

        var line = Assert.Single(errors);
        Assert.Contains("it broke", line);
        Assert.Contains("the reason", line);
    }

    [Fact]
    public void StaysSmall()
    {
        AppLog.Info(new string('x', 1_100_000));
        for (var i = 0; i < 300; i++)
            AppLog.Info($"line {i}");

        Assert.EndsWith("line 299", File.ReadAllText(Path.Combine(AppPaths.data, "log.txt")).TrimEnd());
        Assert.InRange(new FileInfo(Path.Combine(AppPaths.data, "log.txt")).Length, 1, 100_000);
        Assert.True(File.Exists(Path.Combine(AppPaths.data, "log.old.txt")));
    }
}
