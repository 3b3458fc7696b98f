/*
 * Loads the documents, pictures and brick bundles of a set from a local service in three tiers and
 * shows the progress of each in a row. Build lays out the page and starts Begin without waiting
 * for it. Begin starts the host, prepares the disk cache and the provider, adds the rows and then
 * loads them. A ContentRow makes its own asset, schedules it with the request operator and calls
 * Told, which refreshes the sum. The states work on the shared rows, host and offline handle.
 */
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using Engine.Storage;
using Engine.Time;
using LocalServices.Content;
using LocalServices.Hosting;
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using ModelToolkit.Storage;

namespace Gallery.ModelToolkit;

/// <summary>Loads everything that a set needs, tier by tier, from a slow service, and at the second start from disk.</summary>
public sealed class ContentsPage : GalleryPage
{
    private static readonly string[] figures = ["pelto", "varno", "lirra"];

    private readonly List<ContentRow> rows = [];
    private ServiceHost? host;
    /// <summary>
    /// Holds the fault that cuts the network, and is null while none is set. Disposing it ends the
    /// fault.
    /// </summary>
    private IDisposable? offline;
    private Label sum = null!;

    public override string Title => "Contents by priority, without a network, and again from disk";
    public override double BestAfter => 4;

    public override IEnumerable<PageState> States =>
    [
        new("Cancel the bricks", () => Stop("Brick")),
        new("Lose the network", () => offline ??= host?.Faults.Offline()),
        new("Get it back", () =>
        {
            // The fault has to end before LoadAll, or the new requests would meet it again. Rows
            // that are complete are passed over there.
            offline?.Dispose();
            offline = null;
            LoadAll();
        }),
        new("Start again", StartAgain),
        new("Start with an empty disk", () =>
        {
            // The disk is emptied before StartAgain, whose loads would otherwise find the old
            // files.
            DataDiskCache.Instance.DeleteAll();
            DataDiskCache.Instance.Ensure();
            StartAgain();
        }),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(back => back.Tint = ColorLibrary.PaleBlue);
        var ground = root.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        ground.Rect.Fill(24, 28, 24, 24);
        var view = ground.PutScrollView("Contents");
        view.Rect.Fill();
        var card = view.Content!;
        var column = card.Get<Column>()!;
        (column.Padding, column.Spacing) = (new(28, 20, 28, 20), 6);
        var head = card.Put<Row>("Head", row => (row.Spacing, row.Align) = (24, Align.Left)).Object;
        head.PutLabel("Heading", "Pond House", 28, 700);
        sum = head.PutLabel("Sum", "", 20);
        // Drops the rows of an earlier Build, which would otherwise still count in the sum.
        rows.Clear();
        offline = null;
        // The lambda reads the host field when the card is destroyed, so it also ends a host that
        // started after Build had returned. While there is no host it does nothing.
        card.Add<Ending>().Whenever = () => host?.DisposeAsync().AsTask().Unawaited();
        Begin(card).Unawaited();
    }

