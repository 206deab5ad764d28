using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;
using Avalonia.Media.Imaging;

namespace Tovin.Accounts;

/// <summary>The round picture of a person, with a drawing for people who have none.</summary>
public class AvatarView : Panel
{
    private readonly Image _picture = new() { Stretch = Stretch.UniformToFill, IsVisible = false };
    private string? _url;

    public AvatarView()
    {
        Children.Add(new DefaultAvatarSkin());
        Children.Add(_picture);
    }

    /// <summary>Shows the picture of an address as soon as it is there.</summary>
    public async Task ShowAsync(string? url, DateTime updatedAt)
    {
        _url = url;
        var picture = await AppManager.instance!.spriteManager.LoadTexture(url, updatedAt, PixelWidth);
        if (_url != url)
            return; // somebody else's by now
        _picture.Source = picture;
        _picture.IsVisible = picture != null;
    }

    /// <summary>Shows a picture that has no address yet.</summary>
    public void Show(Bitmap picture)
    {
        _url = null;
        _picture.Source = picture;
        _picture.IsVisible = true;
    }

    /// <summary>Sharp on dense screens too.</summary>
    private int PixelWidth => double.IsNaN(Width) ? 0 : (int)(Width * 3);

    protected override Size ArrangeOverride(Size final)
    {
        Clip = new EllipseGeometry(new Rect(final));
        return base.ArrangeOverride(final);
    }
}
