using Avalonia.Controls;
using Avalonia.Platform;

namespace Tovin.Tests.Ui;

/// <summary>A sheet of all packaged drawings.</summary>
public partial class DrawingSheet : UserControl
{
    public DrawingSheet()
    {
        InitializeComponent();
        foreach (var file in AssetLoader.GetAssets(new Uri("avares://Tovin/Assets/Pictures"), null).Order(Comparer<Uri>.Create(
            (a, b) => string.CompareOrdinal(a.AbsolutePath, b.AbsolutePath))))
            _pictures.Children.Add(new SvgPicture { Source = Path.GetFileNameWithoutExtension(file.AbsolutePath), Height = 180 });
    }
}
