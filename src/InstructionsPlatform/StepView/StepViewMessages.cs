using System.Numerics;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Experience;
using InstructionsPlatform.StepCameras;
using ModelToolkit.Model;
using RenderingCore.Cameras;

namespace InstructionsPlatform.StepView;

/// <summary>How often the screen needs a new picture from now on.</summary>
public sealed class SetScreenRefreshEventArgument : EventArgument
{
    public ScreenRefreshRate RefreshRate { get; init; }
}

/// <summary>Puts the step's camera there, and nothing else.</summary>
public sealed class SetCameraDataEventArgument : EventArgument
{
    public StepCameraData? Data { get; init; }
}

public sealed class SetRenderingPipelineDataEventArgument : EventArgument
{
    public bool BypassRenderingPipeline { get; init; }
}

/// <summary>The view has another size: all steps need other cameras.</summary>
public sealed class RecalculateCameraDataEventArgument : EventArgument
{
    public int ViewportWidth { get; init; }
    public int ViewportHeight { get; init; }
}

public sealed class BrickTappedEventArgument : EventArgument
{
    public SceneBrick? Brick { get; init; }

    /// <summary>In pixels.</summary>
    public Vector2 ScreenSpacePosition { get; init; }
}

/// <summary>Fingers begin (false) or end (true) to move the model; what lies over it may step back.</summary>
public sealed class ShowHideControlEventArgument(bool show) : EventArgument
{
    public ShowHideControlEventArgument() : this(false) { }

    public bool Show => show;
}

/// <summary>Fingers have moved the camera.</summary>
public sealed class CameraPositionChangedByInputEventArgument : EventArgument;

/// <summary>The camera is on its way to a step's own view.</summary>
public sealed class CameraMovedToConfiguredPositionEventArgument : EventArgument;

/// <summary>The camera is back where the step wants it.</summary>
public sealed class CameraReachedTheConfiguredPositionEventArgument : EventArgument;

/// <summary>Asks for a move of the step's camera.</summary>
public sealed class MoveCameraDataEventArgument : EventArgument
{
    public StepCameraData? StepCameraData { get; init; }

    /// <summary>In seconds.</summary>
    public float Duration { get; init; }
}

public sealed class DiagnosticsUpdatedEventArgument : EventArgument
{
    public string Name { get; init; } = "";
    public object? Value { get; init; }
}

/// <summary>Says which camera a blur belongs to.</summary>
public sealed class SetCameraForBlurEventArgument(ZRPCamera camera) : EventArgument
{
    public ZRPCamera Camera => camera;
}
