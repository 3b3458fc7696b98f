using Engine.Objects;
using Engine.Time;

namespace ServiceSdk.Native;

/// <summary>Takes work from any thread to the main one, and back.</summary>
public sealed class ThreadDispatcher : Component
{
    /// <summary>Runs actions in the order of the calls, never within the call itself.</summary>
    public static void RunOnMainThread(Action action) => Loop.Post(action);

    public static void RunAsync(Action action) => RunAsync(_ => action(), state: null);

    public static void RunAsync(Action<object?> action, object? state)
    {
        var work = RealWork.Begin();
        Task.Run(() =>
        {
            using (work) action(state);
        }).Unawaited();
    }
}
