namespace Engine.Time;

/// <summary>
/// The common part of promises with and without a value. A promise settles once; later attempts have no effect. Callbacks run within the
/// settling call, in the order in which they were attached, or at once if the promise has already settled.
/// </summary>
public abstract class Settlement
{
    private List<Action>? followers;
    private List<Action<float>>? watchers;
    private bool isFollowed;

    static Settlement() => StaticState.Cleared += static () => Unhandled = null;

    /// <summary>Raised for a rejection that no callback handles. Without a listener it is logged.</summary>
    public static event Action<Exception>? Unhandled;

    public bool IsPending { get; private set; } = true;
    public bool IsResolved => !IsPending && Error is null;
    public bool IsRejected => Error is not null;
    public Exception? Error { get; private set; }

    public void Reject(Exception error)
    {
        if (!IsPending) return;
        Error = error;
        Settle();
        // Reported later, because the code that receives the promise from the running call can still attach a callback.
        if (!isFollowed) Loop.Post(ReportIfUnhandled);
    }

    /// <summary>Reports the progress of the work, from 0 to 1.</summary>
    public void ReportProgress(float done)
    {
        if (!IsPending || watchers is null) return;
        foreach (var watcher in watchers.ToArray()) Guard.Run(watcher, done);
    }

    private protected void Watch(Action<float> watcher) => (watchers ??= []).Add(watcher);

    private protected void Settle()
    {
        IsPending = false;
        watchers = null;
        if (followers is not { } waiting) return;
        followers = null;
        foreach (var follower in waiting) follower();
    }

    /// <summary>Makes <paramref name="next"/> depend on this promise; an exception in a callback rejects it.</summary>
    private protected TNext Follow<TNext>(TNext next, Action<TNext> resolved, Action<TNext, Exception>? rejected = null)
        where TNext : Settlement
    {
        isFollowed = true;
        if (IsPending) (followers ??= []).Add(Continue);
        else Continue();
        return next;

        void Continue()
        {
            try
            {
                if (Error is null) resolved(next);
                else if (rejected is null) next.Reject(Error);
                else rejected(next, Error);
            }
            catch (Exception error) { next.Reject(error); }
        }
    }

    private void ReportIfUnhandled()
    {
        if (isFollowed || Error is null) return;
        if (Unhandled is { } listeners) listeners(Error);
        else EngineLog.Error(Error, "A promise that nobody follows");
    }
}

/// <summary>The completion of some work, without a value.</summary>
public sealed class Promise : Settlement
{
    public static Promise Resolved()
    {
        var promise = new Promise();
        promise.Resolve();
        return promise;
    }

    public static Promise Rejected(Exception error)
    {
        var promise = new Promise();
        promise.Reject(error);
        return promise;
    }

    /// <summary>Resolves when all promises have resolved; the first rejection rejects it. Its progress is their mean.</summary>
    public static Promise All(params IEnumerable<Promise> promises)
    {
        var all = new Promise();
        var parts = promises.ToArray();
        if (parts.Length == 0) all.Resolve();
        var left = parts.Length;
        var progress = new float[parts.Length];
        for (var i = 0; i < parts.Length; i++)
        {
            var at = i;
            parts[i].OnProgress(Report);
            parts[i].Follow(all, _ =>
            {
                Report(1);
                if (--left == 0) all.Resolve();
            });

            void Report(float done)
            {
                progress[at] = done;
                all.ReportProgress(progress.Average());
            }
        }
        return all;
    }

    /// <summary>Starts each work when the previous one has resolved; the first rejection ends the sequence.</summary>
    public static Promise OneByOne(params IEnumerable<Func<Promise>> works)
    {
        var whole = new Promise();
        var row = works.ToArray();
        Start(0);
        return whole;

        void Start(int index)
        {
            if (index == row.Length)
            {
                whole.Resolve();
                return;
            }
            whole.ReportProgress((float)index / row.Length);
            Resolved().Then(row[index])
                .OnProgress(done => whole.ReportProgress((index + done) / row.Length))
                .Follow(whole, _ => Start(index + 1));
        }
    }

