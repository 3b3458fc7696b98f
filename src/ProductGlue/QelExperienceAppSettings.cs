using InstructionsPlatform.Experience;

namespace ProductGlue;

/// <summary>Also which of the set's models is built, and in which way.</summary>
public sealed class QelExperienceAppSettings : ZorvAppSettings
{
    public required string SubModel { get; init; }
    public required string Path { get; init; }
}
