/*
 * Keeps the chosen names in _currentEmotions and mirrors them in the toggles. The constructor
 * builds the toggles first and then passes the profile's emotions to Choose, through which each
 * later change of the selection goes too. The confirm button hands the names, joined by
 * semicolons, to Validate, which saves them if they differ from the profile. Leaving is questioned
 * by comparison with _former.
 */
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Controls.Primitives;
using Avalonia.Layout;
using Tovin.Accounts;
using static Tovin.Ui.SpriteLabelAssets;

namespace Tovin.Wellbeing;

/// <summary>How the user feels: at most one mood, one form and one level of stress, or else "I don't know".</summary>
public partial class PopupEmotion : ProfileChoicePopup
{
    private const int GroupSize = 3;
    private static readonly string[] GROUP_TITLE_KEYS = ["PopupEmotion_Group_Mood", "PopupEmotion_Group_Form", "PopupEmotion_Group_Stress"];

    private readonly List<SkinnedToggleIcon> _toggles = [];
    private List<string> _currentEmotions = [];
    private List<string> _former;

    public PopupEmotion()
    {
        InitializeComponent();
        // The order of the list decides the group: its first three emotions go under the first
        // title, the next three under the second. Zip ends with the titles, so a tenth emotion
        // would get no toggle here.
        foreach (var (titleId, group) in GROUP_TITLE_KEYS.Zip(emotions.list.Chunk(GroupSize)))
            AddGroup(titleId, group);
        // Its rivals are the whole list, so choosing it clears the rest.
        var none = MakeToggle(emotions.GetSpriteLabelFromName(NONE)!, emotions.list);
        none.MinHeight = 52;
        _groups.Children.Add(none);
        _validButton.Click += (_, _) => Validate("emotion", profile.Emotions, string.Join(';', _currentEmotions), EventsManager.EventType.EMOTION);
        _alertButton.onPressed += ClosePopup;
        Choose(profile.EmotionAsArray);
        // Taken after Choose, which drops names without a toggle and sorts the others; a profile
        // with such names does not count as changed by the user.
        _former = _currentEmotions;
    }

    public override LeaveQuestion? leaveQuestion => _currentEmotions.SequenceEqual(_former) ? null : LeaveQuestion.form;

    public void ShowQuestion(string text)
    {
        (_questionLabel.Text, _question.IsVisible) = (text, true);
        _alertButton.IsRound = !UITextStyleManager.isLarge;
        DockPanel.SetDock(_alertButton, UITextStyleManager.isLarge ? Dock.Top : Dock.Right);
    }

    public void ClearSelection()
    {
        Choose([]);
        // The emptied selection is the new starting point, so leaving right away asks nothing.
        _former = [];
    }

    private void AddGroup(string titleId, SpriteLabel[] group)
    {
        var title = new TextBlock { Classes = { "Text", "strong" } };
        TextLocalisation.SetId(title, titleId);
        AutomationProperties.SetHeadingLevel(title, 2);
        var tiles = new UniformGrid { ColumnSpacing = 8, RowSpacing = 8 };
        Layout.SetColumns(tiles, UniformGrid.ColumnsProperty, GroupSize);
        foreach (var emotion in group)
        {
            var toggle = MakeToggle(emotion, group);
            Look.SetIcon(toggle, emotion.sprite);
            AutomationProperties.SetHelpText(toggle, L.Get(titleId));
            tiles.Children.Add(toggle);
        }
        _groups.Children.Add(new StackPanel { Spacing = 6, Children = { title, tiles } });
    }

    /// <param name="rivals">What cannot be chosen together with it.</param>
    private SkinnedToggleIcon MakeToggle(SpriteLabel emotion, IEnumerable<SpriteLabel> rivals)
    {
        var toggle = new SkinnedToggleIcon { id = emotion.name, IsTile = true, HorizontalAlignment = HorizontalAlignment.Stretch };
        TextLocalisation.SetId(toggle, emotion.label);
        toggle.OnUserChange(isOn =>
        {
            // The rivals include the emotion itself, so switching it off removes it as well. With
            // a mood and a stress level chosen, pressing another mood keeps the stress and swaps
            // the mood. Switching off the last one falls back to NONE, which therefore cannot be
            // switched off itself.
            var others = _currentEmotions.Except([NONE, .. rivals.Select(rival => rival.name)]);
            Choose([.. isOn ? others.Append(emotion.name) : others.DefaultIfEmpty(NONE)]);
        });
        _toggles.Add(toggle);
        return toggle;
    }

    private void Choose(string[] names)
    {
        _toggles.ForEach(toggle => toggle.SetValue(names.Contains(toggle.id)));
        // Follows the order of the toggles, not that of pressing, so the same choice compares
        // equal in leaveQuestion.
        _currentEmotions = [.. _toggles.Select(toggle => toggle.id!).Where(names.Contains)];
        _validButton.IsEnabled = _currentEmotions.Count > 0;
    }
}
