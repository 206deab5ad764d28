using Avalonia.Controls;

namespace Tovin.Social;

/// <summary>The first step of an alert: what it is to say.</summary>
public partial class PopupAlert : Popup
{
    /// <summary>Nobody in distress waits longer for a slow server: then the built-in types are offered.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(1);

    private readonly HashSet<string> _shown = [];

    public PopupAlert()
    {
        InitializeComponent();
        lifetime.Once(Patience, () => Show(_shown.Count == 0 ? AlertTypes.ALL : []));
        Run(LoadAsync);
    }

    private async Task LoadAsync()
    {
        _notice.Hide();
        var types = await new WebServiceApiAlertTypesList().ReadAsync(closing);
        Show(types is [_, ..] ? types : AlertTypes.ALL);
        if (types == null)
            _notice.ShowFailure(() => Run(LoadAsync), "PopupAlert_TypesMissing");
    }

    /// <summary>Adds the types that are not there yet.</summary>
    private void Show(IReadOnlyList<AlertType> types)
    {
        var isFirst = _shown.Count == 0;
        if (isFirst)
            _buttonsParent.Children.Clear();
        foreach (var type in types.Where(type => _shown.Add(type.Key)))
        {
            var button = new Button { Classes = { "outline", "large" }, Content = type.DisplayName() };
            button.Click += (_, _) => OnAlertClicked(type);
            _buttonsParent.Children.Add(button);
        }
        if (isFirst && AppManager.instance!.popupManager.topPopup == this)
            TakeFocus();
    }

    private void OnAlertClicked(AlertType type)
    {
        if (!isClosable)
            return;
        var step2 = AppManager.instance!.popupManager.OpenPopup<PopupAlertRecipients>();
        step2.SetAlertType(type);
        SetClosable(false);
        step2.onSent += ClosePopup;
        step2.onClosed += () => SetClosable(true);
    }
}
