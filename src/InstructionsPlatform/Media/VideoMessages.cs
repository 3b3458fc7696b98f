using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Media;

public sealed class VideoPlaybackStartedEventArgument : EventArgument;
public sealed class VideoPlaybackPausedEventArgument : EventArgument;
public sealed class VideoPlaybackCompletedEventArgument : EventArgument;
public sealed class VideoPlaybackLoopedEventArgument : EventArgument;
public sealed class VideoClosedEventArgument : EventArgument;

public sealed class VideoPlaybackErrorEventArgument : EventArgument
{
    public required VideoPlayerGenericError ExceptionType { get; init; }
}

public class VideoPlayerGenericError(string error) : Exception(error)
{
    public string Error => Message;
    public override string ToString() => Error;
}

public sealed class VideoPlayerBufferingTimeoutException()
    : VideoPlayerGenericError(
        "Stalled while buffering video content, does the device have internet access or is the resource still available?");

public sealed class VideoPlayerDecodeFailException() : VideoPlayerGenericError("Failed to decode video");

public sealed class VideoPlayerLoadFailException(string contentPath)
    : VideoPlayerGenericError("Failed to load content with path: " + contentPath)
{
    public string ContentPath => contentPath;
}
