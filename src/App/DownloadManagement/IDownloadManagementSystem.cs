namespace App.DownloadManagement;

/// <summary>A set's training videos, which can be kept on the device.</summary>
public interface IDownloadManagementSystem
{
    /// <summary>Answers with the size as people read it, at once or when the server has told it.</summary>
    void GetDownloadSize(string sku, Action<string> callback);

    /// <summary>The videos' names.</summary>
    IReadOnlyList<string> VideoCollection(string sku);
}
