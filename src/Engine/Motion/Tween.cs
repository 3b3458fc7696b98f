using Engine.Maths;
using Engine.Time;

namespace Engine.Motion;

public enum LoopKind
{
    /// <summary>Each loop starts from the beginning.</summary>
    Restart,

    /// <summary>Every second loop runs backwards.</summary>
    Yoyo,

    /// <summary>Each loop continues from the end of the last one.</summary>
    Incremental,
}

/// <summary>
/// The phase of the frame in which a motion advances; with <see cref="ByHand"/> only <see cref="Tween.Advance"/> moves it.
/// </summary>
public enum MotionPhase { Normal, Late, ByHand }

/// <summary>
/// A change over time. It starts by itself in the next motion phase, unless it is part of a sequence or <see cref="Paused"/>. Once it has
/// ended it is no longer active, unless <see cref="Keep"/> was called.
/// </summary>
public abstract partial class Tween
{
    private protected double delay;
    private protected int loops = 1;
    private protected LoopKind loopKind;

    private IMortal? target;
    private bool isKept;
    private bool isRealTime;
    private bool isFresh = true;
    private bool hasEnded;
    private bool isBackwards;
    private bool isAtStart = true; // nothing of this run has been shown yet
    private double at; // seconds from the start, the delay included
    private Action? begun, updated, looped, completed, rewound, ended;

    private protected Tween() => Motions.Add(this);

    /// <summary>Whether the motion can still be controlled: it has neither ended nor been killed.</summary>
    public bool IsActive { get; private set; } = true;
    public bool IsPlaying { get; private set; } = true;

    /// <summary>Whether the start values have been read.</summary>
    public bool IsInitialized { get; private protected set; }
    public bool IsComplete => !double.IsInfinity(Length) && at >= Length && hasEnded;

    /// <summary>The length of one loop in seconds.</summary>
    public abstract double LoopLength { get; }

    /// <summary>The length of all loops in seconds, without the delay.</summary>
    public double Duration => loops < 0 ? double.PositiveInfinity : LoopLength * loops;

    /// <summary>The time played in seconds, without the delay.</summary>
    public double Elapsed => Math.Max(0, at - delay);

    public float Speed { get; set; } = 1;
    public MotionPhase Phase { get; private set; }
    internal Sequence? Within { get; private set; }
    internal double Length => delay + Duration;

    public Tween After(double seconds)
    {
        delay = Math.Max(0, seconds);
        return this;
    }

    /// <summary>Sets the number of loops; −1 is endless.</summary>
    public Tween Loop(int times, LoopKind kind = LoopKind.Restart)
    {
        (loops, loopKind) = (times < 0 ? -1 : Math.Max(1, times), kind);
        return this;
    }

    public Tween AtSpeed(float speed)
    {
        Speed = speed;
        return this;
    }

    public Tween InRealTime(bool real = true)
    {
        isRealTime = real;
        return this;
    }

    public Tween In(MotionPhase phase)
    {
        Phase = phase;
        return this;
    }

    /// <summary>Binds the motion to an object, component or asset: it is killed when that is destroyed.</summary>
    public Tween On(IMortal? target)
    {
        this.target = target;
        return this;
    }

    public Tween Keep()
    {
        isKept = true;
        return this;
    }

    public Tween Paused()
    {
        Pause();
        return this;
    }

    /// <summary>Registers a call for the motion's first step, after the delay.</summary>
    public Tween WhenBegun(Action action)
    {
        begun += action;
        return this;
    }

    public Tween WhenUpdated(Action action)
    {
        updated += action;
        return this;
    }

    public Tween WhenLooped(Action action)
    {
        looped += action;
        return this;
    }

    public Tween WhenCompleted(Action action)
    {
        completed += action;
        return this;
    }

    public Tween WhenRewound(Action action)
    {
        rewound += action;
        return this;
    }

    /// <summary>Registers a call for the end of each run, whether the motion completed or was killed.</summary>
    public Tween WhenEnded(Action action)
    {
        ended += action;
        return this;
    }

    public virtual Tween With(Ease ease) => this;
    public Tween With(Curve curve) => With(Ease.Of(curve));

    public void Play()
    {
        if (!IsActive || IsComplete && !isBackwards) return;
        IsPlaying = true;
    }

    public void PlayForwards()
    {
        isBackwards = false;
        Play();
    }

    public void PlayBackwards()
    {
        if (!IsActive) return;
        if (loops < 0 && at > delay + LoopLength) at = delay + (at - delay) % LoopLength;
        (isBackwards, hasEnded) = (true, false);
        Play();
    }

    public void Pause() => IsPlaying = false;

    public void Restart()
    {
        if (!IsActive) return;
        Rewind();
        isFresh = true;
        PlayForwards();
    }

    /// <summary>
    /// Returns to the start, before the delay, and restores the start values. Calls that were already made are not undone.
    /// </summary>
    public void Rewind()
    {
        if (!IsActive) return;
        ReturnToStart();
        (isBackwards, hasEnded) = (false, false);
    }

    /// <summary>Jumps to a time, counted from the start without the delay; whether the motion is playing does not change.</summary>
    public void GoTo(double seconds)
    {
        if (!IsActive) return;
        isFresh = false;
        hasEnded = false;
        MoveTo(delay + seconds, Calls.None);
    }

