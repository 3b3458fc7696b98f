using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace ServiceSdk.Tests.Browser;

/// <summary>A real browser without a window and with an empty profile, driven by the protocol of its developers' tools.</summary>
internal sealed class Chromium : IDisposable
{
    /// <summary>As in tools/setup.</summary>
    private static readonly string[] names = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable"];

    /// <summary>It does without a graphics card, and calls nobody but the pages.</summary>
    private static readonly string[] flags = ["--headless", "--disable-gpu", "--disable-quic", "--no-first-run",
        "--disable-background-networking", "--disable-component-update", "--disable-sync", "--remote-debugging-pipe",
        "--window-size=1280,800", .. Environment.IsPrivilegedProcess ? (string[])["--no-sandbox"] : []];

    private readonly string program = Find();
    private readonly string profile = Directory.CreateTempSubdirectory("browser-").FullName;
    private readonly ConcurrentDictionary<int, TaskCompletionSource<JToken>> calls = [];
    private readonly ConcurrentQueue<string?> complaints = [];
    private Process process;
    private Task end;
    private int lastCall;

    public Chromium() => (process, end) = Start("about:blank");

    /// <summary>Raised with a tab's session and the name of what has happened there.</summary>
    public event Action<string?, string>? Happened;

    /// <exception cref="IOException">It could not be done, for example because the page was left meanwhile.</exception>
    public async Task<JToken> Call(string method, object? about = null, string? session = null)
    {
        var (id, answer) = (Interlocked.Increment(ref lastCall),
            new TaskCompletionSource<JToken>(TaskCreationOptions.RunContinuationsAsynchronously));
        calls[id] = answer;
        var message = new JObject { ["id"] = id, ["method"] = method, ["params"] = JObject.FromObject(about ?? new()) };
        if (session is not null) message["sessionId"] = session;
        try
        {
            lock (calls)
            {
                process.StandardInput.Write(message.ToString(Formatting.None) + '\0');
                process.StandardInput.Flush();
            }
        }
        catch (IOException) { await end; }
        if (await Task.WhenAny(answer.Task, end) == end)
            throw new InvalidOperationException($"The browser has ended:\n{string.Join('\n', complaints)}");
        return await answer.Task;
    }

    /// <summary>Closes the browser and opens it again with the tabs that it had.</summary>
    public async Task Restart()
    {
        await Task.WhenAny(Call("Browser.close"), end);
        await end;
        process.Dispose();
        (process, end) = Start("--restore-last-session");
    }

    public void Dispose()
    {
        process.Kill(entireProcessTree: true);
        process.WaitForExit(); // and for all processes that it has started, as they hold its output
        process.Dispose();
        Directory.Delete(profile, recursive: true);
    }

    private static string Find() =>
        (Environment.GetEnvironmentVariable("PATH") ?? "").Split(':')
            .SelectMany(static folder => names.Select(name => Path.Combine(folder, name))).FirstOrDefault(File.Exists)
        ?? throw new InvalidOperationException("There is no Chromium or Chrome. tools/setup tests installs one.");

    private (Process, Task) Start(string what)
    {
        // The browser reads calls from its fourth file and answers in the fifth. It ends when they are closed, as when the tests are killed.
        var started = Process.Start(new ProcessStartInfo("sh",
            ["-c", "exec \"$0\" \"$@\" 3<&0 4>&1 </dev/null >&2", program, .. flags, $"--user-data-dir={profile}", what])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!;
        started.ErrorDataReceived += (_, line) => complaints.Enqueue(line.Data);
        started.BeginErrorReadLine();
        return (started, Task.Run(() => Listen(started)));
    }

    private async Task Listen(Process started)
    {
        var (message, buffer) = (new StringBuilder(), new char[65536]);
        while (await started.StandardOutput.ReadAsync(buffer) is > 0 and var length)
        {
            var parts = new string(buffer, 0, length).Split('\0');
            foreach (var part in parts[..^1])
            {
                Take(JObject.Parse(message.Append(part).ToString()));
                message.Clear();
            }
            message.Append(parts[^1]);
        }
        await started.WaitForExitAsync();
    }

    private void Take(JObject message)
    {
        if ((int?)message["id"] is not { } id) Happened?.Invoke((string?)message["sessionId"], (string)message["method"]!);
        else if (calls.TryRemove(id, out var call) && message["error"] is { } error) call.SetException(new IOException($"{error["message"]}"));
        else call?.SetResult(message["result"]!);
    }
}
