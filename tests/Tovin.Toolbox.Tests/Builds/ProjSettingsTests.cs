/*
 * Loads build settings from the packaged document and from a written file, and checks what
 * Variables then holds. ProjSettings is static, so each test loads first.
 */
using Tovin.Foundation;
using Tovin.Toolbox.Builds;
using Tovin.Toolbox.Xml;

namespace Tovin.Toolbox.Tests.Builds;

public class ProjSettingsTests
{
    [Fact]
    public void ReadsThePackagedDocumentButNoSecretFromIt()
    {
        Assert.True(ProjSettings.Load());

        Assert.Equal(("Second", ProjTarget.Editor), (ProjSettings.GetAppName(), ProjSettings.Variables["APPNAME"].target));
        Assert.Equal(("", "", false), (ProjSettings.GetOwnerName(), ProjSettings.GetSecretKey(), ProjSettings.IsReleaseBuild()));
        // OWNERNAME is not in the document: reading it gives an empty text, but setting it throws
        // instead of adding it.
        Assert.Throws<KeyNotFoundException>(() => ProjSettings.SetVariableValue("OWNERNAME", "x"));
    }

    [Fact]
    public async Task AWrittenDocumentReplacesAllVariables()
    {
        var writer = new XmlWriter(formatting: true, "utf-8");
        writer.WriteStartElement("SETTINGS");
        new BuildVariable("OWNERNAME", "A & \"B\"", ProjTarget.Both).GenerateAsXml(writer);
        new BuildVariable("EMPTY", "", ProjTarget.Both).GenerateAsXml(writer);
        writer.WriteEndElement();
        var file = AppPaths.GetFile(AppPaths.cache, "build settings.xml");
        // The byte order mark must not disturb the parser.
        File.WriteAllText(file, "\uFEFF" + writer.GetString());
        ProjSettings.Load();

        Assert.True(await ProjSettings.Load(file, bFullPath: true));
        // The variable with the empty value is dropped, and nothing of the packaged document
        // loaded before remains.
        Assert.Equivalent(new BuildVariable("OWNERNAME", "A & \"B\"", ProjTarget.Both), Assert.Single(ProjSettings.Variables.Values));

        // A failed load also empties the variables, so old values do not outlive it.
        Assert.False(await ProjSettings.Load("Missing", bFullPath: false));
        Assert.Empty(ProjSettings.Variables);
    }
}
