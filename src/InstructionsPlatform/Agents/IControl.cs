using UiTools.SafeZones;

namespace InstructionsPlatform.Agents;

/// <summary>The interface of an agent for its parent. Each kind of agent adds its own commands.</summary>
public interface IControl : IMediator, IDebugRequestHandler, IDisposable
{
    /// <summary>The element in the sort order, for placing others above or below it.</summary>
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
