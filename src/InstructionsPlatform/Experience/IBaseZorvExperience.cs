using Engine.Pictures;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Services.Tracking;
using InstructionsPlatform.Settings;

namespace InstructionsPlatform.Experience;

/// <summary>The running instructions, as the manager of their launch sees them.</summary>
public interface IBaseZorvExperience : IMediator, IDebugRequestHandler, IDisposable
{
    event Action<PlatformUserSettings>? UserSettingsUpdated;

    /// <summary>They want to end.</summary>
    event Action? RequestExperienceExitEvent;

    /// <summary>Something worth counting. It is put together only if somebody listens.</summary>
    event Action<TrackingEvent>? TrackEvent;

    void StartExperience();

    /// <summary>Covers everything until all is gone.</summary>
    void OnExperienceExitBegin();
    void SetLoadingScreenImage(Sprite? picture);
}
