using Foundation.Logging;
using ModelToolkit.Drafts;
using ModelToolkit.Model;

namespace ModelToolkit.Tests.Model;

public sealed class SetTests : ModelTest
{
    [Theory]
    [InlineData(81201)]
    [InlineData(81202)]
    [InlineData(81501)]
    public void Every_brick_of_a_set_stands_in_the_scene(int set)
    {
        var problems = new List<string>();
        ZEKOLogger.ShowDebugPopupAction = problems.Add;
        var (model, code, draft) = Build(set);
        Assert.Empty(problems);
        Assert.Equal(ModelErrorLoadCode.None, code);
        Assert.Equal(draft.TuqModel!.Bricks.Count, model!.AllBelow<SceneBrick>().Count);
    }
}