    private async Task Begin(SceneObject card)
    {
        // The start runs on a worker thread, so the caller of Begin is not blocked. Everything
        // below needs the host and so comes after the await.
        using (RealWork.Begin()) host = await Task.Run(() => ServiceHost.Start(Path.Combine(Folders.Cache, "gallery-services")));
        ContentHosts.Live = ContentHosts.Production = host.AddressOf("content");
        host.Faults.On("content", "", new Fault.Slow(1.2));
        // Drops an instance made earlier, so that the next one is made after the preferences below
        // are set.
        DataDiskCache.DestroyInstance();
        DataDiskCache.CachePreferences = new()
        {
            CacheVersion = "gallery",
            CachePolicy = DataDiskCachePolicy.NeverDeletePolicy,
            UseAssetBundleCache = true,
        };

        var endpoints = new BaseEndpoints(ServiceBackend.PRODUCTION);
        // Relies on ContentHosts.Production, which was set to the address of the local host above.
        endpoints.AddService(ServiceBackend.PRODUCTION, ContentHosts.Production);
        var manifest = new BundleManifest();
        var provider = new AssetProvider(LoadMethod.WEB, LoadMethod.WEB, WebBackend.LIVE, manifest, endpoints, true,
            new ZorvOstrelService(15, new NoContentKeys()), true);
        var files = ContentHosts.Production + "/files";

        Add(card, "Configuration", 1, () => provider.ConfigurationAsset("en", "", "", LoadMethod.NONE)!);
        // When the list has come, it is read into the manifest that the provider was given.
        // WhenLoaded is set before LoadAll schedules anything, so the callback is in place in
        // time. It runs again after a new start, with the new asset.
        Add(card, "List of bundles", 1,
            () => provider.BundleManifestAsset("81201", "1", "1")!).WhenLoaded = asset => manifest.LoadSessionAdditive((JsonAsset)asset);
        Add(card, "Instruction", 1, () => new XmlAsset(new() { FullUrl = $"{files}/sets/81201/81201_model.xml", SaveToDisk = true }));
        foreach (var figure in figures)
        {
            // The pictures are drawn from the packaged figures and put where the service keeps its
            // files, before their rows are loaded. A host that has joined gets no files from here.
            if (!host.HasJoined) File.WriteAllBytes(Path.Combine(host.Find<ContentService>().FilesFolder, figure + ".png"), Draw(figure));
            // Puts the first letter in upper case: pelto becomes "Picture of Pelto".
            Add(card, $"Picture of {figure[..1].ToUpperInvariant()}{figure[1..]}", 2,
                () => new TextureAsset(new() { FullUrl = $"{files}/{figure}.png", SaveToDisk = true }));
        }
        foreach (var brick in (string[])["110402", "120808", "170201", "190202"])
            Add(card, $"Brick {brick}", 3, () => provider.BundleAsset<BrickGeometryAsset>((brick, "1"), provider.UseBrickRevisions)!);
        // This row is there to show a refusal. With it the sum ends at 10 of 11 when the other
        // rows are complete.
        Add(card, "A document that there is not", 3, () => new JsonAsset(new() { FullUrl = $"{files}/nothing.json" }));
        LoadAll();
    }

