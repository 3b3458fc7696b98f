/*
 * Plays the four kinds of confetti and checks that the end is reported once per showing and that a
 * caller's colours do not carry over. The options must be set before Show. The field ended counts
 * the stop event to which the constructor subscribes.
 */
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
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
        // Two rounds prove that the control can be used again. The end comes between one and seven
        // seconds after Show.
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
        // Twelve seconds are longer than a single showing takes, so the loop is under way when it
        // is hidden. Being put away does not count as an end, and the number stays at two.
        Wait(12);
        confetti.Hide();
        Wait(6);
        Assert.Equal(2, ended);
        Assert.Empty(Rates.GetAllHighRefreshRatePresentations());
    }

    [Theory]
    [MemberData(nameof(Kinds))]
    public void Colours_of_a_caller_do_not_stay_for_the_next_one(ConfettiOptions kind)
    {
        // Taken before any colours are given, to compare with what the same kind shows after the
        // black one.
        var own = ColorsOf(kind);
        Assert.Equal(Color.Black, ColorsOf(kind with { ConfettiGradient = new(new Gradient.Key(1, Color.Black)) }));
        Assert.Equal(own, ColorsOf(kind));

        Color ColorsOf(ConfettiOptions options)
        {
            confetti.SetConfettiOptions(options);
            return Canvas.Object.AllBelow<Particles>(Inactive.Include)[0].Colors[0.5f];
        }
    }
}
