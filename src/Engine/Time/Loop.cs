using System.Collections.Concurrent;

namespace Engine.Time;

/// <summary>
/// The main thread's frames and the work that others post to it. Posted work runs before each frame and, woken at
/// once, between frames, in the order in which it came and never inside the call that posts it.
/// </summary>
public static class Loop
{
    private static readonly TimeSpan patience = TimeSpan.FromMilliseconds(10), patienceByHand = TimeSpan.FromSeconds(5);
    private static readonly int phases = Enum.GetValues<Phase>().Length;

    private static readonly ConcurrentQueue<Action> posted = new();
    private static readonly SemaphoreSlim wake = new(0);
    [OutlivesRun("belongs to the semaphore")] private static int wakeAsked;
    private static Hooks[] hooks = NewHooks();
    [OutlivesRun("each run sets it")] private static Thread? mainThread;
    private static volatile bool quitting;

    static Loop() => EngineRun.Cleared += Forget;

    /// <summary>Called when everything has its final place, right before cameras and canvases draw.</summary>
    public static event Action? BeforeDraw;

    /// <summary>Frames a second; at least one.</summary>
    public static int FrameRate { get; set => field = Math.Max(value, 1); } = 60;

    public static Phase? Current { get; private set; }

    public static bool IsMainThread => Thread.CurrentThread == mainThread;

    internal static bool IsQuitting => quitting;

    public static void Post(Action action)
    {
        posted.Enqueue(action);
        Wake();
    }

    /// <summary>Runs the action once, when that phase comes next; asked for inside the phase itself, a frame later.</summary>
    public static void Next(Phase phase, Action action) => hooks[(int)phase].Next.Add(action);

    /// <summary>Runs the action in that phase of every frame until the answer is disposed.</summary>
    public static IDisposable Every(Phase phase, Action action)
    {
        var hook = new Hook(action);
        hooks[(int)phase].Every.Add(hook);
        return hook;
    }

    public static void Quit()
    {
        quitting = true;
        Wake();
    }

    /// <summary>Makes the calling thread the main thread.</summary>
    internal static void Start()
    {
        mainThread = Thread.CurrentThread;
        SynchronizationContext.SetSynchronizationContext(new MainThreadContext());
    }

    /// <summary>Plays frames by the machine's clock until <see cref="Quit"/>.</summary>
    internal static void Run()
    {
        var due = Clock.Running;
        while (!quitting)
        {
            var wait = due - Clock.Running;
            if (wait > 0)
            {
                wake.Wait((int)Math.Ceiling(wait * 1000)); // in whole milliseconds: the rest would be spent turning in circles
                RunPosted(TimeSpan.MaxValue, until: due);
                continue;
            }
            PlayFrame(Clock.Running);
            // After a long frame the rhythm starts anew; missed frames are not made up for.
            due = Math.Max(due + 1.0 / FrameRate, Clock.Running - 1.0 / FrameRate);
        }
    }

    internal static void Wake()
    {
        if (Interlocked.Exchange(ref wakeAsked, 1) == 0) wake.Release();
    }

    internal static void WaitForWork(TimeSpan atMost)
    {
        wake.Wait(atMost);
        RunPosted(TimeSpan.MaxValue, double.MaxValue);
    }

    internal static void PlayFrame(double now)
    {
        // By hand nobody waits for the frame, and a slow machine must not make a run another.
        RunPosted(Clock.IsHandDriven ? patienceByHand : patience, double.MaxValue);
        Clock.BeginFrame(now);
        for (var phase = 0; phase < phases; phase++)
        {
            Current = (Phase)phase;
            if (Current == Phase.BeforeDraw) BeforeDraw.Call();
            hooks[phase].Run();
        }
        Current = null;
    }

    private static void RunPosted(TimeSpan atMost, double until)
    {
        Interlocked.Exchange(ref wakeAsked, 0); // before the queue is looked at: an action that comes just now would wait for the frame
        var end = atMost == TimeSpan.MaxValue ? long.MaxValue : Environment.TickCount64 + (long)atMost.TotalMilliseconds;
        while (posted.TryDequeue(out var action))
        {
            Guard.Run(action);
            if (posted.IsEmpty) return;
            if (Environment.TickCount64 < end && Clock.Running < until) continue;
            Wake(); // the rest comes after the frame that is due
            return;
        }
    }

    private static void Forget()
    {
        posted.Clear();
        hooks = NewHooks();
        (BeforeDraw, Current, quitting, FrameRate) = (null, null, false, 60);
    }

    private static Hooks[] NewHooks() => [.. Enumerable.Range(0, phases).Select(_ => new Hooks())];

    private sealed class Hook(Action action) : IDisposable
    {
        public Action? Action = action;
        public void Dispose() => Action = null;
    }

    private sealed class Hooks
    {
        public readonly List<Hook> Every = [];
        public List<Action> Next = [];
        private List<Action> running = [];

        public void Run()
        {
            var count = Every.Count;
            var gone = false;
            for (var i = 0; i < count; i++)
            {
                if (Every[i].Action is { } action) Guard.Run(action);
                else gone = true;
            }
            if (gone) Every.RemoveAll(hook => hook.Action is null);

            if (Next.Count == 0) return;
            (running, Next) = (Next, running);
            foreach (var action in running) Guard.Run(action);
            running.Clear();
        }
    }

    /// <summary>Lets `await` on the main thread resume there.</summary>
    private sealed class MainThreadContext : SynchronizationContext
    {
        public override void Post(SendOrPostCallback callback, object? state) => Loop.Post(() => callback(state));

        public override void Send(SendOrPostCallback callback, object? state)
        {
            if (IsMainThread)
            {
                callback(state);
                return;
            }
            using var done = new ManualResetEventSlim();
            Exception? failure = null;
            Loop.Post(() =>
            {
                try { callback(state); }
                catch (Exception error) { failure = error; }
                finally { done.Set(); }
            });
            done.Wait();
            if (failure is not null) throw new InvalidOperationException("The call on the main thread failed.", failure);
        }

        public override SynchronizationContext CreateCopy() => this;
    }
}
