using InstructionsPlatform.Moments;
using InstructionsPlatform.Tests.Chrome;

namespace InstructionsPlatform.Tests.Moments;

public sealed class ConfettiTests : ChromeTest
{
    private readonly IParticleEffectsControl confetti;
    private int ended;

    public ConfettiTests()
    {
        confetti = Children.Create<IParticleEffectsControl>(new(), Canvas.Rect);
        confetti.ParticleSystemStopped += () => ended++;
    }

    public static TheoryData<ConfettiOptions> Kinds =>
        [new BrickConfettiOptions(BrickConfettiSize.SMALL), new BrickConfettiOptions(BrickConfettiSize.BIG), new RegularConfettiOptions(),
            new RainConfettiOptions()];

    [Theory]
    [MemberData(nameof(Kinds))]
    public void Confetti_reports_its_end_once_when_the_last_piece_has_gone(ConfettiOptions kind)
    {
        Assert.Throws<InvalidOperationException>(confetti.Show);
        for (var time = 1; time <= 2; time++)
        {
            confetti.SetConfettiOptions(kind);
            confetti.Show();
            Wait(1);
            Assert.Equal(time - 1, ended);
            Wait(6);
            Assert.Equal((time, "celebrationAudioClip"), (ended, Heard()));
        }
        confetti.SetConfettiOptions(kind with { Loop = true });
        confetti.Show();
        Wait(12);
        confetti.Hide();
        Wait(6);
        Assert.Equal(2, ended);
        Assert.Empty(Rates.GetAllHighRefreshRatePresentations());
    }
}
