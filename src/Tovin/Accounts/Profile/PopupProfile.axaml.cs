/*
 * Fills a form of three tabs from the account's profile, tells whether anything in it is unsaved,
 * and saves it step by step. The constructor wires the events, loads the fields and keeps a
 * snapshot of them in _former, with which leaveQuestion later compares the form. The button leads
 * through OnValidClicked to SaveAsync, which sends picture, profile and establishment in turn.
 * ReadForm serves both sides: its pairs are what is compared and what is sent.
 */
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Media.Imaging;

namespace Tovin.Accounts;

/// <summary>What the user tells about himself or herself, on three tabs that one button saves.</summary>
public partial class PopupProfile : Popup, ITextLocalizer
{
    private const string PseudoTaken = "PopupProfil_Error_PseudoTaken";

    private readonly UserManager _account = AppManager.instance!.userManager;

    /// <summary>
    /// The fields as last loaded or saved. ReadForm builds its pairs in a fixed order, so that
    /// SequenceEqual can compare them one by one.
    /// </summary>
    private (string Key, object? Value)[] _former;

    /// <summary>A new picture that has not been sent yet.</summary>
    private Bitmap? _currentTex;

    public PopupProfile()
    {
        InitializeComponent();
        _photoButton.Click += (_, _) => Run(() => ChoosePictureAsync(PhotoPicker.TakePhotoAsync));
        _galleryButton.Click += (_, _) => Run(() => ChoosePictureAsync(PhotoPicker.GetPhotoFromGalleryAsync));
        _validButton.Click += (_, _) => OnValidClicked();
        _validButton.PressOnEnter(_pseudoInput, _firstnameInput, _lastnameInput, _genreInput, _universityInput, _formationInput, _hobbiesInput);
        _pseudoInput.inputField.TextChanged += (_, _) => _pseudoInput.SetError(null);
        _genderDropdown.onValueChanged += _ => ShowCustomPronoun();
        _scrollTab.InitElems(Enum.GetNames<ProfileTab>().Select(name => new ScrollTabElem(name, "PopupProfil_Tab_" + name)), tab => ShowPage(Enum.Parse<ProfileTab>(tab.id)));
        // The order counts: the pronoun options must be there before LoadUserData selects one by
        // index, and the fields must be filled before _former copies them, or an untouched form
        // would count as changed.
        OnLanguageChanged();
        LoadUserData();
        _former = ReadForm();
        Run(() => _establishment.LoadAsync(lifetime));
        ShowPage(ProfileTab.Personal);
    }

    /// <summary>The pages in their order. The names stand in text ids.</summary>
    public enum ProfileTab
    {
        Personal,
        Etablissement,
        Joignabilite,
    }

    public override LeaveQuestion? leaveQuestion =>
        _currentTex == null && !_establishment.hasChanged && !_phone.isUnproved && _former.SequenceEqual(ReadForm()) ? null : LeaveQuestion.form;

    public void OnLanguageChanged() => _genderDropdown.options = [.. GenderChoice.GENDER_KEYS.Select(key => L.Get("PopupProfil_Pronoun_" + key))];

    protected override IInputElement FirstFocus() => _pseudoInput.inputField;

    private void ShowPage(ProfileTab tab)
    {
        if (tab == ProfileTab.Etablissement)
            Run(() => _establishment.LoadAsync(lifetime)); // again when it failed before
        _scrollTab.SetElemSelected(tab.ToString());
        // The enum's number is the index into _pages, so both must keep the same order:
        // Joignabilite is 2, the third page.
        TurnTo(_pages, (int)tab);
    }

    private void LoadUserData()
    {
        var profile = _account.profile;
        _pseudoInput.SetInputText(profile.Pseudo);
        _pseudoInput.inputField.CaretIndex = profile.Pseudo?.Length ?? 0;
        _firstnameInput.SetInputText(profile.FirstName);
        _lastnameInput.SetInputText(profile.LastName);
        _universityInput.SetInputText(profile.University);
        _formationInput.SetInputText(profile.Formation);
        _hobbiesInput.SetInputText(profile.Hobbies);
        _birthday.SetValue(profile.BirthDate?.Day ?? 0, profile.BirthDate?.Month ?? 0, profile.BirthDate?.Year ?? 0);
        var (key, custom) = GenderChoice.Read(profile.Gender);
        _genderDropdown.SetValueWithoutNotify(Array.IndexOf(GenderChoice.GENDER_KEYS, key));
        _genreInput.SetInputText(custom);
        ShowCustomPronoun();
        Run(() => _picture.ShowAsync(_account.avatar.AvatarUrl, _account.avatar.UpdatedAt));
    }

