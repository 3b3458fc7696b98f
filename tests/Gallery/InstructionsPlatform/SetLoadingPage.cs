/*
 * Loads sets from packaged files or from a service host that it starts itself, and shows the
 * progress, a report or the reason for a failure. Build lays out the card and starts Begin, which
 * brings up the host, points the content addresses to it and loads a first set. The states then
 * call Load, directly or through LoadDamaged, which first puts broken files into the host's
 * folder. Only the newest load counts: each one cancels the load before it through the shared
 * cancel field. End cancels what is running and shuts down the host.
 */
using System.Diagnostics;
using App.Utility;
using Engine.Controls;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using InstructionsPlatform.DeveloperTools;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Timeline;
using LocalServices.Content;
using LocalServices.Hosting;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using ModelToolkit.Storage;
using ModelToolkit.Utilities;

namespace Gallery.InstructionsPlatform;

/// <summary>Loads sets from the packaged files, from the services and from the disk, and shows why loading fails.</summary>
public sealed class SetLoadingPage : GalleryPage
{
    /// <summary>
    /// Load looks up the popup name here with the indexer, which throws for a missing key, so each
    /// name that GetPopup can return needs an entry.
    /// </summary>
    private static readonly Dictionary<string, string> explanations = new()
    {
        ["SkuDoesNotExist"] = "There are no building instructions for this set.",
        ["UpdateAppPopup"] = "These instructions are newer than the app. Update it, and then they open.",
        ["SkuFailedPopup"] = "Something is wrong with these instructions. Try again later.",
        ["SkuFailedNoInternetPopup"] = "You are offline, and this set is not on your device yet.",
    };

    /// <summary>
    /// Null until Begin has started it. LoadDamaged needs it, while Disconnect does nothing without
    /// it.
    /// </summary>
    private ServiceHost? host;
    /// <summary>
    /// The running network outage, or null when there is none. Disposing it ends the outage.
    /// </summary>
    private IDisposable? offline;
    /// <summary>
    /// Belongs to the newest load, and is null when that load has ended.
    /// </summary>
    private CancellationTokenSource? cancel;
    private Label heading = null!, report = null!;
    private UiRect bar = null!;

    public override string Title => "A set on its way: progress, cancelling, and what is said when it fails";
    public override double BestAfter => 3;