    /// <summary>Stops the motion for good.</summary>
    public void Kill()
    {
        if (!IsActive) return;
        (IsActive, IsPlaying) = (false, false);
        End();
    }

    /// <summary>Jumps to the end. Of the calls on the way, only the motion's own are made. Has no effect on an endless motion.</summary>
    public void Complete() => Finish(Calls.None);

    /// <summary>Jumps to the end and makes all calls on the way, including those of nested sequences.</summary>
    public void CompleteAll() => Finish(Calls.All);

    /// <summary>Advances the motion by these seconds. Called by the motion phases, or by the code that moves a motion by hand.</summary>
    public void Advance(double seconds)
    {
        if (!IsActive || !IsPlaying) return;
        if (HasLostTarget)
        {
            Kill();
            return;
        }
        if (isFresh)
        {
            // The time before the motion's first phase does not count.
            isFresh = false;
            seconds = 0;
        }
        var was = at;
        try { MoveTo(isBackwards ? at - seconds * Speed : at + seconds * Speed, Calls.All); }
        catch (Exception error)
        {
            EngineLog.Error(error, target ?? (object)this);
            Kill();
            return;
        }
        if (!IsActive) return; // a callback has killed the motion
        if (isBackwards && at <= 0)
        {
            IsPlaying = false;
            if (was > 0) Call(rewound);
        }
        else if (!isBackwards && at >= Length && !hasEnded) Arrive();
    }

    internal bool HasLostTarget => target is { IsGone: true };
    internal double Delta => isRealTime ? Clock.RealDelta : Clock.Delta;

    internal void Join(Sequence sequence)
    {
        if (Within is not null || !IsActive)
            throw new InvalidOperationException("A motion can be part of one sequence only, and only before it ends.");
        Within = sequence;
        isFresh = false;
    }

    /// <summary>Moves to a time within the surrounding sequence, with the same effect as playing up to that time.</summary>
    internal void MoveWithin(double to, Calls calls)
    {
        if (HasLostTarget) return;
        var (was, wasAtStart, length) = (at, isAtStart, Length);
        MoveTo(to, calls);
        if (calls == Calls.None) return;
        if ((was < length || wasAtStart) && at >= length && !isAtStart)
        {
            Call(completed);
            Call(ended);
        }
        else if (was > 0 && at <= 0) Call(rewound);
    }

    /// <summary>
    /// Restores the start values. A motion that has not started yet stays untouched, and reads its start values when it starts.
    /// </summary>
    internal void ReturnToStart()
    {
        at = 0;
        if (isAtStart) return;
        isAtStart = true;
        ShowStart();
    }

    /// <summary>Continues from the end values of the previous loop, for an incremental loop of the surrounding sequence.</summary>
    internal abstract void ContinueFrom(int loop);

    /// <summary>Reads the start values.</summary>
    private protected abstract void Initialize();

    /// <summary>Shows the state at <paramref name="to"/>, coming from <paramref name="from"/>.</summary>
    private protected abstract void Show(Moment from, Moment to, Calls calls);

    /// <summary>Restores the values from before the first step.</summary>
    private protected abstract void ShowStart();

    private protected readonly record struct Moment(int Loop, double Seconds);

    internal enum Calls { None, All }

    private void MoveTo(double to, Calls calls)
    {
        var from = at;
        at = Math.Clamp(to, 0, Length);
        if (at < delay || to < 0 || to <= 0 && from > 0)
        {
            if (isAtStart) return;
            if (calls == Calls.All) Show(MomentAt(from - delay), new(0, 0), calls);
            isAtStart = true;
            ShowStart();
            return;
        }
        if (!IsInitialized)
        {
            IsInitialized = true;
            Initialize();
            if (calls == Calls.All) Call(begun);
        }
        var (a, b) = (MomentAt(Math.Max(0, from - delay)), MomentAt(at - delay));
        var first = isAtStart;
        isAtStart = false;
        Show(first ? new(0, -1) : a, b, calls); // the changed object itself asks for a new frame
        if (calls == Calls.None) return;
        for (var crossed = Math.Min(Math.Abs(b.Loop - a.Loop), 100); crossed > 0 && looped is not null; crossed--) Call(looped);
        Call(updated);
    }

    private Moment MomentAt(double seconds)
    {
        var length = LoopLength;
        if (length <= 0) return new(Math.Max(loops, 1) - 1, 0);
        var loop = (int)Math.Min(Math.Floor(seconds / length), loops < 0 ? int.MaxValue - 1 : loops - 1);
        return new(loop, Math.Min(seconds - loop * length, length));
    }

    private void Finish(Calls calls)
    {
        if (!IsActive || hasEnded || double.IsInfinity(Length)) return;
        (isFresh, isBackwards) = (false, false);
        MoveTo(Length, calls);
        if (IsActive) Arrive();
    }

    private void Arrive()
    {
        IsPlaying = false;
        hasEnded = true;
        if (!isKept) IsActive = false;
        Call(completed);
        Call(ended);
    }

    private void End()
    {
        if (hasEnded) return;
        hasEnded = true;
        Call(ended);
    }

    private void Call(Action? action)
    {
        if (action is null) return;
        Guard.Run(action, target);
    }
}
