// What every view stands on needs no line of its own; the usings of a file name the features that it leans on.
global using Tovin.Device;
global using Tovin.Foundation;
global using Tovin.Localisation;
global using Tovin.Server;
global using Tovin.Ui;
using Avalonia.Metadata;

// The same for AXAML, under the prefix "t".
[assembly: XmlnsDefinition("urn:tovin", "Tovin")]
[assembly: XmlnsDefinition("urn:tovin", "Tovin.Ui")]
