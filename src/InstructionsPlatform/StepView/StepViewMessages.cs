using System.Numerics;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;
using RenderingCore.Cameras;

namespace InstructionsPlatform.StepView;

/// <summary>Sets the refresh rate of the screen.</summary>
public sealed class SetScreenRefreshEventArgument : EventArgument
{
    public ScreenRefreshRate RefreshRate { get; init; }
}

/// <summary>Moves the step's camera there, without any other preparation.</summary>
public sealed class SetCameraDataEventArgument : EventArgument
{
    public StepCameraData? Data { get; init; }
}

public sealed class SetRenderingPipelineDataEventArgument : EventArgument
{
    public bool BypassRenderingPipeline { get; init; }
}

/// <summary>The view has changed its size, so that the cameras of all steps must be computed again.</summary>
public sealed class RecalculateCameraDataEventArgument : EventArgument
{
    public int ViewportWidth { get; init; }
    public int ViewportHeight { get; init; }
}

/// <summary>The window has changed, so that what the view shows in its real size has another one and must be shown anew.</summary>
public sealed class RealSizeLostEventArgument(ViewInfo view) : EventArgument
{
    public ViewInfo View => view;
}

public sealed class BrickTappedEventArgument : EventArgument
{
    public SceneBrick? Brick { get; init; }

    /// <summary>The position in pixels.</summary>
    public Vector2 ScreenSpacePosition { get; init; }
}

/// <summary>
/// Sent with false when the user starts to move the model, and with true at the end. Elements over the model may be hidden
/// meanwhile.
/// </summary>
public sealed class ShowHideControlEventArgument(bool show) : EventArgument
{
    public ShowHideControlEventArgument() : this(false) { }

    public bool Show => show;
}

/// <summary>The user has moved the camera.</summary>
public sealed class CameraPositionChangedByInputEventArgument : EventArgument;

/// <summary>The camera starts to move to the step's own view.</summary>
public sealed class CameraMovedToConfiguredPositionEventArgument : EventArgument;

/// <summary>The camera has reached the step's own view.</summary>
public sealed class CameraReachedTheConfiguredPositionEventArgument : EventArgument;

/// <summary>Requests a movement of the step's camera.</summary>
public sealed class MoveCameraDataEventArgument : EventArgument
{
    public StepCameraData? StepCameraData { get; init; }

    /// <summary>The duration in seconds.</summary>
    public float Duration { get; init; }
}

/// <summary>Tells developers a value of the running view.</summary>
public sealed class DiagnosticsUpdatedEventArgument : EventArgument
{
    /// <summary>The name for whether the step's picture is drawn in every frame.</summary>
    public const string IsODRActive = "ODRActive";

    public string Name { get; init; } = "";
    public object? Value { get; init; }
}

/// <summary>Sets the camera whose picture is blurred.</summary>
public sealed class SetCameraForBlurEventArgument(ZRPCamera camera) : EventArgument
{
    public ZRPCamera Camera => camera;
}
