using System.Collections;

namespace Engine.Time;

/// <summary>
/// Work over several frames, written as an iterator of <see cref="Wait"/> (null: the next frame). Its first step runs within the starting
/// call. It ends without another step when it is stopped or its owner becomes inactive. An iterator that it waits for is a part of it and
/// ends with it; a routine that was started separately continues.
/// </summary>
public sealed class Routine : Wait
{
    private static readonly List<Routine> running = [];

    static Routine() => StaticState.Cleared += Forget;

    private readonly IRoutineOwner? owner;
    private IEnumerator? steps;
    private Wait? wait;
    private Routine? part;
    private double begun;
    private long waitsSince;
    private bool stepping;

    private Routine(IEnumerator steps, IRoutineOwner? owner) => (this.steps, this.owner) = (steps, owner);

    public bool IsRunning { get; private set; }

    /// <summary>Starts a routine without an owner.</summary>
    public static Routine Start(IEnumerator steps) => Start(steps, null);

    internal static Routine Start(IEnumerator steps, IRoutineOwner? owner)
    {
        var routine = new Routine(steps, owner);
        if (owner is { CanRunRoutines: false })
        {
            EngineLog.Warning($"[{owner}] is inactive: its routine does not start.");
            return routine;
        }
        routine.IsRunning = true;
        running.Add(routine); // added first, because the first step may end the routine by ending its object
        routine.Step();
        // Moved behind the routines that it has started itself, so that it notices their end in the same frame.
        running.RemoveAt(running.LastIndexOf(routine));
        if (routine.IsRunning) running.Add(routine);
        return routine;
    }

    /// <summary>Ends the routine. If it stops itself, the running step is finished.</summary>
    public void Stop()
    {
        if (!IsRunning) return;
        IsRunning = false;
        if (!stepping) Release();
    }

    internal static void StopAllOf(IRoutineOwner owner)
    {
        for (var i = running.Count - 1; i >= 0; i--)
            if (running[i].owner == owner) running[i].Stop();
    }

    internal static void StopInactive()
    {
        for (var i = running.Count - 1; i >= 0; i--)
            if (running[i].owner is { CanRunRoutines: false }) running[i].Stop();
    }

    internal static void Install()
    {
        Loop.Every(Phase.Routines, () => Resume(Phase.Routines));
        Loop.Every(Phase.EndOfFrame, () => Resume(Phase.EndOfFrame));
    }

    private static void Forget()
    {
        foreach (var routine in running.ToArray()) routine.Stop();
        running.Clear();
    }

    protected internal override bool IsOver(double begun) => !IsRunning;

    private static void Resume(Phase phase)
    {
        var count = running.Count; // routines that are started now wait for a later frame
        for (var i = 0; i < count; i++)
        {
            var routine = running[i];
            if (routine.IsRunning && routine.IsDue(phase)) routine.Step();
        }
        if (phase == Phase.EndOfFrame) running.RemoveAll(routine => !routine.IsRunning);
    }

    private bool IsDue(Phase phase)
    {
        if ((wait?.Phase ?? Phase.Routines) != phase) return false;
        // A wait for the end of the frame can be over within the same frame; all others take at least until the next one.
        if (phase == Phase.Routines && waitsSince == Clock.Frame) return false;
        try { return wait is null || wait.IsOver(begun); }
        catch (Exception error)
        {
            Fail(error);
            Release();
            return false;
        }
    }

    private void Step()
    {
        stepping = true;
        try
        {
            if (!steps!.MoveNext()) IsRunning = false;
            else if (IsRunning)
            {
                wait = steps.Current switch
                {
                    null => null,
                    Wait asked => asked,
                    Task task => For(task),
                    IEnumerator inner => part = Start(inner, owner),
                    var other => throw new InvalidOperationException($"A routine cannot wait for {other}."),
                };
                begun = wait?.Begin() ?? 0;
                waitsSince = Clock.Frame;
            }
        }
        catch (Exception error) { Fail(error); }
        finally { stepping = false; }
        if (!IsRunning) Release();
    }

    private void Fail(Exception error)
    {
        IsRunning = false;
        EngineLog.Error(error, owner ?? (object?)steps);
    }

    /// <summary>Lets go of all that it has worked with, such as earlier routines: whoever keeps it would keep that too.</summary>
    private void Release()
    {
        part?.Stop();
        Guard.Run(() => (steps as IDisposable)?.Dispose());
        (steps, wait, part) = (null, null, null);
    }
}

internal interface IRoutineOwner
{
    bool CanRunRoutines { get; }
}
