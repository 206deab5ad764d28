using Avalonia.Controls;

namespace Tovin.Tests.Ui;

/// <summary>A sheet of all packaged drawings.</summary>
public partial class DrawingSheet : UserControl
{
    public DrawingSheet()
    {
        InitializeComponent();
        foreach (var name in PackagedFiles.GetNames("Pictures").Order())
            _pictures.Children.Add(new SvgPicture { Source = Path.GetFileNameWithoutExtension(name), Height = 180 });
    }
}
