using Tovin.Wellbeing;

namespace Tovin.Reflective;

/// <summary>Every version of every synthesis, page by page.</summary>
public partial class MenuReflectiveSynthesesAll : Menu
{
    public const int PAGE_SIZE = 20;

    private readonly AppManager _app = AppManager.instance!;
    private readonly List<ReflectiveSynthesis> _loaded = [];
    private bool _isLoading;
    private bool _isOpening;

    public MenuReflectiveSynthesesAll()
    {
        InitializeComponent();
        _loadMoreButton.Click += (_, _) => Run(LoadPageAsync);
    }

    public override bool showsNavBar => true;

    public override void OnMenuStartOpening()
    {
        base.OnMenuStartOpening();
        if (_loaded.Count == 0)
            Run(LoadPageAsync);
    }

    private async Task LoadPageAsync()
    {
        if (_isLoading)
            return;
        _isLoading = true;
        _error.Hide();
        var page = await _app.LoadQuietlyAsync(() => new WebServiceApiReflectiveSynthesisListAll(PAGE_SIZE, _loaded.Count).ReadAsync(closing));
        _isLoading = false;
        if (page != null)
            ShowPage(page);
        else if (_loaded.Count == 0)
            _notice.ShowFailure(() => Run(LoadPageAsync));
        else
            _error.Show("ReflectiveError_Generic");
    }

    private void ShowPage(ReflectiveSynthesisList page)
    {
        _loaded.AddRange(page.items);
        _cardParent.UpdateRows(_loaded, synthesis => new ReflectiveSynthesisCard().SetSynthesis(synthesis, tapped => Run(() => OpenAsync(tapped.id))));
        _notice.Show(_loaded.Count == 0 ? "MenuReflectiveSyntheses_Empty" : null);
        if (_loadMoreButton.IsFocused)
            _cardParent.Reveal(page.items.FirstOrDefault())?.Focus();
        if (_loaded.Count < page.total)
            _loadMoreButton.IsVisible = true;
        else
            _loadMoreButton.HideKeepingFocusIn(this);
    }

    private async Task OpenAsync(int id)
    {
        if (_isOpening)
            return;
        _isOpening = true;
        _error.Hide();
        if (await _app.LoadQuietlyAsync(() => new WebServiceApiReflectiveSynthesisGet(id).ReadAsync(closing)) is not { } synthesis)
            _error.Show("ReflectiveError_Generic");
        else if (_app.menuManager.currentMenu == this) // the editor that has led here keeps what is being written in it
            await _app.menuManager.OpenAnotherAsync<MenuReflectiveSynthesisEditor>(editor => editor.SetViewSynthesis(synthesis));
        _isOpening = false;
    }
}
