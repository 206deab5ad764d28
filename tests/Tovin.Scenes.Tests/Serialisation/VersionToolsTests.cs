/*
 * Feeds damaged scene JSON to SanitizedUpgradeToCurrentVersion and checks both the repaired tree
 * and the list of findings. The main theory joins a sound component with a damaging text, and
 * builds the expected component the same way, so a case spells out only what differs. The other
 * tests cover how the version number selects the checks, and a mesh with thousands of faults.
 */
using Tovin.Foundation;
using static Tovin.Scenes.Serialisation.SerializerVersionTools;

namespace Tovin.Scenes.Tests.Serialisation;

public class VersionToolsTests : SceneTest
{
    /// <summary>
    /// Six numbers in v make two vertices, so only 0 and 1 are valid in vK and t. With nKSeq at 1,
    /// nK is read as pairs of count and key: [2,0] is key 0 twice, and [1,0,1,3] ends as [2,0] once
    /// the missing key 3 has become 0.
    /// </summary>
    private const string SoundMesh = "'type':'Tovin.Scenes.Model.MeshFilter','v':[1,2,3,4,5,6],'vK':[0,1],'t':[0,1,0],'n':[0,1,0],'nK':[2,0],'nKSeq':1";
    private const string Placement = "'type':'Tovin.Scenes.Model.Transform'";
    /// <summary>
    /// Of two flags with ID 7 the second gets 2147483646, one below int.MaxValue. A space keeps
    /// only the IDs of flags that exist, so [6,7] becomes [7].
    /// </summary>
    private const string Building = "'type':'ExternalTools.Common.Building3D.DesignerIFCInfos'";

    // A later key replaces the sound one. 1e39 is too large for a float.
    [Theory]
    [InlineData(SoundMesh, "", "", "")]
    [InlineData(SoundMesh, "'v':[1,2,3,4]", "'v':[1,2,3,4,0,0]", "CorruptedVertices")]
    [InlineData(SoundMesh, "'v':[1e39,2,3,4,1e39,6]", "'v':[6,2,3,4,4,6]", "FloatNaNOrInfinity FloatNaNOrInfinity")]
    [InlineData(SoundMesh, "'vK':[1,5]", "'vK':[1,1]", "MissingPointerKey")]
    [InlineData(SoundMesh, "'vK':[-1,6]", "'vK':[0,0]", "MissingPointerKey MissingPointerKey")]
    [InlineData(SoundMesh, "'v':7", "'v':7", "NoVertices!")]
    [InlineData(SoundMesh, "'t':[0,1,2,1]", "'t':[0,1,0,1,1,0]", "CorruptedTriangles CorruptedTriangles")]
    [InlineData(SoundMesh, "'t':[1,1]", "'t':[1,1,0]", "CorruptedTriangles")]
    [InlineData(SoundMesh, "'t':7", "'t':7", "NoMeshTriangles!")]
    [InlineData(SoundMesh, "'n':null", "'n':null", "missingNormals!")]
    [InlineData(SoundMesh, "'n':[1e39,1,0],'nK':[1,0,1,3]", "'n':[0,1,0],'nK':[2,0]", "MissingPointerKey FloatNaNOrInfinity")]
    [InlineData(SoundMesh, "'nK':[2000000000,0]", "'nK':[2,0]", "NormalsCount")]
    [InlineData(SoundMesh, "'nK':[0],'nKSeq':0", "'nK':[0,0],'nKSeq':0", "NormalsCount")]
    [InlineData(SoundMesh, "'c':[1,1e39,1,1]", "'c':[1,1,1,1]", "CorruptedPalette")]
    [InlineData(SoundMesh, "'cp':[1,1,1,1,1,1],'cK':[0,0]", "'c':[1,1,1,1]", "CorruptedPalette")]
    [InlineData(SoundMesh, "'cp':[0,0,0,1],'cK':[2],'cKSeq':1", "'c':[1,1,1,1]", "CantDesequentialize")]
    [InlineData(SoundMesh, "'cp':[0,0,0,1],'cK':[0]", "'c':[1,1,1,1]", "ColorCount")]
    [InlineData(SoundMesh, "'cp':[0,0,0,1],'cK':[0,3]", "'cp':[0,0,0,1],'cK':[0,0]", "MissingPointerKey")]
    [InlineData(SoundMesh, "'t':['x']", null, "CorruptedComponent")]
    [InlineData(Placement, "'p':[1,2,3,4],'s':[1e39,2]", "'p':[1,2,3],'s':[1,2,1]", "CorruptedTransform CorruptedTransform FloatNaNOrInfinity")]
    [InlineData("'type':'Other'", "", null, "CorruptedComponent")]
    [InlineData(Building, "", "", "NoAStar")]
    [InlineData(Building,
        "'aStarFlags':[{'ID':7,'p':[0,0,0],'f':0},3,{'ID':7,'p':[0,0,0],'f':1},null,{'ID':8,'p':[1e39,1e39,0]},{'ID':9,'p':[0,0,0]},{'ID':1,'p':['x']}]",
        "'aStarFlags':[{'ID':7,'p':[0,0,0],'f':0},{'ID':2147483646,'p':[0,0,0],'f':1},null]",
        "CorruptedAStarFlag AStarFlagID AStarFlagPosition AStarFlagPosition CorruptedAStarFlag")]
    [InlineData(Building,
        "'aStarFlags':[{'ID':7,'p':[0,0,0],'f':0}],'aStarSpace':[1,{'flags':[6,7]},{'flags':['x']}]",
        "'aStarFlags':[{'ID':7,'p':[0,0,0],'f':0}],'aStarSpace':[{'flags':[7]}]",
        "CorruptedAStarSpace CorruptedAStarSpace CorruptedAStarSpace")]
    public void ADamagedComponentIsRepairedOrRemoved(string sound, string damage, string? repaired, string findings)
    {
        // The text has no jsonVersion, so version 2 is passed in. A number too large for a float
        // takes the value before it, and the first takes the last: [1e39,2,3,4,1e39,6] becomes
        // [6,2,3,4,4,6].
        var node = SanitizedUpgradeToCurrentVersion(Parse($"{{'name':'a','components':[{{{sound},{damage}}}]}}"), out var found, 2);
        Assert.Equal(findings, Describe(found));
        // A null means that the component is removed. Otherwise the expectation passes through the
        // same parser and serializer, so its spelling does not matter, only its content and key
        // order.
        Assert.Equal(repaired is null ? "[]" : $"[{JSON.Serialize(Parse($"{{{sound},{repaired}}}"))}]", JSON.Serialize(node["components"]));
    }

