using System.Numerics;
using Engine.Content;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Services;

namespace InstructionsPlatform.Moments;

/// <summary>Small bricks that fly when something is done.</summary>
public interface IParticleEffectsControl : IControl
{
    /// <summary>The last brick has gone.</summary>
    event Action? ParticleSystemStopped;

    void SetConfettiOptions(BrickConfettiOptions confettiOptions);

    /// <summary>With its sound, each time.</summary>
    void Show();
    void Hide();
}

public enum BrickConfettiSize { SMALL, BIG }

public sealed record BrickConfettiOptions(BrickConfettiSize Size, Gradient ConfettiGradient);

internal sealed class ParticleEffectsAgent() : Agent<IParticleEffectsControl>(static made =>
    new ParticleEffectsControl(made.Presentation<ParticleEffectsPresentation>(), made.Parent, made.Service<IAudioManager>()));

public sealed class ParticleEffectsControl : Control<ParticleEffectsPresentation, Abstraction>, IParticleEffectsControl
{
    private readonly IAudioManager audioManager;

    public ParticleEffectsControl(ParticleEffectsPresentation presentation, IMediator parent, IAudioManager audioManager) : base(presentation, new(), parent)
    {
        this.audioManager = audioManager;
        presentation.ParticleSystemStopped += () => ParticleSystemStopped?.Invoke();
    }

    public event Action? ParticleSystemStopped;

    public void SetConfettiOptions(BrickConfettiOptions confettiOptions) => Presentation.SetConfettiOptions(confettiOptions);

    public void Show()
    {
        audioManager.PlaySfx("QELParticleEffects.celebrationAudioClip");
        Presentation.Show();
    }

    public void Hide() => Presentation.Hide();
}

/// <summary>The small one bursts in the middle; the big one rises from both lower corners.</summary>
public sealed class ParticleEffectsPresentation : Presentation
{
    private IDisposable? moving;
    private IReadOnlyList<Particles> active = [];

    public event Action? ParticleSystemStopped;

    [field: Designed] internal List<Particles> SmallConfetti { get; set; } = [];
    [field: Designed] internal List<Particles> BigConfetti { get; set; } = [];

    public void SetConfettiOptions(BrickConfettiOptions options)
    {
        active = options.Size == BrickConfettiSize.BIG ? BigConfetti : SmallConfetti;
        foreach (var particles in active) particles.Colors = options.ConfettiGradient;
    }

    public override void Show(Action? onComplete = null)
    {
        moving ??= BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        foreach (var particles in active)
        {
            particles.Clear();
            particles.Play();
        }
        base.Show(onComplete);
    }

    public override void Hide(Action? onComplete = null)
    {
        foreach (var particles in active)
        {
            particles.Stop();
            particles.Clear();
        }
        moving?.Dispose();
        moving = null;
        base.Hide(onComplete);
    }

    protected override void Created()
    {
        foreach (var particles in SmallConfetti.Concat(BigConfetti)) particles.Stopped += _ =>
        {
            if (!active.Any(static one => one.IsPlaying)) ParticleSystemStopped?.Invoke();
        };
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class ParticleEffectsTemplate
{
    public static ParticleEffectsPresentation Make()
    {
        var root = SceneObject.NewUi("ParticleEffects");
        root.Rect.Fill();
        root.Add<Canvas>(static canvas => canvas.CatchesTouches = false);
        var brick = Packaged.Load<Sprite>("DesignSystem/Loading/Brick")!;
        List<Particles> small = [Put("Middle", new(0.5f, 0.5f), 45, new(20, 160), new(250, 650))],
            big = [Put("Left", Vector2.Zero, 90, new(50, 85), new(700, 1350)), Put("Right", Vector2.UnitX, 90, new(95, 130), new(700, 1350))];
        return root.Add<ParticleEffectsPresentation>(one => (one.SmallConfetti, one.BigConfetti) = (small, big));

        Particles Put(string name, Vector2 place, int count, Spread direction, Spread speed)
        {
            var at = new SceneObject(name, root);
            at.Rect.Pin(place, Vector2.Zero, new(60));
            return at.Add<Particles>(particles =>
            {
                (particles.Burst, particles.Duration, particles.Lifetime, particles.Pictures) = (count, 0.1f, new(1.6f, 2.6f), [brick]);
                (particles.Size, particles.Direction, particles.Speed, particles.Gravity) = (new(18, 34), direction, speed, new(0, -750, 0));
            });
        }
    }
}
