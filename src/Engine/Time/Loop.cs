using System.Collections.Concurrent;

namespace Engine.Time;

/// <summary>
/// The main thread's frames, and actions posted to it by other threads. Posted actions run before each frame and as soon as possible
/// between frames, in the order in which they were posted, and never within the call that posts them.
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
    private static volatile Exception? failure;

    static Loop() => StaticState.Cleared += Forget;

    /// <summary>Raised when everything has its final position, right before cameras and canvases draw.</summary>
    public static event Action? BeforeDraw;

    /// <summary>Frames per second; at least one.</summary>
    public static int FrameRate { get; set => field = Math.Max(value, 1); } = 60;

    public static Phase? Current { get; private set; }

    public static bool IsMainThread => Thread.CurrentThread == mainThread;

    internal static bool IsQuitting => quitting;

    public static void Post(Action action)
    {
        posted.Enqueue(action);
        Wake();
    }

    /// <summary>Runs the action once, in the next occurrence of the phase; if called within the phase itself, one frame later.</summary>
    public static void Next(Phase phase, Action action) => hooks[(int)phase].Next.Add(action);

    /// <summary>Runs the action in that phase of every frame, until the returned object is disposed of.</summary>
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

    /// <summary>Ends the run with this error as soon as the current frame has ended: nothing can go on without what is missing.</summary>
    public static void Fail(Exception error)
    {
        failure ??= error;
        Wake();
    }

    /// <summary>Makes the calling thread the main thread.</summary>
    internal static void Start()
    {
        mainThread = Thread.CurrentThread;
        SynchronizationContext.SetSynchronizationContext(new MainThreadContext());
    }

    /// <summary>Runs frames by the machine's clock until <see cref="Quit"/>.</summary>
    internal static void Run()
    {
        var due = Clock.Running;
        while (!quitting)
        {
            var wait = due - Clock.Running;
            if (wait > 0)
            {
                wake.Wait((int)Math.Ceiling(wait * 1000)); // rounded up to whole milliseconds, or the rest would be spent in a busy loop
                RunPosted(TimeSpan.MaxValue, until: due);
                continue;
            }
            PlayFrame(Clock.Running);
            // After a long frame, missed frames are not made up for.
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
        // A hand-driven frame has no deadline, and the speed of the machine must not affect the run.
        RunPosted(Clock.IsHandDriven ? patienceByHand : patience, double.MaxValue);
        Clock.BeginFrame(now);
        for (var phase = 0; phase < phases; phase++)
        {
            Current = (Phase)phase;
            if (Current == Phase.BeforeDraw) BeforeDraw.Call();
            hooks[phase].Run();
        }
        Current = null;
        if (failure is { } error) throw error;
    }

    private static void RunPosted(TimeSpan atMost, double until)
    {
        Interlocked.Exchange(ref wakeAsked, 0); // reset first, or an action posted just now would wait for the frame
        var end = atMost == TimeSpan.MaxValue ? long.MaxValue : Environment.TickCount64 + (long)atMost.TotalMilliseconds;
        while (posted.TryDequeue(out var action))
        {
            Guard.Run(action);
            if (posted.IsEmpty) return;
            if (Environment.TickCount64 < end && Clock.Running < until) continue;
            Wake(); // the remaining actions run after the frame that is due
            return;
        }
    }

    private static void Forget()
    {
        posted.Clear();
        hooks = NewHooks();
        BeforeDraw = null;
        Current = null;
        quitting = false;
        failure = null;
        FrameRate = 60;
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

    /// <summary>Lets `await` on the main thread resume on it.</summary>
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
