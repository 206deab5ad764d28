using Avalonia;
using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>Shows the upper part of its content: a share from 0 to 1 of the height. At 0 nothing in it can be reached.</summary>
public class Fold : Decorator
{
    public static readonly StyledProperty<double> ShareProperty = AvaloniaProperty.Register<Fold, double>(nameof(Share), 1);

    static Fold()
    {
        ClipToBoundsProperty.OverrideDefaultValue<Fold>(true);
        AffectsMeasure<Fold>(ShareProperty);
    }

    public double Share { get => GetValue(ShareProperty); set => SetValue(ShareProperty, value); }

    protected override Size MeasureOverride(Size available)
    {
        if (Child is not { } child)
            return default;
        child.IsVisible = Share > 0;
        child.Measure(available.WithHeight(double.PositiveInfinity));
        return child.DesiredSize.WithHeight(child.DesiredSize.Height * Share);
    }

    protected override Size ArrangeOverride(Size final)
    {
        Child?.Arrange(new Rect(0, 0, final.Width, Math.Max(final.Height, Child.DesiredSize.Height)));
        return final;
    }
}
