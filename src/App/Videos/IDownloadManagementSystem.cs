using App.UI.Popups.Content;

namespace App.Videos;

/// <summary>Loads and stores the training videos of all sets. A video's name is the address of its exercise.</summary>
public interface IDownloadManagementSystem : IVideoSizes
{
    event Action<string>? OnDownloadStarted;

    /// <summary>Raised with the progress from 0 to 1.</summary>
    event Action<string, float>? OnDownloadProgress;
    event Action<DownloadEndedEventArgs>? OnDownloadEnded;

    /// <summary>Raised when a video was deleted or could not be loaded.</summary>
    event Action<string>? OnDownloadRemoved;
    event Action? OnVideoCollectionRemoved;

    /// <summary>Returns the address for playing the video without loading it first.</summary>
    string GetDirectLink(string name);

    /// <summary>Returns the path of the file; empty if the video is not completely loaded.</summary>
    string GetVideoPath(string name);
    bool IsDownloaded(string name);
    bool IsInActiveDownloads(string name);
    IReadOnlyList<string> GetDownloaded(IEnumerable<string> names);
    int GetDownloadedCount(IEnumerable<string>? names);

    VideoContentData GetVideoContentData(string contentIdentifier);
    void GetDownloadSize(VideoContentData videoContentData, Action<string> callback);
    int TotalVideoCount();

    /// <summary>Returns the size of the given videos that are on this device, or of all if <paramref name="names"/> is null.</summary>
    double TotalVideosMegaBytes(IReadOnlyCollection<string>? names = null);

    /// <summary>
    /// Loads all videos of the set in the background. Only asks the user before mobile data is used. Calls back when the user
    /// can continue.
    /// </summary>
    Task DownloadVideoCollection(string contentIdentifier, Action? callback);

    /// <summary>Loads a video again that has been corrected since. Until then, and if that fails, the old one stays.</summary>
    Task RenewVideo(string name);

    /// <summary>Shows the user the size of the videos and asks whether they should be loaded.</summary>
    /// <param name="videoCollection">The names of the videos to load.</param>
    /// <param name="contentIdentifier">The set to which the videos belong.</param>
    /// <param name="returnScreenType">The screen on which the popup is shown.</param>
    /// <param name="confirmAction">Called when the downloads have started.</param>
    /// <param name="onlyCollection">Whether the popup shows the size of these videos only, not of all videos of the set.</param>
    Task DownloadVideoCollectionWithPopup(IReadOnlyList<string> videoCollection, string contentIdentifier,
        UiScreenType returnScreenType,
        Action? confirmAction, bool onlyCollection);

    /// <summary>Deletes the videos and aborts their downloads.</summary>
    void RemoveVideoCollection(IReadOnlyCollection<string> names);
    void DeleteAllVideos();
}

public sealed record VideoContentData(string SkuIdentifier, IReadOnlyList<string> VideoCollection);
