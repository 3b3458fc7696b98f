using System.Numerics;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Explosions;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.Moments;

/// <summary>The right way beside the wrong one.</summary>
public interface IRightVsWrongControl : IControl
{
    void Show(BiStep biStep, bool immediate, Action? onComplete = null);
    void Hide();

    /// <summary>Where the signs of the step have room, in the world.</summary>
    Vector3 GetSignsPosition();
}

public sealed record RightVsWrongOptions(IImageService? ImageService, (int Width, int Height) ImageResolution, IExplosionsManager ExplosionsManager);
