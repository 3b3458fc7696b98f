using System.Numerics;
using Engine;

namespace InstructionsPlatform.StepView;

/// <summary>
/// Lets whoever shows the step's view on a display of its own bend its picture: these matrices are applied in the camera's
/// space, before what the step says.
/// </summary>
public static class ClientCameraSettings
{
    static ClientCameraSettings() => EngineRun.Cleared += static () =>
        (OnUpdateViewRequested, OrthographicProjectionMatrix, PerspectiveProjectionMatrix) = (null, None, None);

    /// <summary>For half the height that a view without perspective shows.</summary>
    public static Func<float, Matrix4x4> OrthographicProjectionMatrix { get; set; } = None;

    /// <summary>For the vertical field of view in degrees.</summary>
    public static Func<float, Matrix4x4> PerspectiveProjectionMatrix { get; set; } = None;

    public static event Action? OnUpdateViewRequested;

    /// <summary>To be called when the matrices change.</summary>
    public static void UpdateView() => OnUpdateViewRequested?.Invoke();

    public static Matrix4x4 CalculateProjectionMatrix(bool orthographic, float orthographicSize, float fieldOfView) =>
        orthographic ? OrthographicProjectionMatrix(orthographicSize) : PerspectiveProjectionMatrix(fieldOfView);

    private static Matrix4x4 None(float size) => Matrix4x4.Identity;
}
