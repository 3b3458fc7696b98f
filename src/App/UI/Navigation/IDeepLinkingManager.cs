using App.Sets.Links;

namespace App.UI.Navigation;

/// <summary>Provides the last accepted link. Links can arrive at the start or while the app is running.</summary>
public interface IDeepLinkingManager
{
    UrlContentType DeepLinkContentType { get; }
    string DeepLinkContentId { get; }

    /// <summary>Empty if the link contains no exercise.</summary>
    string DeepLinkNavigateToExerciseId { get; }
    bool DeepLinkActivated { get; }

    /// <summary>Set after the first screen has been requested; from then on, links raise <see cref="DeepLinkActionActivated"/>.</summary>
    bool AppAlreadyRunning { get; set; }

    /// <summary>Raised with the kind of link, the content's identifier and the exercise.</summary>
    event Action<UrlContentType, string, string> DeepLinkActionActivated;

    /// <summary>Follows a link as if the program had been started with it.</summary>
    void ActivateDebugDeepLink(string link);
}
