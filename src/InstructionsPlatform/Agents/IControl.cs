using UiTools.SafeZones;

namespace InstructionsPlatform.Agents;

/// <summary>An agent as its parent sees it. Each agent adds the commands that it takes.</summary>
public interface IControl : IMediator, IDebugRequestHandler, IDisposable
{
    /// <summary>What others are placed above or below.</summary>
    IUIPresentationSortOrder GetUIPresentationSortOrder();
    UISortingManager? GetSortingManager();
    void SetSafeZoneSettings(SafeZoneSettings settings);
    bool IsShowing();
    bool IsHidden();
}

/// <summary>An agent that can be shown and hidden on command.</summary>
public interface IShowHideControl
{
    void Show(Action? onComplete = null);
    void ShowImmediate(Action? onComplete = null);
    void Hide(Action? onComplete = null);
    void HideImmediate(Action? onComplete = null);
}
