using Microsoft.AspNetCore.Http;

namespace LocalServices.Hosting;

/// <summary>A fault in an answer.</summary>
public abstract record Fault
{
    /// <summary>The right answer, but bit by bit: it takes this many seconds of the app's clock.</summary>
    public sealed record Slow(double Seconds) : Fault;

    /// <summary>The connection breaks after this many bytes of the document; at 0 before any answer.</summary>
    public sealed record Cut(int AfterBytes = 0) : Fault;

    /// <summary>The service does what it was asked for, but nobody hears of it.</summary>
    public sealed record Lost : Fault;

    /// <summary>Answers are slow, and each of this number is lost, every other time because the service was not reached.</summary>
    public sealed record Weak(double Seconds, int LosesEach) : Fault;

    public sealed record Status(int Code) : Fault;

    /// <summary>A page that answers 200 in place of the document, as the networks of hotels and trains do.</summary>
    public sealed record LogInPage : Fault;
}

/// <summary>The faults that are switched on, by service and path. The latest that fits an address counts.</summary>
public sealed class Faults
{
    private readonly List<Entry> entries = [];
    private int weakAnswers;

    /// <summary>
    /// Switches a fault on for everything of the service whose path begins with the given one ("" for all), until the
    /// answer is disposed or the fault has happened the given number of times.
    /// </summary>
    public IDisposable On(string service, string path, Fault fault, int times = int.MaxValue)
    {
        var entry = new Entry(this, $"/{service}{path}", fault, times);
        lock (entries) entries.Add(entry);
        return entry;
    }

    /// <summary>No service answers, as without a network.</summary>
    public IDisposable Offline()
    {
        var entry = new Entry(this, "/", new Fault.Cut(), int.MaxValue);
        lock (entries) entries.Add(entry);
        return entry;
    }

    public void Clear()
    {
        lock (entries) entries.Clear();
    }

    internal async Task Answer(HttpContext call, RequestDelegate next)
    {
        switch (Take(call.Request.Path))
        {
            case Fault.Slow slow:
                await AnswerSlowly(call, next, slow.Seconds);
                break;
            case Fault.Cut { AfterBytes: <= 0 }:
                call.Abort();
                break;
            case Fault.Cut cut:
                await AnswerInPart(call, next, cut.AfterBytes);
                break;
            case Fault.Weak weak:
                await AnswerWeakly(call, next, weak);
                break;
            case Fault.Lost:
                await Take(call, next);
                call.Abort();
                break;
            case Fault.Status status:
                call.Response.StatusCode = status.Code;
                break;
            case Fault.LogInPage:
                call.Response.ContentType = "text/html; charset=utf-8";
                await call.Response.WriteAsync(
                    "<!DOCTYPE html><html><body><h1>Welcome</h1><p>Please log in to use this network.</body></html>");
                break;
            default:
                await next(call);
                break;
        }
    }

    private Fault? Take(string path)
    {
        lock (entries)
        {
            var entry = entries.FindLast(entry => path.StartsWith(entry.Path, StringComparison.Ordinal));
            if (entry is null) return null;
            if (--entry.Left == 0) entries.Remove(entry);
            return entry.Fault;
        }
    }

    private static async Task AnswerSlowly(HttpContext call, RequestDelegate next, double seconds)
    {
        const int pieces = 20;
        var whole = await Take(call, next);
        if (HttpMethods.IsHead(call.Request.Method))
        {
            await ServiceClock.Delay(seconds, call.RequestAborted); // the answer is over with its first byte
            return;
        }
        for (var i = 0; i < pieces; i++)
        {
            await ServiceClock.Delay(seconds / pieces, call.RequestAborted);
            var (from, to) = (whole.Length * i / pieces, whole.Length * (i + 1) / pieces);
            await call.Response.Body.WriteAsync(whole[from..to], call.RequestAborted);
            await call.Response.Body.FlushAsync(call.RequestAborted);
        }
    }

    private async Task AnswerWeakly(HttpContext call, RequestDelegate next, Fault.Weak weak)
    {
        var number = Interlocked.Increment(ref weakAnswers);
        if (number % weak.LosesEach != 0)
        {
            await AnswerSlowly(call, next, weak.Seconds);
            return;
        }
        if (number / weak.LosesEach % 2 == 0) await Take(call, next);
        await ServiceClock.Delay(weak.Seconds, call.RequestAborted);
        call.Abort();
    }

    private static async Task AnswerInPart(HttpContext call, RequestDelegate next, int bytes)
    {
        var whole = await Take(call, next);
        // The server closes the connection when fewer bytes come than were promised.
        await call.Response.Body.WriteAsync(whole[..Math.Min(bytes, whole.Length)]);
    }

    /// <summary>Lets the service answer, but keeps the document back.</summary>
    private static async Task<Memory<byte>> Take(HttpContext call, RequestDelegate next)
    {
        var wire = call.Response.Body;
        var document = new MemoryStream();
        call.Response.Body = document;
        await next(call);
        call.Response.Body = wire;
        if (document.Length > 0) call.Response.ContentLength = document.Length;
        return document.GetBuffer().AsMemory(0, (int)document.Length);
    }

    private sealed class Entry(Faults owner, string path, Fault fault, int times) : IDisposable
    {
        public string Path => path;
        public Fault Fault => fault;
        public int Left = times;

        public void Dispose()
        {
            lock (owner.entries) owner.entries.Remove(this);
        }
    }
}
