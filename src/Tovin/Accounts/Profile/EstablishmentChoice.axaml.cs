using Avalonia.Controls;
using Avalonia.VisualTree;

namespace Tovin.Accounts;

/// <summary>Which establishment the user belongs to, and which of its campuses.</summary>
public partial class EstablishmentChoice : UserControl, ITextLocalizer
{
    private readonly UserManager _account = AppManager.instance!.userManager;

    /// <summary>At first the user's own alone.</summary>
    private List<UserEstablishment> _establishmentsList;
    private UserEstablishment? _selectedEstablishment;
    private bool _isLoading;

    /// <summary>Nothing can be chosen, and nothing is saved, before the server has told what there is.</summary>
    private bool _isReady;

    public EstablishmentChoice()
    {
        InitializeComponent();
        _establishmentsList = _account.establishment is { } own ? [own] : [];
        _establishmentDropdown.onValueChanged += OnEstablishmentChanged;
        _campusDropdown.onValueChanged += _ => Select(_campusDropdown.values);
        L.AddTextLocalizerListener(this);
        SelectOwn();
    }

    /// <summary>Something has been chosen that is not saved yet.</summary>
    public bool hasChanged => _isReady
        && (_selectedEstablishment?.id != _account.establishment?.id
            || !CampusIds().ToHashSet().SetEquals(_account.establishment?.campusesSelected.Select(campus => campus.id) ?? []));

    public void OnLanguageChanged()
    {
        _establishmentDropdown.options = [L.Get("PopupProfil_Field_EstablishmentNone"), .. _establishmentsList.Select(place => place.name ?? "")];
        _establishmentDropdown.interactable = _isReady;
        ShowCampuses();
    }

    /// <summary>Reads the establishments, unless they are there.</summary>
    public async Task LoadAsync(Lifetime popup)
    {
        if (_isReady || _isLoading)
            return;
        _isLoading = true;
        _notice.ShowLoading(popup);
        var page = await new WebServiceApiPublicGetEstablishments().ReadAsync(popup.closing);
        _isLoading = false;
        if (page == null)
        {
            _notice.ShowFailure(() => popup.Run(() => LoadAsync(popup)));
            return;
        }
        (_establishmentsList, _isReady) = (page.items, true);
        SelectOwn();
        if (_notice.IsKeyboardFocusWithin)
            _establishmentDropdown.FindDescendantOfType<Button>()?.Focus();
        _notice.Hide();
    }

    /// <summary>Saves a choice that has changed. False when the server did not take it.</summary>
    public async Task<bool> SaveAsync()
    {
        if (!hasChanged)
            return true;
        if (await new WebServiceApiUserPatchMe(_selectedEstablishment?.id, CampusIds()).ReadAsync() is not { } user)
            return false;
        _account.UpdateData(user);
        return true;
    }

    private List<int> CampusIds() =>
        [.. _campusDropdown.values.Where(option => option > 0).Select(option => _selectedEstablishment!.campuses[option - 1].id)];

    private void SelectOwn()
    {
        var index = _establishmentsList.FindIndex(place => place.id == _account.establishment?.id);
        _selectedEstablishment = index >= 0 ? _establishmentsList[index] : null;
        OnLanguageChanged();
        _establishmentDropdown.SetValueWithoutNotify(index + 1);
        SelectCampuses();
    }

    private void OnEstablishmentChanged(int option)
    {
        _selectedEstablishment = option > 0 ? _establishmentsList[option - 1] : null;
        ShowCampuses();
        SelectCampuses();
    }

    private void ShowCampuses()
    {
        var campuses = _selectedEstablishment?.campuses ?? [];
        _campusDropdown.emptyCaption = L.Get(_selectedEstablishment == null ? "PopupProfil_Field_CampusPickEstablishment" : "PopupProfil_Field_CampusNoneAvailable");
        _campusDropdown.options = campuses.Count > 0 ? [L.Get("PopupProfil_Field_CampusNone"), .. campuses.Select(campus => campus.name ?? "")] : [];
        _campusDropdown.interactable = _isReady && campuses.Count > 0;
    }

    /// <summary>Selects the campuses that the user chose before.</summary>
    private void SelectCampuses()
    {
        var own = _selectedEstablishment?.id == _account.establishment?.id ? _account.establishment?.campusesSelected ?? [] : [];
        Select(own.Select(campus => (_selectedEstablishment?.campuses.FindIndex(one => one.id == campus.id) ?? -1) + 1));
    }

    /// <summary>The first entry stands for none: it is selected alone, and whenever nothing else is.</summary>
    private void Select(IEnumerable<int> options)
    {
        var campuses = options.Where(option => option > 0).ToList();
        _campusDropdown.values = campuses.Count > 0 ? campuses : [0];
    }
}
