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

/// <summary>Shows confetti when a part or a path is finished.</summary>
public interface IParticleEffectsControl : IControl
{
    /// <summary>Raised when the last particle has gone.</summary>
    event Action? ParticleSystemStopped;

    void SetConfettiOptions(ConfettiOptions confettiOptions);

    /// <summary>Starts the confetti with its sound.</summary>
    /// <exception cref="InvalidOperationException">The confetti options have not been set.</exception>
    void Show();
    void Hide();
}

internal sealed class ParticleEffectsAgent() : Agent<IParticleEffectsControl>(static made =>
    new ParticleEffectsControl(made.Presentation<ParticleEffectsPresentation>(), made.Parent, made.Service<IAudioManager>()));

public sealed class ParticleEffectsControl : Control<ParticleEffectsPresentation, Abstraction>, IParticleEffectsControl
{
    private readonly IAudioManager audioManager;

    public ParticleEffectsControl(ParticleEffectsPresentation presentation, IMediator parent, IAudioManager audioManager)
        : base(presentation, new(), parent)
    {
        this.audioManager = audioManager;
        presentation.ParticleSystemStopped += () => ParticleSystemStopped?.Invoke();
    }

    public event Action? ParticleSystemStopped;

    public void SetConfettiOptions(ConfettiOptions confettiOptions) => Presentation.SetConfettiOptions(confettiOptions);

    public void Show()
    {
        Presentation.Show();
        audioManager.PlaySfx("QELParticleEffects.celebrationAudioClip");
    }

    public void Hide() => Presentation.Hide();
}

/// <summary>Creates each kind of confetti on first use and keeps it for later.</summary>
public sealed class ParticleEffectsPresentation : Presentation
{
    private readonly Dictionary<object, UiRect> kinds = [];
    private readonly Dictionary<Particles, Gradient> ownColors = [];
    private IDisposable? moving;
    private UiRect? shown;
    private List<Particles> active = [];

    public event Action? ParticleSystemStopped;

    public void SetConfettiOptions(ConfettiOptions options)
    {
        Hide();
        var kind = options switch
        {
            BrickConfettiOptions bricks => bricks.Size,
            CustomConfettiOptions custom => custom.ParticleTemplate,
            _ => (object)options.GetType()
        };
        if (!kinds.TryGetValue(kind, out shown)) kinds[kind] = shown = Make(options);
        (shown.Position2, shown.LocalScale) = (options.PositionOffset, new(options.Scale));
        active = shown.Object.AllBelow<Particles>(Inactive.Include);
        foreach (var particles in active)
        {
            particles.Loops = options.Loop;
            particles.Colors = options.ConfettiGradient ?? ownColors[particles];
        }
    }

    public override void Show(Action? onComplete = null)
    {
        if (shown is null) throw new InvalidOperationException("Confetti options not set");
        moving ??= BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        foreach (var particles in active)
        {
            particles.Clear(Reach.Alone);
            particles.Play(Reach.Alone);
        }
        base.Show(onComplete);
    }

    public override void Hide(Action? onComplete = null)
    {
        foreach (var particles in active)
        {
            particles.Stop(Reach.Alone);
            particles.Clear(Reach.Alone);
        }
        moving?.Dispose();
        moving = null;
        base.Hide(onComplete);
    }

    private UiRect Make(ConfettiOptions options)
    {
        var home = new SceneObject(options.GetType().Name, Object);
        home.Rect.Fill();
        if (options is CustomConfettiOptions custom) custom.ParticleTemplate.Copy(home);
        else ConfettiKinds.Fill(home, options);
        foreach (var particles in home.AllBelow<Particles>(Inactive.Include))
        {
            ownColors[particles] = particles.Colors;
            particles.Stopped += _ =>
            {
                if (moving is not null && !active.Exists(static one => one.IsPlaying)) ParticleSystemStopped?.Invoke();
            };
        }
        return home.Rect;
    }
}

internal static class ConfettiKinds
{
    public static void Fill(SceneObject home, ConfettiOptions options)
    {
        switch (options)
        {
            case BrickConfettiOptions { Size: BrickConfettiSize.SMALL }:
                PutBricks("Middle", new(0.5f), 45, new(20, 160), new(250, 650)); break;
            case BrickConfettiOptions:
                PutBricks("Left", Vector2.Zero, 90, new(50, 85), new(700, 1350));
                PutBricks("Right", Vector2.UnitX, 90, new(95, 130), new(700, 1350));
                break;
            case RainConfettiOptions: PutPaper("Rain", new(0, 1), new(1, 1), 0, 90, new(240, 300), new(60, 200)); break;
            default: PutPaper("Paper", new(0.3f, 0), new(0.7f, 0), 110, 40, new(60, 120), new(600, 1100)); break;
        }

        void PutBricks(string name, Vector2 place, int count, Spread direction, Spread speed)
        {
            var at = new SceneObject(name, home);
            at.Rect.Pin(place, Vector2.Zero, new(60));
            at.Add<Particles>(particles =>
            {
                particles.Burst = count;
                particles.Duration = 0.1f;
                particles.Lifetime = new(1.6f, 2.6f);
                particles.Pictures = [Packaged.Load<Sprite>("DesignSystem/ConfettiBrick")!];
                particles.Size = new(18, 34);
                particles.Direction = direction;
                particles.Speed = speed;
                particles.Gravity = new(0, -750, 0);
            });
        }

        void PutPaper(string name, Vector2 from, Vector2 to, int burst, float rate, Spread direction, Spread speed)
        {
            var at = new SceneObject(name, home);
            (at.Rect.AnchorLow, at.Rect.AnchorHigh, at.Rect.ExtraSize) = (from, to, new(0, 20));
            at.Add<Particles>(particles =>
            {
                particles.Burst = burst;
                particles.Rate = rate;
                particles.Duration = 1.5f;
                particles.Lifetime = new(2, 3.2f);
                particles.Size = new(12, 22);
                particles.Direction = direction;
                particles.Speed = speed;
                particles.Gravity = new(0, -420, 0);
            });
        }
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
        return root.Add<ParticleEffectsPresentation>();
    }
}
