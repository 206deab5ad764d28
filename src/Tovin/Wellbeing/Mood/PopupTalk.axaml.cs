/*
 * Offers one radio toggle for each availability and keeps the choice in _currentTalk. The profile
 * is untouched until the confirm button passes the choice to Validate, which saves it only if it
 * differs.
 */
using Avalonia.Controls.Primitives;
using Avalonia.Layout;
using Tovin.Accounts;

namespace Tovin.Wellbeing;

/// <summary>Whether the user is open to talk.</summary>
public partial class PopupTalk : ProfileChoicePopup
{
    private string? _currentTalk = profile.CanTalk;

    public PopupTalk()
    {
        InitializeComponent();
        Layout.SetColumns(_toggleGroup, UniformGrid.ColumnsProperty, 2);
        foreach (var talk in SpriteLabelAssets.availabilities.list)
        {
            var toggle = new SkinnedToggleRadioIcon { IsChecked = talk.name == _currentTalk, HorizontalAlignment = HorizontalAlignment.Stretch };
            TextLocalisation.SetId(toggle, talk.label);
            Look.SetIcon(toggle, talk.sprite);
            // A toggle that goes off leaves the value alone, so it does not matter whether the old
            // or the new one reports first.
            toggle.OnUserChange(isOn => _currentTalk = isOn ? talk.name : _currentTalk);
            _toggleGroup.Children.Add(toggle);
        }
        _validButton.Click += (_, _) => Validate("can_talk", profile.CanTalk, _currentTalk, EventsManager.EventType.TALK);
    }

    public override LeaveQuestion? leaveQuestion => _currentTalk == profile.CanTalk ? null : LeaveQuestion.form;
}