    public void Resolve()
    {
        if (IsPending) Settle();
    }

    public Promise OnProgress(Action<float> watcher)
    {
        Watch(watcher);
        return this;
    }

    public Promise Then(Action action) => Follow(new Promise(), next =>
    {
        action();
        next.Resolve();
    });

    public Promise Then(Func<Promise> action) => Follow(new Promise(), next => action().Feed(next));
    public Promise Then(Func<Promise> action, Func<Exception, Promise> failed) =>
        Follow(new Promise(), next => action().Feed(next), (next, error) => failed(error).Feed(next));

    public Promise<T> Then<T>(Func<T> action) => Follow(new Promise<T>(), next => next.Resolve(action()));
    public Promise<T> Then<T>(Func<Promise<T>> action) => Follow(new Promise<T>(), next => action().Feed(next));

    /// <summary>
    /// Handles a rejection of this promise or of one that it depends on; the returned promise resolves as if there had been none.
    /// </summary>
    public Promise Catch(Action<Exception> action) => Follow(new Promise(), next => next.Resolve(), (next, error) =>
    {
        action(error);
        next.Resolve();
    });

    /// <summary>Runs the action however the promise ends, and passes on its progress and result.</summary>
    public Promise Finally(Action action)
    {
        var after = new Promise();
        OnProgress(after.ReportProgress);
        return Follow(after, next =>
        {
            action();
            next.Resolve();
        }, (next, error) =>
        {
            action();
            next.Reject(error);
        });
    }

    internal void Feed(Promise next)
    {
        OnProgress(next.ReportProgress);
        Follow(next, static next => next.Resolve());
    }
}

/// <summary>A value that arrives later, or an error in its place.</summary>
public sealed class Promise<T> : Settlement
{
    private T value = default!;

    /// <summary>The value; throws unless the promise has resolved.</summary>
    public T Value => IsResolved ? value : throw new InvalidOperationException("The promise has no value.", Error);

    public static Promise<T> Resolved(T value)
    {
        var promise = new Promise<T>();
        promise.Resolve(value);
        return promise;
    }

    public static Promise<T> Rejected(Exception error)
    {
        var promise = new Promise<T>();
        promise.Reject(error);
        return promise;
    }

    public void Resolve(T result)
    {
        if (!IsPending) return;
        value = result;
        Settle();
    }

    public Promise<T> OnProgress(Action<float> watcher)
    {
        Watch(watcher);
        return this;
    }

    public Promise Then(Action<T> action) => Follow(new Promise(), next =>
    {
        action(value);
        next.Resolve();
    });

    public Promise Then(Func<T, Promise> action) => Follow(new Promise(), next => action(value).Feed(next));
    public Promise<TNext> Then<TNext>(Func<T, TNext> action) => Follow(new Promise<TNext>(), next => next.Resolve(action(value)));
    public Promise<TNext> Then<TNext>(Func<T, Promise<TNext>> action) => Follow(new Promise<TNext>(), next => action(value).Feed(next));

    public Promise<TNext> Then<TNext>(Func<T, Promise<TNext>> action, Func<Exception, Promise<TNext>> failed) =>
        Follow(new Promise<TNext>(), next => action(value).Feed(next), (next, error) => failed(error).Feed(next));

    /// <summary>
    /// Handles a rejection of this promise or of one that it depends on; the returned promise resolves as if there had been none.
    /// </summary>
    public Promise Catch(Action<Exception> action) => Then(static _ => { }).Catch(action);

    public Promise<T> Catch(Func<Exception, T> substitute) =>
        Follow(new Promise<T>(), next => next.Resolve(value), (next, error) => next.Resolve(substitute(error)));

    /// <summary>Runs the action however the promise ends, and passes on its result.</summary>
    public Promise<T> Finally(Action action) => Follow(new Promise<T>(), next =>
    {
        action();
        next.Resolve(value);
    }, (next, error) =>
    {
        action();
        next.Reject(error);
    });

    internal void Feed(Promise<T> next)
    {
        OnProgress(next.ReportProgress);
        Follow(next, next => next.Resolve(value));
    }
}
