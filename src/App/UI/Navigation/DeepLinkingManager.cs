using App.Sets;
using App.Sets.Links;
using Engine.Injection;
using Engine.Machine;
using Foundation.Logging;

namespace App.UI.Navigation;

/// <summary>Receives the links with which the program is started, also while it is already running, and keeps the last valid one.</summary>
public sealed class DeepLinkingManager : IDeepLinkingManager, IDisposable
{
    private readonly IMoskLogger logger = new MoskLogger<DeepLinkingManager>();
    private readonly UrlParser urlParser;
    private readonly ContentIndex contents;

    public DeepLinkingManager(UrlParser urlParser, ContentIndex contents)
    {
        (this.urlParser, this.contents) = (urlParser, contents);
        Host.LinkArrived += OnDeepLinkActivated;
        if (Host.Link.Length == 0) return;
        logger.Info($"Deep Linking Cold Start. Absolute URL: {UrlParser.Shown(Host.Link)}.");
        OnDeepLinkActivated(Host.Link);
    }

    public event Action<UrlContentType, string, string>? DeepLinkActionActivated;

    public UrlContentType DeepLinkContentType { get; private set; }
    public string DeepLinkContentId { get; private set; } = "";
    public string DeepLinkNavigateToExerciseId { get; private set; } = "";
    public bool DeepLinkActivated { get; private set; }
    public bool AppAlreadyRunning { get; set; }

    public void Dispose() => Host.LinkArrived -= OnDeepLinkActivated;

    public void ActivateDebugDeepLink(string link) => OnDeepLinkActivated(link);

    private void OnDeepLinkActivated(string url)
    {
        if (url.Length == 0) return; // a second start without a link only activates the running program
        var result = urlParser.ParseUrl(url);
        if (!result.IsValid)
        {
            logger.Error($"Invalid Deep Linking Url. Error: {result}.");
            return;
        }
        if (contents.FindLast(result.ContentIdentifier) is not { } content) return;
        if (content.IsCollectible || content.IsCollectibleBundle)
        {
            logger.Warning("Cannot deeplink into a Collectible or Collectible Bundle.");
            return;
        }
        DeepLinkContentType = result.ContentType;
        DeepLinkContentId = result.ContentIdentifier;
        DeepLinkNavigateToExerciseId = result.DeepLinkingId;
        DeepLinkActivated = true;
        if (AppAlreadyRunning) DeepLinkActionActivated?.Invoke(DeepLinkContentType, DeepLinkContentId, DeepLinkNavigateToExerciseId);
    }
}

internal sealed class DeepLinkingManagerInstaller : Installer
{
    public override void InstallBindings() => Bind<DeepLinkingManager>().ToInterfaces();
}
