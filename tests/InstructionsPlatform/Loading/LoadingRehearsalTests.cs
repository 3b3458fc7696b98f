using InstructionsPlatform.Loading;

namespace InstructionsPlatform.Tests.Loading;

public sealed class LoadingRehearsalTests : LoadingTest
{
    private const int Shared = 4;

    [Theory]
    [InlineData("81202", Shared + 4)] // recipe, instructions, animations and story
    [InlineData("81501", Shared + 3)] // without a story
    [InlineData("no such set", Shared)]
    public void All_documents_that_a_visit_needs_are_read_once_in_a_run(string set, int documents)
    {
        Assert.Equal(documents, Await(LoadingRehearsal.Run(set)));
        Assert.Equal(0, Await(LoadingRehearsal.Run(set)));
    }
}
