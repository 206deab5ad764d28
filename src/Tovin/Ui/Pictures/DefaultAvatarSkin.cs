using Avalonia;
using Avalonia.Media;

namespace Tovin.Ui;

/// <summary>The round picture of people who have none, light or dark as the skin.</summary>
public class DefaultAvatarSkin : SvgPicture
{
    public DefaultAvatarSkin() => this.WhileAttached(lifetime =>
    {
        UISkinManager.onSkinChanged.Listen(lifetime, Apply);
        Apply();
    });

    public void Apply() =>
        Source = UISkinManager.currentModel.isDark ? "avatar-dark" : "avatar-light";

    public override void Render(DrawingContext context)
    {
        using (context.PushGeometryClip(new EllipseGeometry(new Rect(Bounds.Size))))
            base.Render(context);
    }
}
