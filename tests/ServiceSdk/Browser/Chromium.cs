using PuppeteerSharp;

namespace ServiceSdk.Tests.Browser;

/// <summary>A real browser without a window and with an empty profile.</summary>
internal sealed class Chromium : IDisposable
{
    /// <summary>As in tools/setup.</summary>
    private static readonly string[] names = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable"];

    /// <summary>It does without a graphics card, and calls nobody but the pages.</summary>
    private static readonly string[] flags = ["--headless", "--disable-gpu", "--disable-quic", "--no-first-run",
        "--disable-background-networking", "--disable-component-update", "--disable-sync", "--window-size=1280,800",
        .. Environment.IsPrivilegedProcess ? (string[])["--no-sandbox"] : []];

    private readonly string program = Find();
    private readonly string profile = Directory.CreateTempSubdirectory("browser-").FullName;
    private IBrowser browser;

    public Chromium() => browser = Start("about:blank").Result;

    public Task<IPage> OpenTab() => browser.NewPageAsync();

    /// <summary>Closes the browser and opens it again with the page that it had.</summary>
    public async Task<IPage> Restart()
    {
        await browser.CloseAsync();
        browser = await Start("--restore-last-session");
        return await (await browser.WaitForTargetAsync(static target => target.Url.StartsWith("http:"))).PageAsync();
    }

    public void Dispose()
    {
        browser.Process!.Kill(entireProcessTree: true);
        browser.Process.WaitForExit();
        browser.Dispose();
        Directory.Delete(profile, recursive: true);
    }

    private static string Find() =>
        (Environment.GetEnvironmentVariable("PATH") ?? "").Split(':')
            .SelectMany(static folder => names.Select(name => Path.Combine(folder, name))).FirstOrDefault(File.Exists)
        ?? throw new InvalidOperationException("There is no Chromium or Chrome. tools/setup tests installs one.");

    private Task<IBrowser> Start(string what) => Task.Run(() => Puppeteer.LaunchAsync(new()
    {
        ExecutablePath = program,
        Args = [.. flags, $"--user-data-dir=\"{profile}\"", what],
        IgnoreDefaultArgs = true, // they take away what people have, such as the pages that are kept for the way back
        Pipe = true, // it ends with the tests, even if they are killed
        DefaultViewport = null,
    }));
}