    /// <summary>
    /// Builds one row from left to right and returns its ContentRow, so that the caller can still
    /// set WhenLoaded. The make function is not run here but in Load, so that a row can get a fresh
    /// asset whenever it needs one.
    /// </summary>
    private ContentRow Add(SceneObject card, string name, int tier, Func<Asset> make)
    {
        var row = card.Put<Row>(name, row => (row.Spacing, row.Align) = (20, Align.Left)).Object;
        row.Add<SizeHints>().Height = 46;
        row.PutLabel("Name", name, 20, 700).Object.Add<SizeHints>(hints => (hints.MinWidth, hints.Width) = (290, 300));
        row.PutLabel("Tier", $"Tier {tier}", 18).Object.Add<SizeHints>(hints => hints.MinWidth = hints.Width = 60);
        var track = row.Put<Shape>("Track", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Silver));
        track.Object.Add<SizeHints>(hints => (hints.MinWidth, hints.Width, hints.Height) = (80, 360, 14));
        var bar = track.Object.Put<Shape>("Bar", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Progress));
        var state = row.PutLabel("State", "", 18);
        state.Object.Add<SizeHints>(hints => hints.MinWidth = hints.Width = 160);
        var picture = row.Put<TexturePicture>("Picture");
        picture.Object.Add<SizeHints>(hints => (hints.MinWidth, hints.Width, hints.Height) = (44, 44, 44));
        var content = row.Add<ContentRow>(content =>
        {
            content.Make = make;
            content.Tier = tier;
            content.Picture = picture;
            content.Bar = bar;
            content.State = state;
            content.Told = ShowSum;
        });
        rows.Add(content);
        return content;
    }

    private void LoadAll() => rows.ForEach(row => row.Load());

    /// <summary>
    /// Compares the start of the row's name, with case: "Brick" finds "Brick 110402" but not "List
    /// of bundles".
    /// </summary>
    private void Stop(string kind) => rows.FindAll(row => row.Name.StartsWith(kind, StringComparison.Ordinal)).ForEach(row => row.Stop());

    /// <summary>Clears the content in memory, as a new start of the program would.</summary>
    private void StartAgain()
    {
        DataDiskCache.DestroyInstance();
        // All rows must forget their assets before LoadAll, since Load returns at once for an
        // asset that is still complete.
        rows.ForEach(row => row.Forget());
        LoadAll();
    }

    private void ShowSum()
    {
        // Counts the rows anew at each call, because a row can lose its asset again and a running
        // tally would go wrong.
        var done = rows.Count(row => row.Asset?.IsComplete() == true);
        sum.Text = $"{done} of {rows.Count} there, {rows.Count(row => row.IsFromDisk)} of them from disk";
    }

    private static byte[] Draw(string figure) =>
        Sprite.FromSvg(File.ReadAllText(Path.Combine(Folders.Packaged, "figures", figure + ".svg")))!.ToTexture(256, 256).ToPng();

    private sealed class ContentRow : Component
    {
        /// <summary>
        /// Add sets this and the fields below, except WhenLoaded. They have no usable default, so
        /// Load fails on a row made without them.
        /// </summary>
        public Func<Asset> Make = null!;
        public int Tier;
        public TexturePicture Picture = null!;
        public Shape Bar = null!;
        public Label State = null!;
        public Action Told = null!;
        /// <summary>
        /// Runs after a complete load and before Told. Null when nothing depends on the asset.
        /// </summary>
        public Action<Asset>? WhenLoaded;

        public Asset? Asset { get; private set; }
        /// <summary>
        /// A complete asset without a web request came from disk. Without the second test, an asset
        /// that has no request yet would count too.
        /// </summary>
        public bool IsFromDisk => Asset is { WebRequest: null } && Asset.IsComplete();

        public void Load()
        {
            if (Asset?.IsComplete() == true) return;
            // An asset that is still downloading is kept and scheduled again. In any other case,
            // also when there is none yet, Make gives a new one, so a failed load can be tried
            // again.
            if (Asset?.IsDownloading() != true) Asset = Make();
            RequestOperator.Instance.ScheduleSingle(Asset!, (status, _) =>
            {
                if (status == EntityStatus.Complete) WhenLoaded?.Invoke(Asset!);
                // Gives null for assets that are not textures, so documents and bricks show no
                // picture. This and Told run whatever the status is.
                Picture.Texture = (Asset as TextureAsset)?.Texture;
                Told();
            }, Tier);
        }

        /// <summary>
        /// Needs an asset, so Load must have run since the last Forget.
        /// </summary>
        public void Stop() => RequestOperator.Instance.StopSingleAsset(Asset!);

        public void Forget()
        {
            // The picture lets go of the texture before the asset unloads it, and a running
            // download is stopped before its resources go.
            Picture.Texture = null;
            if (Asset is null) return;
            if (Asset.IsDownloading()) Stop();
            Asset.UnloadResources();
            Asset = null;
        }

        /// <summary>
        /// Asks the asset anew in each frame, so the row also follows changes between scheduling
        /// and the callback. Without an asset the progress is 0 and the text empty.
        /// </summary>
        protected override void EachFrame()
        {
            var progress = Asset?.Progress() ?? 0;
            Bar.Rect.Fill();
            // Fill spreads the bar over the whole track, then the upper anchor pulls its right
            // edge back: progress 0.25 covers the left quarter.
            Bar.Rect.AnchorHigh = new(progress, 1);
            Bar.Tint = Asset?.IsComplete() == true ? ColorLibrary.Green : ColorLibrary.Progress;
            State.Tint = Asset?.IsFailed() == true ? ColorLibrary.DarkRed : ColorLibrary.AlmostBlack;
            State.Text = Asset?.EntityStatus switch
            {
                EntityStatus.Scheduled => "Waiting",
                EntityStatus.Progress => $"{progress:P0}",
                EntityStatus.Complete => IsFromDisk ? "From disk" : "From the service",
                EntityStatus.Cancelled => "Cancelled",
                EntityStatus.FailedNetwork => $"Refused: {Asset.responseCode}",
                EntityStatus.FailedData => "No connection",
                _ => "",
            };
        }
    }

    /// <summary>
    /// Ties a clean-up to the life of the object it is on. Whenever must be set before that object
    /// is destroyed.
    /// </summary>
    private sealed class Ending : Component
    {
        public Action Whenever = null!;
        protected override void Destroyed() => Whenever();
    }
}
