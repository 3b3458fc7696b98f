using App.Sets;
using App.Utility;
using App.Utility.Texts;
using App.Videos;
using Engine.Content;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using ServiceSdk.Localization;

namespace App.Field.Training.Footer;

public enum DownloadingStateEnum { Default = 0, Downloading = 1, Downloaded = 2, Failed = 3 }

/// <summary>Updates the row for a set's videos when videos are loaded or deleted.</summary>
public sealed class VideoFooterItemController : Component
{
    private const float DoubleTap = 0.5f;

    private readonly ButtonClickRateLimiter taps = new(button: null, DoubleTap);
    private IDownloadManagementSystem downloads = null!;
    private readonly Dictionary<string, float> parts = [];
    private IReadOnlyList<string> videoCollection = [];
    private MoskContentData? contentData;
    private UiScreenType screen;

    [field: Designed] public FooterItemView Item { get; set; } = null!;

    /// <summary>Covers the part of the progress ring that is not loaded yet, during a download and after a failed one.</summary>
    [field: Designed] public Engine.Controls.Picture ProgressLeft { get; set; } = null!;

    public DownloadingStateEnum State
    {
        get
        {
            if (contentData!.IsCollectibleBundle) return DownloadingStateEnum.Downloaded;
            if (videoCollection.Any(downloads.IsInActiveDownloads)) return DownloadingStateEnum.Downloading;
            var count = downloads.GetDownloadedCount(videoCollection);
            return count == 0 ? DownloadingStateEnum.Default
                : count == videoCollection.Count ? DownloadingStateEnum.Downloaded
                : DownloadingStateEnum.Failed;
        }
    }

    public void InjectDependencies(IDownloadManagementSystem downloads) => this.downloads = downloads;

    /// <summary>
    /// Returns whether there is anything to show. The videos of bundles are loaded individually, so only deleting them is
    /// offered here.
    /// </summary>
    public bool SetupVideoFooter(MoskContentData contentData, UiScreenType screen)
    {
        (this.contentData, this.screen) = (contentData, screen);
        videoCollection = [.. downloads.VideoCollection(contentData.ContentIdentifier).Distinct()];
        if (!contentData.IsDownloadable || videoCollection.Count == 0
            || contentData.IsCollectibleBundle && downloads.GetDownloadedCount(videoCollection) == 0) return false;
        ShowState();
        return true;
    }

    public void RemoveAvailableVideos()
    {
        taps.RegisterClick();
        downloads.RemoveVideoCollection(videoCollection);
    }

    protected override void Created() => Item.Image.Sprite = Packaged.Load<Sprite>("icons/play");

    protected override void Enabled()
    {
        downloads.OnDownloadStarted += OnChanged;
        downloads.OnDownloadRemoved += OnChanged;
        downloads.OnDownloadEnded += OnDownloadEnded;
        downloads.OnDownloadProgress += OnDownloadProgress;
        LocalizationManagerFacade.OnLanguageChangedEvent += OnLanguageChanged;
        if (contentData is not null) ShowState();
    }

    protected override void Disabled()
    {
        downloads.OnDownloadStarted -= OnChanged;
        downloads.OnDownloadRemoved -= OnChanged;
        downloads.OnDownloadEnded -= OnDownloadEnded;
        downloads.OnDownloadProgress -= OnDownloadProgress;
        LocalizationManagerFacade.OnLanguageChangedEvent -= OnLanguageChanged;
    }

    private void OnLanguageChanged(Locale locale)
    {
        if (contentData is not null) ShowState();
    }

    private void OnDownloadEnded(DownloadEndedEventArgs ended)
    {
        parts.Remove(ended.FileName);
        OnChanged(ended.FileName);
    }

    private void OnChanged(string name)
    {
        if (videoCollection.Contains(name)) ShowState();
    }

    private void OnDownloadProgress(string name, float progress)
    {
        parts[name] = progress;
        if (videoCollection.Contains(name)) ShowProgress();
    }

    /// <summary>Shows the progress of all running downloads together.</summary>
    private void ShowProgress()
    {
        var underWay = videoCollection.Where(downloads.IsInActiveDownloads).Sum(parts.GetValueOrDefault);
        ProgressLeft.Filled = 1 - (downloads.GetDownloadedCount(videoCollection) + underWay) / videoCollection.Count;
    }

    private void ShowState()
    {
        var (state, count, total) = (State, downloads.GetDownloadedCount(videoCollection), videoCollection.Count);
        ProgressLeft.Object.Parent!.Active = state is DownloadingStateEnum.Downloading or DownloadingStateEnum.Failed;
        ShowProgress();
        switch (state)
        {
            case DownloadingStateEnum.Downloading:
                SetBody("MOSK_TRAINING/Downloading".Localize() + "...");
                Item.SetAction("delete", "MOSK_UI/Cancel", ColorLibrary.DarkRed, RemoveAvailableVideos);
                break;
            case DownloadingStateEnum.Downloaded:
                SetBody("MOSK_TRAINING/Videos Size".LocalizeAndReplacePlaceholders(count == total ? $"{total}" : $"{count}/{total}",
                    FormattableString.Invariant($"{downloads.TotalVideosMegaBytes(videoCollection)}").LocalizeNumber()));
                Item.SetAction("delete", "MOSK_TRAINING/Delete", ColorLibrary.DarkRed, RemoveAvailableVideos);
                break;
            default:
                SetBody("");
                Item.SetAction("download", "MOSK_TRAINING/Download", ColorLibrary.Blue, StartDownloadVideos);
                ShowMissing(state, count, total);
                break;
        }
    }

    /// <summary>
    /// Shows how many videos there are to load, and their size. The server may report it after the state has changed again.
    /// </summary>
    private void ShowMissing(DownloadingStateEnum state, int count, int total)
    {
        var asked = contentData!;
        if (state == DownloadingStateEnum.Default) downloads.GetDownloadSize(asked.ContentIdentifier, Answer);
        else downloads.GetDownloadSize(new VideoContentData(asked.ContentIdentifier, videoCollection), Answer);

        void Answer(string size)
        {
            if (!IsActiveAndOn || contentData != asked || State != state) return;
            SetBody(count == 0
                ? "MOSK_TRAINING/Videos Size".LocalizeAndReplacePlaceholders($"{total}", size.LocalizeNumber())
                : "MOSK_TRAINING/Videos Of All".LocalizeAndReplacePlaceholders($"{count}", $"{total}", "MOSK_TRAINING/Videos".Localize())
                    + " - " + "MOSK_LANGUAGES/MB".LocalizeAndReplacePlaceholders(size.LocalizeNumber()));
        }
    }

    private void SetBody(string text) => Item.SetTexts("MOSK_TRAINING/Play Videos".Localize(), text);

    /// <summary>
    /// Loads the videos that are not on this device yet. The second tap of a double tap on "Delete" also comes here, because the
    /// button has changed in between; it has no effect.
    /// </summary>
    private void StartDownloadVideos()
    {
        if (!taps.RegisterClick()) return;
        var missing = videoCollection.Where(name => !downloads.IsDownloaded(name)).ToArray();
        downloads.DownloadVideoCollectionWithPopup(missing, contentData!.ContentIdentifier, screen, null,
            onlyCollection: missing.Length < videoCollection.Count).Unawaited();
    }
}
