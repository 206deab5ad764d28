using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.Presenters;
using Avalonia.Controls.Primitives;
using Avalonia.Threading;

namespace Tovin;

/// <summary>
/// The frame of most screens: header, context (tabs, filters), scrolled content and one main action.
/// In a roomy window header, context and main action move into a column beside the content.
/// </summary>
public class Page : ContentControl
{
    public static readonly StyledProperty<object?> HeaderProperty = AvaloniaProperty.Register<Page, object?>(nameof(Header));
    public static readonly StyledProperty<object?> ContextProperty = AvaloniaProperty.Register<Page, object?>(nameof(Context));
    public static readonly StyledProperty<object?> MainProperty = AvaloniaProperty.Register<Page, object?>(nameof(Main));
    public static readonly StyledProperty<double> ContentWidthProperty = AvaloniaProperty.Register<Page, double>(nameof(ContentWidth), 720);
    public static readonly StyledProperty<double> ContextWidthProperty = AvaloniaProperty.Register<Page, double>(nameof(ContextWidth), 320);

    private ContentPresenter? _dockedContext;
    private ContentPresenter? _scrolledContext;

    public object? Header { get => GetValue(HeaderProperty); set => SetValue(HeaderProperty, value); }

    public object? Context { get => GetValue(ContextProperty); set => SetValue(ContextProperty, value); }

    /// <summary>The main action, docked at the foot.</summary>
    public object? Main { get => GetValue(MainProperty); set => SetValue(MainProperty, value); }

    /// <summary>The greatest width of the content in a roomy window.</summary>
    public double ContentWidth { get => GetValue(ContentWidthProperty); set => SetValue(ContentWidthProperty, value); }

    public double ContextWidth { get => GetValue(ContextWidthProperty); set => SetValue(ContextWidthProperty, value); }

    /// <summary>With large text such a context would fill half the window: it then scrolls with the content, unless it stands beside it.</summary>
    public bool HasTallContext { get; set; }

    protected override void OnApplyTemplate(TemplateAppliedEventArgs e)
    {
        base.OnApplyTemplate(e);
        _dockedContext = e.NameScope.Find<ContentPresenter>("PART_Context");
        _scrolledContext = e.NameScope.Find<ContentPresenter>("PART_ScrolledContext");
        PlaceContext();
    }

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == ContextProperty || change.Property == Layout.HasLargeTextProperty || change.Property == Layout.ShapeProperty)
            PlaceContext();
    }

    private void PlaceContext()
    {
        if (_dockedContext == null || _scrolledContext == null)
            return;
        var scrolls = HasTallContext && UITextStyleManager.isLarge && Layout.GetShape(this) != WindowShape.Roomy;
        var (place, other) = scrolls ? (_scrolledContext, _dockedContext) : (_dockedContext, _scrolledContext);
        var focused = other.IsKeyboardFocusWithin ? TopLevel.GetTopLevel(this)?.FocusManager?.GetFocusedElement() : null;
        other.Content = null;
        place.Content = Context;
        if (focused != null)
            Dispatcher.UIThread.Post(() => focused.Focus(), DispatcherPriority.Loaded); // once it stands in its new place
    }
}

/// <summary>Places the pieces of a <see cref="Page"/> by the window's shape.</summary>
public class PagePanel : Panel
{
    private const double ColumnWidth = 560;
    private const double Gap = 16;

    static PagePanel()
    {
        AffectsMeasure<PagePanel>(Layout.ShapeProperty, Layout.CoveredProperty);
    }

    private Page Owner => (Page)TemplatedParent!;

    private bool IsRoomy => Layout.GetShape(this) == WindowShape.Roomy;

    private double Edge => Layout.GetShape(this) == WindowShape.Portrait ? 20 : 32;

    private ScrollViewer Scroll => (ScrollViewer)Children[2];

    /// <summary>
    /// All measuring is done here, and each piece is measured once: while it is placed it would ask for another measuring, without
    /// an end where the width is no whole number, and a second limit would keep its old layout when a text in it changes.
    /// </summary>
    protected override Size MeasureOverride(Size available)
    {
        var column = new Size(GetSide(available.Width), double.PositiveInfinity);
        foreach (var piece in Children.Where(piece => piece != Scroll))
            piece.Measure(column);
        var (places, padding) = Place(available);
        ((Control)Scroll.Content!).Margin = padding;
        Layout.SetCovered(Scroll, IsRoomy || Children[4].DesiredSize.Height > 0 ? 0 : Layout.GetCovered(this));
        Scroll.Measure(places[2].Size);
        return available;
    }

    protected override Size ArrangeOverride(Size final)
    {
        foreach (var (piece, place) in Children.Zip(Place(final).places))
            piece.Arrange(place);
        return final;
    }

    /// <summary>The width of what does not scroll.</summary>
    private double GetSide(double width) => IsRoomy ? Owner.ContextWidth : Math.Max(0, Math.Min(width - 2 * Edge, ColumnWidth));

    /// <summary>Where each child stands, and what the scrolled content keeps free around it.</summary>
    private (Rect[] places, Thickness padding) Place(Size size)
    {
        var side = GetSide(size.Width);
        var left = IsRoomy ? Edge : (size.Width - side) / 2;
        var header = new Rect(left, 0, side, Children[0].DesiredSize.Height);
        var context = new Rect(left, header.Bottom, side, Children[1].DesiredSize.Height);
        var (top, mainHeight) = (context.Bottom, Children[4].DesiredSize.Height);
        if (IsRoomy)
        {
            var main = new Rect(left, Math.Min(top + Gap, Math.Max(top, size.Height - mainHeight)), side, mainHeight);
            var contentLeft = left + side + Edge;
            var width = Math.Max(0, size.Width - contentLeft);
            var toMiddle = Math.Max(0, (size.Width - Owner.ContentWidth) / 2 - contentLeft);
            var inset = Math.Max(Edge, width - toMiddle - Owner.ContentWidth);
            return ([header, context, new Rect(contentLeft, 0, width, size.Height), default, main], new Thickness(toMiddle, Gap, inset, Gap * 2));
        }
        var covered = Layout.GetCovered(this);
        var mainTop = Math.Max(top, size.Height - covered - mainHeight - (covered > 0 ? 0 : Gap));
        // Content fades out above the main button. Without one it goes on under the navigation bar.
        var (bottom, stillCovered) = mainHeight > 0 ? (mainTop, 0) : (size.Height, covered);
        var scroll = new Rect(0, top, size.Width, Math.Max(0, bottom - top));
        var fade = mainHeight > 0 ? new Rect(left, bottom - Gap, side, Gap) : default;
        return ([header, context, scroll, fade, new Rect(left, mainTop, side, mainHeight)], new Thickness(left, 4, left, stillCovered + Gap));
    }
}
