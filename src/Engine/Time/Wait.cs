namespace Engine.Time;

/// <summary>
/// What a routine hands out to be resumed later; null means the next frame. It keeps nothing of one use, so that one
/// object can serve many times and several routines.
/// </summary>
public abstract class Wait
{
    public static Wait EndOfFrame { get; } = new EndOfFrameWait();

    /// <summary>Called when a routine begins to wait. What it answers is given to every test of this use.</summary>
    protected internal virtual double Begin() => 0;

    protected internal abstract bool IsOver(double begun);

    /// <summary>Where the routine is resumed.</summary>
    protected internal virtual Phase Phase => Phase.Routines;

    /// <summary>Until the first frame that reaches these seconds; they follow the clock's speed.</summary>
    public static Wait Seconds(double seconds) => new SecondsWait(seconds);
    public static Wait RealSeconds(double seconds) => new RealSecondsWait(seconds);

    /// <summary>Until the condition, tested once a frame, holds.</summary>
    public static Wait Until(Func<bool> condition) => new ConditionWait(condition);
    public static Wait While(Func<bool> condition) => new ConditionWait(() => !condition());

    /// <summary>Until the task has ended, however it ended.</summary>
    public static Wait For(Task task) => new ConditionWait(() => task.IsCompleted);

    private sealed class EndOfFrameWait : Wait
    {
        protected internal override bool IsOver(double begun) => true;
        protected internal override Phase Phase => Phase.EndOfFrame;
    }

    private sealed class SecondsWait(double seconds) : Wait
    {
        protected internal override double Begin() => Clock.Now + seconds;
        protected internal override bool IsOver(double begun) => Clock.Now >= begun;
    }

    private sealed class RealSecondsWait(double seconds) : Wait
    {
        protected internal override double Begin() => Clock.RealNow + seconds;
        protected internal override bool IsOver(double begun) => Clock.RealNow >= begun;
    }

    private sealed class ConditionWait(Func<bool> condition) : Wait
    {
        protected internal override bool IsOver(double begun) => condition();
    }
}
