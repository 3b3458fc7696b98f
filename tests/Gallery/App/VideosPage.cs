/*
 * Runs the app's video downloads against a folder that plays the server. Network copies a packaged
 * video there and gives the app that folder as its video path; NetworkInstaller binds it to its
 * interfaces. Begin builds the card, subscribes to the download events and starts a video, after
 * which the state actions load, play and delete. What happens to the downloads comes back through
 * the events, and Tell writes it in the label.
 */
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using App;
using App.AccountService;
using App.Videos;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Injection;
using Engine.Layout;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using Newtonsoft.Json.Linq;

namespace Gallery.App;

/// <summary>Downloads a set's videos as the training page does, lists the download events, and plays the videos.</summary>
public sealed class VideosPage : AppPage
{
    private const string Set = "81201";

    private IDownloadManagementSystem downloads = null!;
    private VideoPlayerUtility video = null!;
    private Label story = null!;

    public override string Title => "Training videos: load, watch, delete";

    /// <summary>
    /// Worked out at each use, so it needs downloads to be set and the set to have at least one
    /// video.
    /// </summary>
    private string Pond => downloads.VideoCollection(Set)[0];

    private protected override IEnumerable<Installer> Installers => [new NetworkInstaller()];

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Load", () => Load(hasNetwork: true, isMobile: false)),
        new("Load by mobile data", () => Load(hasNetwork: true, isMobile: true)),
        new("Load without a network", () => Load(hasNetwork: false, isMobile: false)),
        new("Watch", () => video.PlayVideo(Pond, 0.3f, loops: true)),
        new("Watch one of the program's", () => video.PlayLocalVideo(Pond, 0.3f, loops: false)),
        new("Stop", () => video.StopVideo()), new("Delete", () => downloads.RemoveVideoCollection([Pond])),
        new("Delete all", () => downloads.DeleteAllVideos()),
    ];

    protected override void Begin()
    {
        // Has to come first, because Tell and Pond both ask downloads.
        downloads = Get<IDownloadManagementSystem>();
        var canvas = Canvas.New("Videos", order: 1).Object;
        canvas.Add<CanvasScale>();
        var card = canvas.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 8)).Object;
        card.Rect.Pin(Vector2.One, new(-16, -16), new(400, 300));
        if (!Device.IsTablet) card.Place.LocalScale = new(0.4f); // leaves room for the popup
        story = card.PutLabel("Story", "", 16);
        story.Rect.Pin(new(0.5f, 0), new(0, 12), new(368, 44));
        var glass = card.Put<Shape>("Glass", shape => shape.Corners = 16).Object;
        // Leaves 64 free at the bottom for the label, whose upper edge is 12 + 44 = 56 above that
        // of the card.
        glass.Rect.Fill(12, 64, 12, 12);
        glass.Add<Mask>();
        video = Templates.Copy<VideoPlayerUtility>(glass);
        downloads.OnDownloadStarted += name => Tell($"{name} has begun");
        downloads.OnDownloadProgress += (name, part) => Tell($"{name}: {part:P0}");
        downloads.OnDownloadEnded += ended => Tell($"{ended.FileName}: {ended.Reason}");
        downloads.OnDownloadRemoved += name => Tell($"{name} has gone");
        Tell("Nothing yet");
        video.PlayLocalVideo(Pond, 0, loops: true);
    }

    private void Tell(string what) =>
        story.Text = $"{what}\n{downloads.TotalVideoCount()} on the device, {downloads.TotalVideosMegaBytes()} MB";

    private void Load(bool hasNetwork, bool isMobile)
    {
        // Both overrides are static and outlast the call, so each load sets the two of them and
        // doesn't inherit the choice of the one before.
        NetworkReachabilityOverride.HasConnectionOverride = hasNetwork;
        NetworkReachabilityOverride.IsMobileConnectionOverride = isMobile;
        // The state's action returns without waiting for the download; the events tell how it
        // goes.
        downloads.DownloadVideoCollectionWithPopup(downloads.VideoCollection(Set), Set, UiScreenType.FieldUi, null, onlyCollection: false)
            .Unawaited();
    }

    private sealed class NetworkInstaller : Installer
    {
        public override void InstallBindings() => Bind<Network>().ToInterfaces();
    }

    /// <summary>Gives the app the packaged videos as if they were on a server.</summary>
    private sealed class Network : IConfigurationManagerFacade
    {
        private readonly string folder = Path.Combine(Folders.Passing, "server");

        public Network()
        {
            Directory.CreateDirectory(Path.Combine(folder, "trainingvideos"));
            // An earlier run may have left the copy behind, so it is overwritten; without that,
            // File.Copy would throw.
            foreach (var name in new[] { "81201_pond.webm" })
                File.Copy(Packaged.File(name)!, Path.Combine(folder, "trainingvideos", name), overwrite: true);
        }

        /// <summary>
        /// Assigns and tests in one expression: "videopath" gives the folder's address and true,
        /// another name gives null and false, as NotNullWhen promises. The cast lets the two
        /// branches share the type JToken.
        /// </summary>
        public bool GetCustomApplicationValue(string urlIdentifier, [NotNullWhen(true)] out JToken? url) =>
            (url = urlIdentifier == "videopath" ? (JToken)$"file://{folder}/" : null) is not null;
        /// <summary>
        /// The assignment's value is null, so the answer is false for every name.
        /// </summary>
        public bool GetApplicationEndpoint(string urlIdentifier, [NotNullWhen(true)] out JToken? url) => (url = null) is not null;
    }
}