    public override IEnumerable<PageState> States =>
    [
        new("Packaged", () => Load("81501", LoadMethod.STREAMING_ASSETS).Unawaited()),
        new("From the services", () => Load("81202", LoadMethod.WEB).Unawaited()),
        new("Lose the network", () => Disconnect(true)),
        new("Get it back", () => Disconnect(false)),
        new("Cancel", () => cancel?.Cancel()),
        new("Forget the disk", static () => DataDiskCache.Instance.DeleteAll()),
        new("Unknown set", () => Load("99999", LoadMethod.WEB).Unawaited()),
        new("Too new", () => LoadDamaged("""<QBXF versionMajor="99" versionMinor="0"/>""")),
        new("Damaged", () => LoadDamaged("<QBXF versionMajor=\"9\"/>")),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var ground = root.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 4));
        ground.Own(new Leaving(End));
        var card = ground.Object;
        // The card is given its size before the labels are placed, because their insets are worked
        // out from its height.
        card.Rect.Fill(24, 28, 24, 24);
        heading = card.PutLabel("Heading", "", 22, 700);
        (heading.Stand, heading.SmallestSize) = (TextStand.Top, 14);
        // The insets leave 56 - 18 = 38 of the height for the heading, and below it 78 - 62 = 16
        // for the track.
        heading.Rect.Fill(28, card.Rect.Height - 56, 28, 18);
        var track = card.Put<Shape>("Track", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Silver)).Object;
        track.Rect.Fill(28, card.Rect.Height - 78, 28, 62);
        bar = track.Put<Shape>("Bar", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Progress)).Rect;
        var scroll = card.PutScrollView("Report");
        scroll.Rect.Fill(28, 12, 28, 90);
        report = scroll.Content!.PutLabel("Lines", "", 15);
        Show(0);
        Begin().Unawaited();
    }

    private async Task Begin()
    {
        // The host starts on a worker thread, so that the page stays responsive. The lines after
        // it need its address.
        using (RealWork.Begin()) host = await Task.Run(() => ServiceHost.Start(Path.Combine(Folders.Cache, "gallery-services")));
        ContentHosts.Live = ContentHosts.Production = host.AddressOf("content");
        // Built from the live address, so it must come after the line that sets it.
        Utils.ConnectivityProbe = ContentHosts.Live + "/go/313/2/android";
        DataDiskCache.DestroyInstance();
        DataDiskCache.CachePreferences = new() { CacheVersion = "gallery", UseAssetBundleCache = true, SaveToCache = true };
        await Load("81501", LoadMethod.STREAMING_ASSETS);
    }

    /// <summary>
    /// Clears the probe address, as it points to the host that is being shut down. The shutdown
    /// itself isn't awaited.
    /// </summary>
    private void End()
    {
        cancel?.Cancel();
        (offline, Utils.ConnectivityProbe) = (null, "");
        host?.DisposeAsync().AsTask().Unawaited();
    }

    private void Disconnect(bool isOffline)
    {
        // Ends an earlier outage first, so that losing the network twice doesn't leave one behind
        // that nobody can end.
        offline?.Dispose();
        offline = isOffline ? host?.Faults.Offline() : null;
    }

    /// <summary>
    /// Loads a set and then the first path of its first model. An error becomes text on the card
    /// instead of reaching the caller, so the states can start this without awaiting it.
    /// </summary>
    private async Task Load(string id, LoadMethod method)
    {
        cancel?.Cancel();
        // A local copy is kept because a newer load replaces the field while this one is still
        // awaiting.
        var own = cancel = new();
        await AssetCache.ClearCache(unloadAllDraftResources: true);
        using var manager = new BiLoadManager(new()
        {
            ConfigLoadMethod = method, ModelLoadMethod = method, ResourcesLoadMethod = method, WebEnvironment = WebBackend.LIVE,
            ServiceEnvironment = ServiceBackend.PRODUCTION, SaveToDisk = true, UseBrickRevisioning = true,
        }, new ZorvOstrelService(15, new NoContentKeys()));
        (heading.Text, report.Text) = ($"Loading set {id} …", "");
        Show(0);
        var watch = Stopwatch.StartNew();
        try
        {
            // The two loads share the bar: the set fills the first half, and the path fills the
            // second.
            var set = await (await manager.GetSkuLoader(new(id), own.Token)).Load(new Part(Show, 0, 0.5f), own.Token);
            var subModel = set.SkuInfo.SubModels[0];
            var path = await set.GetSubBuildLoader(subModel).LoadSubBuild(subModel.Paths[0].Name, new Part(Show, 0.5f, 1), own.Token);
            // The watch is read before the timeline is built, so the time covers loading only.
            heading.Text =
                $"Set {id}, path \"{path.SubBuildDraft.SubBuild.Name}\": " +
                    $"{path.SubBuildDraft.BricksMap.Count} bricks in {watch.Elapsed.TotalSeconds:0.0} s";
            var timeline = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(subModel, path));
            // Join reads all the lines here, before Cleanup, so descriptions that are made lazily
            // still find the timeline intact. At most 200 lines are shown. Without a timeline,
            // only the set is described.
            report.Text = string.Join('\n',
                SetReport.Describe(set.SkuInfo).Concat(timeline is null ? [] : SetReport.Describe(timeline)).Take(200));
            timeline?.Cleanup();
        }
        catch (Exception error)
        {
            // No popup name means that the load was cancelled, and then no error message is shown.
            var popup = await LoadFailure.GetPopup(error);
            (heading.Text, report.Text) = (popup is null ? "Cancelled" : explanations[popup], popup is null ? "" : error.Message);
        }
        finally
        {
            // If load B has replaced load A, the field holds B's source when A ends. A must leave
            // it there, or Cancel could no longer reach B. Each load disposes only its own source.
            if (cancel == own) cancel = null;
            own.Dispose();
        }
    }

    /// <summary>Loads a set with a damaged file through the service, whose own files take precedence over the packaged ones.</summary>
    private void LoadDamaged(string file)
    {
        // The folder, the number in the JSON and the file names must agree: the entry named
        // "model" belongs to 99998_model.xml. Files of an earlier run are overwritten.
        var folder = Directory.CreateDirectory(Path.Combine(host!.Find<ContentService>().FilesFolder, "sets", "99998")).FullName;
        File.WriteAllText(Path.Combine(folder, "99998.json"),
            """{ "BuildingInstructions": [{ "Name": "model", "Id": "99998M", "Revision": "1" }] }""");
        File.WriteAllText(Path.Combine(folder, "set.json"), "{}");
        File.WriteAllText(Path.Combine(folder, "99998_model.xml"), file);
        // The damaged sets share one number, so a cached copy of the last one could otherwise be
        // loaded in place of the new file.
        DataDiskCache.Instance.DeleteAll();
        Load("99998", LoadMethod.WEB).Unawaited();
    }

    /// <summary>
    /// Sets the gap to the right of the bar: on a track 400 wide, a progress of 0.25 leaves 300
    /// free.
    /// </summary>
    private void Show(float progress) => bar.Fill(right: bar.ParentRect!.Width * (1 - progress));

    /// <summary>The progress of one of several loads that share the bar.</summary>
    private sealed class Part(Action<float> show, float from, float to) : IProgress<float>
    {
        /// <summary>
        /// Maps 0 to 1 onto this load's share: halfway through the share from 0.5 to 1, the bar
        /// stands at 0.75.
        /// </summary>
        public void Report(float progress) => show(from + (to - from) * progress);
    }
}
