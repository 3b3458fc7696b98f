using Engine.Pictures;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Settings;

namespace InstructionsPlatform.Experience;

/// <summary>The running instructions, as the manager of their launch sees them.</summary>
public interface IBaseZorvExperience : IMediator, IDebugRequestHandler, IDisposable
{
    event Action<PlatformUserSettings>? UserSettingsUpdated;

    /// <summary>They want to end.</summary>
    event Action? RequestExperienceExitEvent;

    void StartExperience();

    /// <summary>Covers everything until all is gone.</summary>
    void OnExperienceExitBegin();
    void SetLoadingScreenImage(Sprite? picture);
}
