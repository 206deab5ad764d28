/*
 * Checks that CopyRotation carries over only the chosen axes plus an offset, and that
 * SetSiblingIndex claims its place when it is enabled.
 */
using System.Numerics;
using Tovin.Scenes.Model;
using Tovin.Scenes.Placement;

namespace Tovin.Scenes.Tests.Placement;

public class PlacementTests : SceneTest
{
    [Fact]
    public void OnlyTheChosenAxesFollowTheTarget()
    {
        var target = new SceneObject { transform = { eulerAngles = new(40, 350, 60) } };
        var follower = new SceneObject { transform = { eulerAngles = new(10, 20, 30) } };
        follower.AddComponent(new CopyRotation { target = target.transform, copyY = true, copyZ = true, offset = new Vector3(5, 25, -70) });
        scene.Step(0.02f);
        scene.Step(0.02f);
        // X keeps its own 10; Y is 350 + 25 = 375, wrapped to 15, and Z is 60 - 70 = -10, wrapped
        // to 350. The second step must not add the offset again.
        AssertNear(new Vector3(10, 15, 350), follower.transform.eulerAngles);
    }

    [Theory]
    [InlineData(true, true, 0)]
    [InlineData(false, true, 3)]
    [InlineData(false, false, 2)]
    public void AnObjectTakesItsPlaceEachTimeItIsEnabled(bool first, bool last, int place)
    {
        var parent = new SceneObject();
        SceneObject[] children = [Child(parent), Child(parent), Child(parent), Child(parent)];
        var keeper = children[0].AddComponent(new SetSiblingIndex { alwaysFirst = first, alwaysLast = last, index = 2 });
        keeper.enabled = false;
        // Index 1 is none of the expected places, so a pass shows that enabling moved the object;
        // with both flags set, alwaysFirst wins.
        keeper.transform.SetSiblingIndex(1);
        keeper.enabled = true;
        Assert.Equal(place, keeper.transform.GetSiblingIndex());
    }
}
