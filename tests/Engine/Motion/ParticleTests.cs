using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;

namespace Engine.Tests.Motion;

public sealed class ParticleTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    private static Particles Confetti(SceneObject? parent = null) => SceneObject.NewUi("confetti", parent).Add<Particles>(particles =>
    {
        particles.Burst = 10;
        particles.Rate = 20;
        particles.Duration = 1;
        particles.Lifetime = new(0.5f, 0.6f);
    });

    [Fact]
    public void Particles_stop_when_the_last_piece_has_gone()
    {
        var parent = Confetti();
        var child = Confetti(parent.Object);
        var stopped = 0;
        parent.Stopped += _ => stopped++;
        parent.Play();
        Assert.Equal(10, parent.Count);
        HandClock.Advance(0.4);
        Assert.InRange(child.Count, 17, 18);

        parent.Pause();
        HandClock.Advance(5);
        Assert.InRange(child.Count, 17, 18);
        parent.Play();
        HandClock.Advance(1);
        Assert.True(parent.IsPlaying);
        HandClock.Advance(0.3);
        Assert.Equal((1, 0, false), (stopped, parent.Count, parent.IsPlaying));
    }

    [Fact]
    public void A_loop_ends_with_stop_and_can_start_anew()
    {
        var particles = Confetti();
        particles.Loops = true;
        particles.Play();
        HandClock.Advance(10);
        Assert.True(particles.IsPlaying);
        particles.Stop();
        particles.Clear();
        Assert.False(particles.IsPlaying);
        particles.Play();
        Assert.Equal((10, true), (particles.Count, particles.IsPlaying));
    }

    [Fact]
    public void Pieces_stay_on_the_floor_where_there_is_one()
    {
        var particles = Confetti();
        (particles.Floor, particles.Gravity, particles.Lifetime) = (new(-300, -200), new(0, -2000, 0), 5);
        particles.Play();
        for (var i = 0; i < 40; i++)
        {
            HandClock.Advance(0.1);
            foreach (ref readonly var piece in particles.Pieces) Assert.True(piece.At.Y >= -300, $"A piece fell to {piece.At.Y}");
        }
        foreach (ref readonly var piece in particles.Pieces) Assert.InRange(piece.At.Y, -300, -190);
    }

    [Fact]
    public void Solid_pieces_stand_in_the_world_while_they_fly()
    {
        var particles = new SceneObject("bricks").Add<Particles>(particles =>
        {
            particles.Burst = 12;
            particles.Lifetime = 1;
            particles.Size = 0.5f;
        });
        particles.Place.Position = new(100, 0, 0);
        particles.Play();
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(12, MeshView.All.Count);
        Assert.All(MeshView.All, view => Assert.InRange(view.Place.Position.X, 90, 110));
        HandClock.Advance(1.1);
        Assert.Empty(MeshView.All);
    }

    [Fact]
    public void Gradients_blend_or_step()
    {
        Gradient.Key[] keys = [new(0, Color.Black), new(0.5f, Color.White), new(1, Color.Clear)];
        Assert.Equal(new Color(0.5f, 0.5f, 0.5f), new Gradient(keys)[0.25f]);
        Assert.Equal(Color.White, new Gradient(keys) { IsStepped = true }[0.25f]);
        Assert.Equal(Color.Clear, new Gradient(keys)[2]);
    }
}
