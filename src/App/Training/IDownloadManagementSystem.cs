namespace App.Training;

/// <summary>How much there is to load.</summary>
public interface IVideoSizes
{
    /// <summary>Answers with megabytes as people read them, at once or when the server has told it; "?" if it does not.</summary>
    void GetDownloadSize(string contentIdentifier, Action<string> callback);

    /// <summary>The videos' names.</summary>
    IReadOnlyList<string> VideoCollection(string contentIdentifier);
}

/// <summary>
/// The training videos of all sets: where each lies, and which are on the device. A video is called by its exercise's
/// address.
/// </summary>
public interface IDownloadManagementSystem : IVideoSizes
{
    event Action<string>? OnDownloadStarted;

    /// <summary>From 0 to 1.</summary>
    event Action<string, float>? OnDownloadProgress;
    event Action<DownloadEndedEventArgs>? OnDownloadEnded;

    /// <summary>A video was deleted, or could not be loaded.</summary>
    event Action<string>? OnDownloadRemoved;
    event Action? OnVideoCollectionRemoved;

    /// <summary>The address from which it can be played without being loaded first.</summary>
    string GetDirectLink(string name);

    /// <summary>The file; empty while it is not whole.</summary>
    string GetVideoPath(string name);
    bool IsDownloaded(string name);
    bool IsInActiveDownloads(string name);
    IReadOnlyList<string> GetDownloaded(IEnumerable<string> names);
    int GetDownloadedCount(IEnumerable<string>? names);

    VideoContentData GetVideoContentData(string contentIdentifier);
    void GetDownloadSize(VideoContentData videoContentData, Action<string> callback);
    int TotalVideoCount();

    /// <summary>Of these on the device, or of all.</summary>
    double TotalVideosMegaBytes(IReadOnlyCollection<string>? names = null);

    /// <summary>All videos of the set, in the background; asks only before it uses mobile data. Calls back when the user can go on.</summary>
    Task DownloadVideoCollection(string contentIdentifier, Action? callback);

    /// <summary>Tells how much it is and asks first.</summary>
    /// <param name="videoCollection">What is loaded.</param>
    /// <param name="contentIdentifier">The set whose videos they are.</param>
    /// <param name="returnScreenType">The screen on which it is asked.</param>
    /// <param name="confirmAction">Runs when the downloads have begun.</param>
    /// <param name="onlyCollection">Whether the question counts only these videos, and not all of the set.</param>
    Task DownloadVideoCollectionWithPopup(IReadOnlyList<string> videoCollection, string contentIdentifier, UI.Navigation.UiScreenType returnScreenType,
        Action? confirmAction, bool onlyCollection);

    /// <summary>Also those that are still being loaded.</summary>
    void RemoveVideoCollection(IReadOnlyCollection<string> names);
    void DeleteAllVideos();
}

public sealed record VideoContentData(string SkuIdentifier, IReadOnlyList<string> VideoCollection);
