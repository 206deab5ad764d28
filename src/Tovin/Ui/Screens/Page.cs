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
        if (change.Property == ContextProperty || change.Property == FontSizeProperty || change.Property == Layout.ShapeProperty)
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

    protected override Size MeasureOverride(Size available)
    {
        // The other pieces are measured while they are placed. Measured twice, they would keep their old layout when a text in them changes.
        Place(available, (child, rect) => (child as ScrollViewer)?.Measure(rect.Size));
        return new Size(double.IsInfinity(available.Width) ? ColumnWidth : available.Width, double.IsInfinity(available.Height) ? Children.Sum(c => c.DesiredSize.Height) : available.Height);
    }

    protected override Size ArrangeOverride(Size final)
    {
        Place(final, (child, rect) => child.Arrange(rect));
        return final;
    }

    private void Place(Size size, Action<Control, Rect> put)
    {
        var (header, context, scroll, fade, main) = (Children[0], Children[1], (ScrollViewer)Children[2], Children[3], Children[4]);
        var covered = Layout.GetCovered(this);
        var side = IsRoomy ? Owner.ContextWidth : Math.Min(size.Width - 2 * Edge, ColumnWidth);
        var left = IsRoomy ? Edge : (size.Width - side) / 2;

        var y = Stack(header, 0);
        y = Stack(context, y);
        main.Measure(new Size(side, double.PositiveInfinity));
        var mainHeight = main.DesiredSize.Height;

        if (IsRoomy)
        {
            put(main, new Rect(left, Math.Min(y + Gap, Math.Max(y, size.Height - mainHeight)), side, mainHeight));
            var contentLeft = left + side + Edge;
            var width = Math.Max(0, size.Width - contentLeft);
            var toMiddle = Math.Max(0, (size.Width - Owner.ContentWidth) / 2 - contentLeft);
            var inset = Math.Max(Edge, width - toMiddle - Owner.ContentWidth);
            PutScroll(new Rect(contentLeft, 0, width, size.Height), new Thickness(toMiddle, Gap, inset, Gap * 2));
            put(fade, default);
            Layout.SetCovered(scroll, 0);
            return;
        }
        var mainTop = Math.Max(y, size.Height - covered - mainHeight - (covered > 0 ? 0 : Gap));
        put(main, new Rect(left, mainTop, side, mainHeight));
        // Content fades out above the main button. Without one it goes on under the navigation bar.
        var (bottom, stillCovered) = mainHeight > 0 ? (mainTop, 0) : (size.Height, covered);
        Layout.SetCovered(scroll, stillCovered);
        PutScroll(new Rect(0, y, size.Width, Math.Max(0, bottom - y)), new Thickness(left, 4, left, stillCovered + Gap));
        put(fade, mainHeight > 0 ? new Rect(left, bottom - Gap, side, Gap) : default);

        double Stack(Control piece, double top)
        {
            piece.Measure(new Size(side, double.PositiveInfinity));
            put(piece, new Rect(left, top, side, piece.DesiredSize.Height));
            return top + piece.DesiredSize.Height;
        }

        void PutScroll(Rect rect, Thickness padding)
        {
            ((Control)scroll.Content!).Margin = padding;
            put(scroll, rect);
        }
    }
}
