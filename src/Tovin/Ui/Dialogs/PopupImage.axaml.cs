using Avalonia.Controls;
using Avalonia.Media;

namespace Tovin.Ui;

/// <summary>A picture, or a text in its place, with the link that belongs to it.</summary>
public partial class PopupImage : Popup
{
    private string? _url;

    public PopupImage()
    {
        InitializeComponent();
        _link.Click += (_, _) => Run(() => WebLink.OpenAsync(_url));
        SetUrl(null);
    }

    public void SetTexture(IImage? texture)
    {
        _picture.Source = texture;
        ShowContent();
    }

    /// <summary>A text takes the place of the picture.</summary>
    public void SetBody(string? body)
    {
        _body.Text = body;
        ShowContent();
    }

    /// <summary>Offers the link when it leads to a web page; anything else is not offered.</summary>
    public void SetUrl(string? url)
    {
        _url = WebLink.TryRead(url, false, out _) ? url : null;
        Foot = _url != null ? _link : null;
    }

    /// <summary>The whole picture is seen at once.</summary>
    protected override void OnSizeChanged(SizeChangedEventArgs e)
    {
        base.OnSizeChanged(e);
        _picture.MaxHeight = Math.Max(200, e.NewSize.Height - 260);
    }

    private void ShowContent()
    {
        _body.IsVisible = !string.IsNullOrEmpty(_body.Text);
        _frame.IsVisible = !_body.IsVisible && _picture.Source != null;
    }
}
