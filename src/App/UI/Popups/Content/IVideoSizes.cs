namespace App.UI.Popups.Content;

/// <summary>Provides the sizes of the training videos.</summary>
public interface IVideoSizes
{
    /// <summary>
    /// Calls back with the size in megabytes as text, immediately or after the server has responded; "?" if the size is
    /// unknown.
    /// </summary>
    void GetDownloadSize(string contentIdentifier, Action<string> callback);

    /// <summary>Returns the names of a set's videos.</summary>
    IReadOnlyList<string> VideoCollection(string contentIdentifier);
}
