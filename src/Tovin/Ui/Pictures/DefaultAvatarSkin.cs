using Avalonia;
using Avalonia.Media;

namespace Tovin.Ui;

/// <summary>The round picture of people who have none, light or dark as the skin.</summary>
public class DefaultAvatarSkin : SvgPicture
{
    public DefaultAvatarSkin() => Apply();

    public void Apply() =>
        Source = UISkinManager.currentModel.isDark ? "avatar-dark" : "avatar-light";

    protected override void OnAttachedToVisualTree(VisualTreeAttachmentEventArgs e)
    {
        base.OnAttachedToVisualTree(e);
        UISkinManager.onSkinChanged += Apply;
        Apply();
    }

    protected override void OnDetachedFromVisualTree(VisualTreeAttachmentEventArgs e)
    {
        UISkinManager.onSkinChanged -= Apply;
        base.OnDetachedFromVisualTree(e);
    }

    public override void Render(DrawingContext context)
    {
        using (context.PushGeometryClip(new EllipseGeometry(new Rect(Bounds.Size))))
            base.Render(context);
    }
}
