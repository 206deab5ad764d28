using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;

namespace Tovin;

/// <summary>The round picture of a person; a drawing that suits the skin stands for people without one.</summary>
public class AvatarView : Panel
{
    private readonly SvgPicture _default = new();
    private readonly Image _picture = new() { Stretch = Stretch.UniformToFill, IsVisible = false };
    private string? _url;

    public AvatarView()
    {
        Children.Add(_default);
        Children.Add(_picture);
        ShowDefault();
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

    /// <summary>Sharp on dense screens too.</summary>
    private int PixelWidth => double.IsNaN(Width) ? 0 : (int)(Width * 3);

    protected override void OnAttachedToVisualTree(VisualTreeAttachmentEventArgs e)
    {
        base.OnAttachedToVisualTree(e);
        UISkinManager.onSkinChanged += ShowDefault;
        ShowDefault();
    }

    protected override void OnDetachedFromVisualTree(VisualTreeAttachmentEventArgs e)
    {
        base.OnDetachedFromVisualTree(e);
        UISkinManager.onSkinChanged -= ShowDefault;
    }

    protected override Size ArrangeOverride(Size final)
    {
        Clip = new EllipseGeometry(new Rect(final));
        return base.ArrangeOverride(final);
    }

    private void ShowDefault() => _default.Source = UISkinManager.currentModel.isDark ? "avatar-dark" : "avatar-light";
}
