using Engine.Motion;
using Engine.Objects;

namespace UiTools.TweenSequencer;

/// <summary>
/// Plays a list of actions as one animation, on request or automatically when its object is switched on and off. By default it repeats
/// forever while its object is active.
/// </summary>
public sealed class TweenAnimationController : Component
{
    public enum PlayAction { None, PlayOrResume, PlayOrRestart }

    public enum StopAction { None, Rewind, Pause, RewindAndPause, Kill }

    private Sequence? tweener;

    /// <summary>The parts, in the order in which they are placed.</summary>
    [field: Designed] public List<ABaseTweenSequencePart> Parts { get; set; } = [];

    /// <summary>The number of repetitions of the whole animation; −1 for endless.</summary>
    [field: Designed] public int Loops { get; set; } = -1;
    [field: Designed] public LoopKind LoopType { get; set; }

    /// <summary>The time in the animation at which playing begins, in seconds.</summary>
    [field: Designed] public float Offset { get; set; }
    [field: Designed] public float TimeScale { get; set; } = 1;

    /// <summary>Whether the animation keeps its speed when the app's time is slowed or stopped.</summary>
    [field: Designed] public bool IgnoresTimeScale { get; set; }
    [field: Designed] public MotionPhase UpdateTime { get; set; }

    [field: Designed] public PlayAction OnAwake { get; set; }
    [field: Designed] public PlayAction OnStart { get; set; }
    [field: Designed] public PlayAction OnEnable { get; set; } = PlayAction.PlayOrRestart;
    [field: Designed] public StopAction OnDisable { get; set; } = StopAction.RewindAndPause;

    /// <summary>Raised when the last started animation has ended or was completed.</summary>
    public event Action? SequenceCompleted;

    public bool IsPlaying => tweener is { IsActive: true, IsPlaying: true };
    public bool IsPaused => tweener is { IsActive: true, IsInitialized: true, IsPlaying: false, IsComplete: false };
    public bool IsInitialized => tweener is { IsActive: true, IsInitialized: true };

    /// <summary>Seconds including all loops; infinite for an endless animation.</summary>
    public float Duration
    {
        get
        {
            var measured = Build();
            var seconds = (float)measured.Duration;
            measured.Kill();
            return seconds;
        }
    }

    /// <summary>Restarts from the beginning.</summary>
    public void Play()
    {
        Kill(false);
        tweener = Build();
        // The animation is kept after its end, so that it can still be rewound.
        tweener.Keep().WhenCompleted(() => SequenceCompleted?.Invoke());
        if (Offset > 0) tweener.GoTo(Offset);
    }

    /// <summary>Jumps to the end without running the calls in between. Has no effect on an endless animation.</summary>
    public void Complete() => tweener?.Complete();

    public void Kill(bool complete)
    {
        // A listener may start the next animation while this one is being completed.
        var killed = tweener;
        if (complete) killed?.Complete();
        killed?.Kill();
        if (tweener == killed) tweener = null;
    }

    public void KillAndRewind()
    {
        tweener?.Rewind();
        Kill(false);
    }

    /// <summary>Restores the state before the animation, and pauses it there.</summary>
    public void Rewind()
    {
        tweener?.Rewind();
        Pause();
    }

    public void Pause() => tweener?.Pause();

    public void Resume()
    {
        if (tweener is { IsActive: true, IsPlaying: false }) tweener.Play();
    }

    protected override void Created() => Execute(OnAwake);
    protected override void Enabled() => Execute(OnEnable);
    protected override void Started() => Execute(OnStart);
    protected override void Disabled() => Execute(OnDisable);
    protected override void Destroyed() => Kill(false);

    private Sequence Build()
    {
        var built = new Sequence();
        built.On(this).In(UpdateTime).InRealTime(IgnoresTimeScale).AtSpeed(TimeScale).Loop(Loops, LoopType);
        foreach (var part in Parts) part.AddToSequence(built);
        return built;
    }

    private void Execute(PlayAction action)
    {
        switch (action)
        {
            case PlayAction.None: return;
            case PlayAction.PlayOrResume when tweener is { IsActive: true }: Resume(); return;
            case PlayAction.PlayOrResume or PlayAction.PlayOrRestart: Play(); return;
            default: throw new ArgumentOutOfRangeException(nameof(action), action, null);
        }
    }

    private void Execute(StopAction action)
    {
        switch (action)
        {
            case StopAction.None: return;
            case StopAction.Rewind or StopAction.RewindAndPause: Rewind(); return;
            case StopAction.Pause: Pause(); return;
            case StopAction.Kill: Kill(false); return;
            default: throw new ArgumentOutOfRangeException(nameof(action), action, null);
        }
    }
}
