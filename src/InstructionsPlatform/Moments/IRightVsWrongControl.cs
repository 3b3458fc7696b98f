using System.Numerics;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.Moments;

/// <summary>Shows the correct way to build a step beside a wrong one.</summary>
public interface IRightVsWrongControl : IControl
{
    void Show(BiStep biStep, bool immediate, Action? onComplete = null);
    void Hide();

    /// <summary>The position in the scene where the step's icons have room.</summary>
    Vector3 GetSignsPosition();
}

public sealed record RightVsWrongOptions(IImageService? ImageService, (int Width, int Height) ImageResolution,
    IExplosionsManager ExplosionsManager);
