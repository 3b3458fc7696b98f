namespace App.Sets.Links;

/// <summary>The last link that was accepted; links come from outside, at the start or while the app runs.</summary>
public interface IDeepLinkingManager
{
    UrlContentType DeepLinkContentType { get; }
    string DeepLinkContentId { get; }

    /// <summary>Empty when the link names no exercise.</summary>
    string DeepLinkNavigateToExerciseId { get; }
    bool DeepLinkActivated { get; }

    /// <summary>Set when the first screen has been asked for; from then on links raise the event.</summary>
    bool AppAlreadyRunning { get; set; }

    /// <summary>With the kind, the content's identifier and the exercise.</summary>
    event Action<UrlContentType, string, string> DeepLinkActionActivated;
}
