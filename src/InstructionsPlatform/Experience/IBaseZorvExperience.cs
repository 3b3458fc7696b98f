using Engine.Pictures;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Tracking;

namespace InstructionsPlatform.Experience;

/// <summary>The running instructions, as their manager sees them.</summary>
public interface IBaseZorvExperience : IMediator, IDebugRequestHandler, IDisposable
{
    event Action<PlatformUserSettings>? UserSettingsUpdated;

    /// <summary>Raised when the instructions ask to be closed.</summary>
    event Action? RequestExperienceExitEvent;

    /// <summary>Raised for events to track. Their data are collected only if there is a subscriber.</summary>
    event Action<TrackingEvent>? TrackEvent;

    void StartExperience();

    /// <summary>Covers the screen until everything has been released.</summary>
    void OnExperienceExitBegin();
    void SetLoadingScreenImage(Sprite? picture);
}
