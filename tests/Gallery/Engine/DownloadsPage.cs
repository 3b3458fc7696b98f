/*
 * Downloads a bundle from a small HTTP server in the same process, to show progress, the cache and
 * a failed call. Build empties the cache, starts the Server and sets off FetchAll, whose calls run
 * in turn: the first is answered by the server, the second by the cache, the third with status
 * 404. Fetch adds a row for its call, and a Follower moves the bar while the WebCall runs. The
 * states use the address and the cache that Build sets.
 */
using System.Net;
using System.Net.Sockets;
using App.Utility;
using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using Engine.Web;

namespace Gallery.Engine;

public sealed class DownloadsPage : GalleryPage
{
    /// <summary>
    /// Find and Store must be given the same value, or a stored bundle would not be found again.
    /// </summary>
    private const string Hash = "00112233445566778899aabbccddeeff";

    private SceneObject column = null!;
    private BundleCache cache = null!;
    private string address = "";

    public override string Title => "A bundle from a server, then from the cache";
    public override double BestAfter => 2;

    public override IEnumerable<PageState> States =>
    [
        new("Fetch again", () => Fetch("Again", $"{address}/bundle").Unawaited()),
        new("Empty the cache", () => cache.Clear()),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var scroll = root.PutScrollView("Page");
        scroll.Rect.Fill();
        scroll.Content!.Get<Column>()!.Padding = 24;
        var card = scroll.Content!.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 4));
        column = card.Object;
        column.Add<Column>(column => (column.Padding, column.Spacing, column.StretchesWidth) = (24, 16, true));

        cache = new(Path.Combine(Folders.Cache, "gallery-bundles"));
        // Removes what an earlier visit left on the disk, or the first row would show the cache
        // and not the server.
        cache.Clear();
        // The card owns the server, which ties the listener to the life of the page's content.
        address = card.Own(new Server()).Address;
        FetchAll().Unawaited();
    }

    /// <summary>
    /// Awaits the calls one by one: beside the first, the second would look into the cache before
    /// anything was stored.
    /// </summary>
    private async Task FetchAll()
    {
        await Fetch("First", $"{address}/bundle");
        await Fetch("Second", $"{address}/bundle");
        await Fetch("Missing", $"{address}/nothing");
    }

    private async Task Fetch(string name, string from)
    {
        var row = column.Put<Row>(name, row => (row.Spacing, row.Align) = (16, Align.Left)).Object;
        row.PutLabel("Name", name, 20, 700).Object.Add<SizeHints>().Width = 90;
        var bar = Bar(row);
        var result = row.PutLabel("Result", "…");

        // The name in the cache is the text after the last slash, so an address that ends in
        // "/bundle" gives "bundle", the name that Store uses below.
        var bytes = cache.Find(from[(from.LastIndexOf('/') + 1)..], Hash) is { } file ? File.ReadAllBytes(file) : null;
        var source = "from the cache";
        if (bytes is null)
        {
            var call = WebCall.Get(from);
            bar.Object.Add<Follower>(follower => (follower.Call, follower.Bar) = (call, bar));
            await call.Send();
            source = call.Result == WebResult.Success ? "from the server" : $"Status {call.Status}";
            // A failed call leaves bytes null, which later empties the bar and shows the status in
            // place of the size.
            if (call.Result == WebResult.Success) cache.Store("bundle", Hash, bytes = call.Bytes);
        }
        // The page may have been closed during the download, and then the bar and the label must
        // not be touched. The bundle is in the cache by now all the same.
        if (!row.Exists()) return;
        Show(bar, bytes is null ? 0 : 1);
        result.Text = bytes is null ? source : $"{bytes.Length / 1024} KB {source}";
    }

    /// <summary>Adds a progress bar on a track.</summary>
    private static Shape Bar(SceneObject row)
    {
        var track = row.Put<Shape>("Progress", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Silver)).Object;
        track.Add<SizeHints>(hints => (hints.Width, hints.Height) = (320, 16));
        track.Add<Mask>();
        return track.Put<Shape>("Done", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Progress));
    }

    /// <summary>
    /// Fill spans the whole track, then the upper anchor cuts the bar to its part: 0.25 covers the
    /// left quarter. The other order would undo the cut.
    /// </summary>
    private static void Show(Shape bar, float part)
    {
        bar.Rect.Fill();
        bar.Rect.AnchorHigh = new(part, 1);
    }

    private sealed class Follower : Component
    {
        public WebCall Call = null!;
        public Shape Bar = null!;

        protected override void EachFrame()
        {
            // Stops when the call is done, so that it does not overwrite the final value that
            // Fetch sets.
            if (!Call.IsDone) Show(Bar, Call.Progress);
        }
    }

    /// <summary>A server that answers slowly, as a distant one would.</summary>
    private sealed class Server : IDisposable
    {
        private readonly HttpListener listener = new();

        public Server()
        {
            // Port 0 lets the system pick a free port, which the listener's prefix has to name.
            // The probe gives the port back at the end of this block, before the listener takes
            // it.
            using (var probe = new TcpListener(IPAddress.Loopback, 0))
            {
                probe.Start();
                Address = $"http://127.0.0.1:{((IPEndPoint)probe.LocalEndpoint).Port}";
            }
            // HttpListener accepts only prefixes that end in a slash; Address itself has none,
            // since callers add their own path.
            listener.Prefixes.Add(Address + "/");
            listener.Start();
            Task.Run(Serve).Unawaited();
        }

        public string Address { get; }

        public void Dispose() => listener.Close();

        private async Task Serve()
        {
            while (listener.IsListening)
            {
                HttpListenerContext context;
                // Dispose closes the listener, which makes the waiting call throw, and that ends
                // the loop.
                try { context = await listener.GetContextAsync(); }
                catch (Exception error) when (error is HttpListenerException or ObjectDisposedException) { return; }
                // Runs apart from the loop, so that a slow answer does not hold up the next
                // request.
                Task.Run(async () =>
                {
                    try { await Answer(context); }
                    // the client has disconnected
                    catch (Exception error) when (error is HttpListenerException or ObjectDisposedException) { }
                }).Unawaited();
            }
        }

        private static async Task Answer(HttpListenerContext context)
        {
            using var answer = context.Response;
            answer.StatusCode = context.Request.Url!.AbsolutePath == "/bundle" ? 200 : 404;
            if (answer.StatusCode != 200) return;
            var part = new byte[64 << 10];
            // The length must be set before the first write, which sends the headers; 20 parts of
            // 65,536 bytes are 1280 KB.
            answer.ContentLength64 = part.Length * 20;
            for (var i = 0; i < 20; i++)
            {
                await ClockDelay.Pass(TimeSpan.FromSeconds(0.05), setsWorkAside: true);
                await answer.OutputStream.WriteAsync(part);
            }
        }
    }
}
