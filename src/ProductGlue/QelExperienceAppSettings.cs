using InstructionsPlatform.Loading;

namespace ProductGlue;

/// <summary>The app settings together with the model to build and its variant.</summary>
public sealed class QelExperienceAppSettings : ZorvAppSettings
{
    public required string SubModel { get; init; }
    public required string Path { get; init; }
}
