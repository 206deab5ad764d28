/*
 * Shows one app as a button that is styled like a plain one. Init fills in the texts and the
 * symbol and wires the click; LoadPicture may follow, and puts a picture in place of the symbol.
 * Both return the view, so the calls can be chained.
 */
using Avalonia.Automation;
using Avalonia.Controls;
using FluentIcons.Common;

namespace Tovin.Documents;

/// <summary>A recommended app: opens its page in the browser.</summary>
public partial class UsefulAppView : Button
{
    private const int IconPixels = 144;

    public UsefulAppView() => InitializeComponent();

    protected override Type StyleKeyOverride => typeof(Button);

    public UsefulAppView Init(string title, string url, string description, Symbol sprite)
    {
        (_title.Text, _url.Text, _description.Text, _icon.Symbol) = (title, DocumentAddress.ShortLink(url), description, sprite);
        AutomationProperties.SetName(this, title);
        AutomationProperties.SetHelpText(this, $"{description} {L.Get("UsefulAppView_OpensBrowser")}");
        // Each call adds a handler, so call Init once for a view, or one click opens the page
        // twice.
        Click += (_, _) => AppManager.instance!.Run(() => OutsideLink.OpenAsync(url));
        return this;
    }

    /// <summary>Any kept copy will do.</summary>
    public UsefulAppView LoadPicture(string url)
    {
        this.WhileAttached(lifetime => lifetime.Run(async () =>
        {
            var loading = AppManager.instance!.spriteManager.LoadTexture(url, DateTime.UnixEpoch, IconPixels, mayBeOutside: true);
            _picture.Source = await loading.WaitAsync(lifetime.closing);
            // Without a picture the symbol stays.
            _icon.IsVisible = _picture.Source == null;
        }));
        return this;
    }
}
