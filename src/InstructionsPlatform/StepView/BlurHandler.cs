using Engine;
using InstructionsPlatform.Agents;
using RenderingCore.Cameras;

namespace InstructionsPlatform.StepView;

/// <summary>Blurs the model while something is shown in front of it. The owner must pass on the messages that it receives.</summary>
public sealed class BlurHandler
{
    private ZRPCamera? camera;

    public void Handle(EventArgument argument)
    {
        switch (argument)
        {
            case SetCameraForBlurEventArgument step: camera = step.Camera; break;
            case EnableFinalBlurEventArgument blur when camera.Exists(): camera.EnableFinalBlur = blur.Enable; break;
            case SetFinalBlurSizeEventArgument blur when camera.Exists(): camera.FinalBlurSize = blur.Size; break;
        }
    }
}

public sealed class EnableFinalBlurEventArgument : EventArgument
{
    public bool Enable { get; init; }
}

public sealed class SetFinalBlurSizeEventArgument : EventArgument
{
    /// <summary>The size in pixels.</summary>
    public float Size { get; init; }
}
