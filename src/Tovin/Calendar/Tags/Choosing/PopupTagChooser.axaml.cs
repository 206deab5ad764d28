using Avalonia.Input;

namespace Tovin.Calendar;

/// <summary>What the two choosers of tags share: a row for each tag, and the way to the list in which tags are made and changed.</summary>
public abstract partial class PopupTagChooser : Popup
{
    private readonly UserTags _tags = AppManager.instance!.userManager.tags;

    private Dictionary<string, bool> _former = [];

    protected PopupTagChooser()
    {
        InitializeComponent();
        _validButton.Click += (_, _) => OnValidClicked();
        _newTagButton.Click += (_, _) => AppManager.instance!.popupManager.OpenPopup<PopupTagCategories>().onValidEvent += ShowRows;
    }

    public override LeaveQuestion? leaveQuestion => selection.ToHashSet().SetEquals(_former) ? null : LeaveQuestion.form;

    /// <summary>The chosen tags by id: true for one that only some of the events have.</summary>
    protected Dictionary<string, bool> selection { get; private set; } = [];

    /// <summary>The ids of the rows that are on, in the order of the list.</summary>
    protected List<string> selectedIds => [.. _tagsRoot.Children.Cast<TagViewToggle>().Where(row => row.isSelected).Select(row => row.id)];

    protected abstract void OnValidClicked();

    protected override IInputElement? FirstFocus() => _tagsRoot.Children.FirstOrDefault();

    protected void Show(Dictionary<string, bool> chosen)
    {
        (selection, _former) = (chosen, new(chosen));
        _loading.WhenTagsLoaded(lifetime, () =>
        {
            ShowRows();
            if (Shell.current!.popups.topPopup == this)
                TakeFocus();
        });
    }

    private void ShowRows()
    {
        _tagsRoot.Children.Clear();
        foreach (var tag in _tags.tagList)
        {
            if (_tags.GetCategoryFromId(tag.categoryId) is not { } category)
                continue;
            var row = new TagViewTogglePartial();
            row.Init(tag, category, selection.TryGetValue(tag.id, out var isPartial), isPartial);
            row.onTagSelectionChanged += OnTagSelectionChanged;
            _tagsRoot.Children.Add(row);
        }
        _validButton.IsEnabled = _tags.isLoaded;
        _noTagInfo.IsVisible = _tags.isLoaded && _tagsRoot.Children.Count == 0;
    }

    private void OnTagSelectionChanged(TagViewToggle row, bool isOn)
    {
        if (isOn)
            selection[row.id] = false;
        else
            selection.Remove(row.id);
    }
}
