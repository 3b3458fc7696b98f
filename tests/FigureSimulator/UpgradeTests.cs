using static FigureSimulator.Tests.UpgradeTrials;

namespace FigureSimulator.Tests;

public sealed class UpgradeTests
{
    [Fact]
    public void Whatever_goes_wrong_an_upgrade_ends_as_stated_and_the_toy_can_be_upgraded_again()
    {
        using var trials = new UpgradeTrials(seed: 1);
        foreach (var target in Enum.GetValues<Target>())
            foreach (var fault in Enum.GetValues<Fault>())
            {
                var outcome = trials.Run(target, fault);
                Assert.True(outcome is { IsAsStated: true, IsWrongAccepted: false, IsLost: false }, outcome.ToString());
            }
    }
}
