using Avalonia.Headless.XUnit;
using Tovin.Gallery;

namespace Tovin.Tests;

/// <summary>Opens every screen, popup and control of the gallery. With TOVIN_PICTURES=folder it keeps their pictures.</summary>
public class SceneTests
{
    [AvaloniaTheory]
    [InlineData("rivage")]
    [InlineData("rivage_dark")]
    public async Task EverySceneOpensWithoutErrorOrMissingText(string skin)
    {
        var faults = new List<string>();
        void AddError(string line) => faults.Add(line);
        void AddMissing(string id) => faults.Add("No text for " + id);
        AppLog.onError += AddError;
        L.onMissing += AddMissing;
        try
        {
            await Pictures.WriteAsync(Environment.GetEnvironmentVariable("TOVIN_PICTURES"), [skin], []);
        }
        finally
        {
            AppLog.onError -= AddError;
            L.onMissing -= AddMissing;
        }
        Assert.Empty(faults);
    }
}
