/*
 * Maps the ids of screens and popups to functions that construct them. Looking up an entry builds
 * nothing; each call of the function found there makes a fresh instance. The value type is
 * nullable, so a caller must reckon with an id that has no function.
 */
using Tovin.Accounts;
using Tovin.Calendar;
using Tovin.Wellbeing;
using static Tovin.Ui.PopupManager;

namespace Tovin.App;

/// <summary>Every screen and popup of the program and how it is made.</summary>
internal static class Screens
{
    /// <summary>
    /// The constructors have to wait behind lambdas: MenuQuestions, for one, reads
    /// AppManager.instance in a field initializer and so can only be made once that exists. Each
    /// call of this method builds a new table.
    /// </summary>
    public static EnumArray<MenuId, Func<Menu>?> Menus() => new()
    {
        [MenuId.MenuIntro] = () => new MenuIntro(),
        [MenuId.MenuLogin] = () => new MenuLogin(),
        [MenuId.MenuRegister] = () => new MenuRegister(),
        [MenuId.MenuActivation] = () => new MenuActivation(),
        [MenuId.MenuHome] = () => new MenuHome(),
        [MenuId.MenuQuestions] = () => new MenuQuestions(),
        [MenuId.MenuAgenda] = () => new MenuAgenda(),
        [MenuId.MenuWidgets] = () => new MenuWidgets(),
    };

    /// <summary>
    /// PopupParameters likewise takes AppManager.instance as it is constructed, so these entries
    /// are deferred too.
    /// </summary>
    public static EnumArray<PopupId, Func<Popup>?> Popups() => new()
    {
        [PopupId.Parameters] = () => new PopupParameters(),
        [PopupId.Profile] = () => new PopupProfile(),
        [PopupId.Lock] = () => new PopupLock(),
        [PopupId.Confirm] = () => new PopupConfirm(),
        [PopupId.Info] = () => new PopupInfo(),
        [PopupId.Image] = () => new PopupImage(),
        [PopupId.ColorPicker] = () => new PopupColorPicker(),
        [PopupId.RollingTimer] = () => new PopupRollingTimer(),
        [PopupId.Calendar] = () => new PopupCalendar(),
        [PopupId.AgendaShowEvent] = () => new PopupAgendaShowEvent(),
        [PopupId.Langs] = () => new PopupLangs(),
        [PopupId.InputField] = () => new PopupInputField(),
        [PopupId.ShowMessage] = () => new PopupShowMessage(),
        [PopupId.Permissions] = () => new PopupPermissions(),
        [PopupId.Choice] = () => new PopupChoice(),
        [PopupId.Skins] = () => new PopupSkins(),
        [PopupId.Volumes] = () => new PopupVolumes(),
        [PopupId.Camera] = () => new PopupCamera(),
        [PopupId.GraphEnergy] = () => new PopupGraphEnergy(),
    };
}
