using Engine.Web;

namespace App.Videos;

public readonly record struct DownloadEndedEventArgs(string FileName, DownloadEndedEventArgs.ReasonType Reason)
{
    private const string CannotWrite = "Unable to write data";

    public enum ReasonType { Success = 0, ConnectionError = 1, LowStorage = 2 }

    public bool IsSuccess => Reason == ReasonType.Success;

    public static DownloadEndedEventArgs FromWebRequest(string fileName, WebCall webRequest)
    {
        ArgumentException.ThrowIfNullOrWhiteSpace(fileName);
        if (!webRequest.IsDone) throw new InvalidOperationException("Cannot proceed on incomplete request");
        return new(fileName, webRequest switch
        {
            { Result: WebResult.Success } => ReasonType.Success,
            { Result: WebResult.ConnectionError, Error: CannotWrite } => ReasonType.LowStorage,
            _ => ReasonType.ConnectionError,
        });
    }
}
