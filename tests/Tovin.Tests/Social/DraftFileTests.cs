using Avalonia.Headless.XUnit;
using Tovin.Social;

namespace Tovin.Tests.Social;

/// <summary>One person writes in two windows at once.</summary>
public sealed class DraftFileTests : ProgramTest
{
    [AvaloniaFact]
    public async Task Each_window_keeps_the_other_ones_unsent_words_also_when_it_signs_out()
    {
        await OpenAsAsync();
        var (first, second) = (new Drafts(app.account, app.authManager), new Drafts(app.account, app.authManager));
        first.Of(1).SetText("Du premier");
        await KeepAsync(("Du premier", ""));
        second.Of(2).SetText("Du second");
        await KeepAsync(("Du premier", "Du second"));

        using (new FileStream(Path.Combine(AppPaths.data, "window-2.lock"), FileMode.OpenOrCreate, FileAccess.Read, FileShare.None))
            first.Forget();
        Assert.Equal(("", "Du second"), Read());
        first.Forget(); // now the only window
        Assert.Equal(("", ""), Read());

        (string, string) Read()
        {
            var stored = new Drafts(app.account, app.authManager);
            return (stored.Of(1).text, stored.Of(2).text);
        }

        async Task KeepAsync((string, string) expected)
        {
            Pass(TimeSpan.FromSeconds(2));
            await UntilAsync(() => Read() == expected);
        }
    }
}
