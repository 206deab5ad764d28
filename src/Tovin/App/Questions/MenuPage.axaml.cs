using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.VisualTree;

namespace Tovin.App;

/// <summary>One page of the questionnaire: its number, a question, and the scale or the switches that answer it.</summary>
public partial class MenuPage : UserControl, ITextLocalizer
{
    private int _numPage;
    private int _pageCount;

    public MenuPage()
    {
        InitializeComponent();
        Spoken.valueGetter = SpokenAnswer;
        _inputQuestion.AddHandler(PointerPressedEvent, (_, e) => e.PreventGestureRecognition(), RoutingStrategies.Tunnel); // a finger on the scale turns no page
        _inputQuestion.onValueChanged += OnInputChanged;
        OnInputChanged(_inputQuestion.value);
        L.AddTextLocalizerListener(this);
        if (UITextStyleManager.isLarge)
            MakeRoom();
    }

    /// <summary>What a screen reader says of the slider.</summary>
    private AccessibleElement Spoken => AccessibleElement.Ensure(_inputQuestion);

    /// <param name="answer">What answers the question in place of the scale.</param>
    public static MenuPage Of(string questionId, Control? answer = null)
    {
        var page = new MenuPage();
        TextLocalisation.SetId(page._question, questionId);
        page.Spoken.labelKey = questionId;
        if (answer != null)
        {
            page._rows.Children[^1] = answer;
            AccessibleElement.Ensure(answer).labelKey = questionId;
        }
        return page;
    }

    /// <param name="numPage">Counted from 1.</param>
    public void InitPage(int numPage, int pageCount)
    {
        (_numPage, _pageCount) = (numPage, pageCount);
        _mascot.Source = numPage == pageCount ? "mascot-Happy" : "mascot-Present";
        OnLanguageChanged();
    }

    /// <summary>The keyboard stands on the answer. Where both don't fit, it is the question that is seen first.</summary>
    public void TakeFocus()
    {
        _rows.GetVisualDescendants().OfType<InputElement>().FirstOrDefault(part => part.Focusable && part.IsEffectivelyVisible)?.Focus();
        _scroll.ScrollToHome();
    }

    public void OnLanguageChanged() => _questionLabel.Text = $"{L.Get("MenuQuestions_NumQuestion")} {_numPage}/{_pageCount}";

    /// <summary>The ends of the scale have words of their own.</summary>
    private string? SpokenAnswer() =>
        _inputQuestion.value == _inputQuestion.minValue ? L.Get("MenuQuestions_Left")
        : _inputQuestion.value == _inputQuestion.maxValue ? L.Get("MenuQuestions_Right")
        : _resultLabel.Text;

    /// <summary>The scale must be seen with its question, or one presses "next" without having answered.</summary>
    private void MakeRoom()
    {
        (_card.Margin, _card.Padding) = (new Thickness(8, 0), new Thickness(16, 12));
        (_question.Margin, _resultLabel.Margin) = (new Thickness(0, 0, 0, 8), default);
        _question.Classes.Replace(["Heading"]);
        _leftLabel.Margin = _rightLabel.Margin = default;
        ((Grid)_leftLabel.Parent!).ColumnDefinitions = new("*,12,*"); // the middle has no label then: the answer above says it
    }

    private void OnInputChanged(int value)
    {
        var side = Math.Sign(value - _inputQuestion.centerValue);
        TextLocalisation.SetId(_resultLabel, side < 0 ? "MenuQuestions_No" : side > 0 ? "MenuQuestions_Yes" : "MenuQuestions_Center");
        _scale.Classes.Set("left", side < 0);
        _scale.Classes.Set("right", side > 0);
        _leftLabel.Classes.Set("chosen", side < 0);
        _centerLabel.Classes.Set("chosen", side == 0);
        _rightLabel.Classes.Set("chosen", side > 0);
        Spoken.SetNodeProperties();
        _scale.BringIntoView();
    }
}