    [Theory]
    [InlineData("", "ERROR", "NoVersionNumber!")]
    [InlineData("'jsonVersion':1", "DefaultName", "CorruptedComponent CorruptedChild!")]
    [InlineData("'jsonVersion':2", "DefaultName", "CorruptedComponent CorruptedChild!")]
    [InlineData("'jsonVersion':3", "ERROR", "")]
    public void TheVersionDecidesWhatIsChecked(string version, string name, string findings)
    {
        // One component and one child are bare numbers: versions 1 and 2 report both, version 3 is
        // taken as it is.
        var node = SanitizedUpgradeToCurrentVersion(Parse($"{{'name':'ERROR','children':[{{'components':[1]}},2],{version}}}"), out var found);
        Assert.Equal((name, findings), (node["name"], Describe(found)));
        // The version passed in outranks the one in the tree, so 0 is refused in all four cases.
        Assert.Throws<NotSupportedException>(() => SanitizedUpgradeToCurrentVersion(node, out _, 0));
    }

    [Fact]
    public void AMeshWithThousandsOfFaultsIsNotCopiedForEachAndItsFindingsShowTheDamage()
    {
        var node = Parse($"{{'components':[{{{SoundMesh},'t':[{string.Join(',', Enumerable.Repeat(9, 30_000))}]}}]}}");
        Damage.AssertModest(() =>
        {
            SanitizedUpgradeToCurrentVersion(node, out var found, 2);
            Assert.Equal((30_000, "triangle points to vertice #9 but we only have 2 vertices"), (found.Count, found[^1].message));
            // The finding must still show the 9 from before the repair. Whole numbers are parsed
            // as long, hence 9L.
            Assert.Equal(9L, DicTools.GetValueList(found[^1].faultyJson, "t")![^1]);
        });
    }

    private static Dictionary<string, object?> Parse(string text) => (Dictionary<string, object?>)JSON.Deserialize(text.Replace('\'', '"'))!;

    /// <summary>
    /// A trailing ! marks a finding that was reported but not repaired.
    /// </summary>
    private static string Describe(List<Error> found) => string.Join(' ', found.Select(error => error.errorType + (error.isFixed ? "" : "!")));
}