    private void ShowCustomPronoun() => _genreInput.IsVisible = GenderKey == GenderChoice.OTHER;

    /// <summary>
    /// A dropdown value of -1, which IndexOf gives for a key outside the list, is lifted to 0, so
    /// that it reads as the first key.
    /// </summary>
    private string GenderKey => GenderChoice.GENDER_KEYS[Math.Max(0, _genderDropdown.value)];

    /// <summary>Shows a new picture; it is sent with the rest.</summary>
    private async Task ChoosePictureAsync(Func<Task<Photo>> choose)
    {
        _info.Hide();
        var photo = await choose();
        if (photo.errorId != null)
            _info.ShowInView(photo.errorId);
        else if (photo.picture != null)
            _picture.Show(_currentTex = TextureTools.MakeSquare(photo.picture));
    }

    private void OnValidClicked()
    {
        _info.Hide();
        if (string.IsNullOrWhiteSpace(_pseudoInput.inputField.Text))
            RefusePseudo("PopupProfil_Error_NoPseudo");
        else
            this.Submit(_info, "PopupProfil_Error_NotSaved", SaveAsync);
    }

    /// <summary>Saves picture, profile and establishment, each once the one before it is saved.</summary>
    private async Task<Action?> SaveAsync()
    {
        if (_currentTex != null && !await _account.SaveAvatarAsync(_currentTex))
            return Fail("PopupProfil_Error_Photo");
        // Cleared at once: if a later step fails, the next try does not send the picture again,
        // and leaveQuestion no longer counts it.
        _currentTex = null;
        var profile = await SaveProfileAsync();
        // Tested before hasFailed, so that a conflict leads to the pseudo field and not to the
        // general message.
        if (profile.errorCode == 409)
            return () => RefusePseudo(PseudoTaken);
        if (profile.hasFailed)
            return Fail("Global_Error", "PopupProfil_Error_NotSaved");
        // Picture and profile are saved by now and stay so if this fails; the next try sends the
        // profile once more.
        if (!await _establishment.SaveAsync())
            return Fail("Global_Error", "PopupProfil_Error_EstablishmentNotSaved");
        return _phone.isUnproved ? AskForProof : this.Finish();
    }

    /// <summary>
    /// Gives null in every case, so that SaveAsync can show the message and end in one statement.
    /// </summary>
    private Action? Fail(params string[] textIds)
    {
        _info.ShowInView(() => string.Join(' ', textIds.Select(L.Get)));
        return null;
    }

    private void AskForProof()
    {
        // The popup stays open after this save. Without a new snapshot leaveQuestion would still
        // take the saved edits for unsaved ones.
        _former = ReadForm();
        ShowPage(ProfileTab.Joignabilite);
        _phone.AskForProof();
    }

    private Task<WebServiceApiProfile> SaveProfileAsync() => _account.SaveProfileAsync(ReadForm());

    /// <summary>
    /// A field added here is both sent and watched for changes. Day 0 means no birth date; above 0,
    /// DateOnly throws on a day that the month lacks, such as 30 February, so _birthday must hold a
    /// real date.
    /// </summary>
    private (string Key, object? Value)[] ReadForm() =>
    [
        ("pseudo", TextIn(_pseudoInput)),
        ("birthdate", UserProfile.FromDay(_birthday.Day > 0 ? new DateOnly(_birthday.Year, _birthday.Month, _birthday.Day) : null)),
        ("firstname", TextIn(_firstnameInput)),
        ("lastname", TextIn(_lastnameInput)),
        ("avatar_url", _account.avatar.AvatarUrl),
        ("gender", GenderChoice.Write(GenderKey, TextIn(_genreInput))),
        ("university", TextIn(_universityInput)),
        ("formation", TextIn(_formationInput)),
        ("hobbies", TextIn(_hobbiesInput)),
    ];

    /// <summary>Never none: an emptied field empties the record.</summary>
    private static string TextIn(SkinnedInputFieldLabel field) => field.inputField.Text ?? "";

    private void RefusePseudo(string textId)
    {
        // The page is turned first, so that the refused field is in view whichever tab was open.
        ShowPage(ProfileTab.Personal);
        _pseudoInput.Refuse(textId);
    }
}
