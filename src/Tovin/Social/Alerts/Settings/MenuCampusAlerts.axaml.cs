namespace Tovin.Social;

/// <summary>The place for the alerts of the user's campus. No establishment sends any yet.</summary>
public partial class MenuCampusAlerts : Menu
{
    public MenuCampusAlerts() => InitializeComponent();

    public override bool showsNavBar => true;
}
