namespace Engine.Time;

/// <summary>
/// The value that a routine returns to be resumed later; null means the next frame. It has no state of a single use, so one object can be
/// used many times and by several routines.
/// </summary>
public abstract class Wait
{
    public static Wait EndOfFrame { get; } = new EndOfFrameWait();

    /// <summary>Called when a routine begins to wait. The returned value is passed to every test of this wait.</summary>
    protected internal virtual double Begin() => 0;

    protected internal abstract bool IsOver(double begun);

    /// <summary>The phase in which the routine is resumed.</summary>
    protected internal virtual Phase Phase => Phase.Routines;

    /// <summary>Waits until the first frame after these seconds; they follow the clock's speed.</summary>
    public static Wait Seconds(double seconds) => new SecondsWait(seconds);
    public static Wait RealSeconds(double seconds) => new RealSecondsWait(seconds);

    /// <summary>Waits until the condition holds; it is tested once per frame.</summary>
    public static Wait Until(Func<bool> condition) => new ConditionWait(condition);
    public static Wait While(Func<bool> condition) => new ConditionWait(() => !condition());

    /// <summary>Waits until the task has ended, whether it succeeded or not.</summary>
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
