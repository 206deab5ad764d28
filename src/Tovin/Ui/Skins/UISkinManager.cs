using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>The skin in use. Everything drawn with its brushes follows a change at once.</summary>
public static class UISkinManager
{
    private static UISkinModel? _currentModel;

    /// <summary>Raised on every set, after the brushes took the new colours.</summary>
    public static Signal onSkinChanged { get; } = new();

    public static UISkinModel currentModel
    {
        get => _currentModel ??= SkinListAssets.packaged.defaultEntry.model;
        set
        {
            _currentModel = value;
            TovinTheme.Current?.ApplySkin(value);
            onSkinChanged.Raise();
        }
    }

    /// <summary>The brush of a name: set it once, it changes its colour with the skin.</summary>
    public static ISolidColorBrush GetBrush(SkinColorDefinitions name) =>
        TovinTheme.Current?.GetBrush(name) ?? new SolidColorBrush(currentModel.GetColor(name));
}
