using System.Numerics;
using Engine;

namespace InstructionsPlatform.StepView;

/// <summary>
/// Lets hosts with a special display transform the picture of the step view: these matrices are applied in camera space before
/// the step's own projection.
/// </summary>
public static class ClientCameraSettings
{
    static ClientCameraSettings() => StaticState.Cleared += static () =>
        (OnUpdateViewRequested, OrthographicProjectionMatrix, PerspectiveProjectionMatrix) = (null, None, None);

    /// <summary>Returns the matrix for an orthographic view, given half its height.</summary>
    public static Func<float, Matrix4x4> OrthographicProjectionMatrix { get; set; } = None;

    /// <summary>Returns the matrix for a perspective view, given the vertical field of view in degrees.</summary>
    public static Func<float, Matrix4x4> PerspectiveProjectionMatrix { get; set; } = None;

    public static event Action? OnUpdateViewRequested;

    /// <summary>Applies the matrices again; call it when they have changed.</summary>
    public static void UpdateView() => OnUpdateViewRequested?.Invoke();

    public static Matrix4x4 CalculateProjectionMatrix(bool orthographic, float orthographicSize, float fieldOfView) =>
        orthographic ? OrthographicProjectionMatrix(orthographicSize) : PerspectiveProjectionMatrix(fieldOfView);

    private static Matrix4x4 None(float size) => Matrix4x4.Identity;
}
