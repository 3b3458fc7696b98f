using System.Numerics;
using Engine;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.StepCameras;
using ModelToolkit.Rendering;
using RenderingCore.Cameras;

namespace InstructionsPlatform.StepView;

/// <summary>
/// Puts the step's camera where a step wants it, and moves it from one to the next. Nobody else writes its place. A move
/// that is cut short by another command answers right before that is obeyed.
/// </summary>
public sealed class CameraPositioningBehaviour : Component
{
    private const float SmallestSize = 1, LargestSize = 20;

    private StepCameraData? current;
    private Tween? running;
    private Action? onComplete;
    private bool isChangingKind;

    public Camera Camera => field ??= Get<Camera>()!;
    public ZRPCamera RenderingCamera => field ??= Get<ZRPCamera>()!;
    public ODRController OdrController => field ??= Get<ODRController>()!;

    /// <summary>From the camera to what it looks at; fingers change it, and each of a step's cameras sets it.</summary>
    public float FocusPointDistance { get; set; }
    public Vector3 FocusPoint => Place.Position + Place.Forward * FocusPointDistance;
    public bool IsMoving => running is not null;

    /// <summary>Stands there at once.</summary>
    public void Position(StepCameraData data)
    {
        StopCameraAnimation();
        Stand(data);
    }

    /// <summary>Without any way to go it is there at once, and nobody has to wait.</summary>
    public void AnimateCamera(StepCameraData data, float duration, Action? onComplete = null)
    {
        StopCameraAnimation();
        if (duration <= 0 || !Object.ActiveInScene || IsAt(data))
        {
            Stand(data);
            onComplete?.Invoke();
            return;
        }
        var from = new Pose(FocusPoint, FocusPointDistance, Place.Rotation, Camera.FieldOfView, Camera.HalfHeight, LightAngles, Camera.Projection);
        var to = new Pose(data.Target, data.FocusPointDistance, data.Rotation, data.Fov, data.OrthographicSize, LightAnglesFor(data), ProjectionOf(data));
        var hasOwnProjection = data.Orthographic != Camera.IsOrthographic || HasOwnProjection(data);
        if (!hasOwnProjection) Camera.ResetProjection();
        current = data;
        Run(Tween.Over(duration, part => Show(from, to, part, hasOwnProjection)), () => Stand(data), onComplete);
        isChangingKind = data.Orthographic != Camera.IsOrthographic;
    }

    /// <summary>Moves the picture until a point of the model stands at that part of the viewport.</summary>
    public void AnimatePanToViewportPosition(Vector2 viewportPoint, Vector3 modelPoint, float duration, Action? onComplete = null)
    {
        StopCameraAnimation();
        var seen = Camera.WorldToViewport(modelPoint);
        var (from, to) = (Place.Position, Place.Position + modelPoint - Camera.ViewportToWorld(new(viewportPoint, seen.Z)));
        Run(Tween.Over(MathF.Max(duration, 0), part => Place.Position = Vector3.Lerp(from, to, Smooth(part))), () => Place.Position = to, onComplete);
        if (duration <= 0) running?.Complete();
    }

    /// <summary>The camera stays where it has come to. Whoever waits for the move hears that it is over.</summary>
    public void StopCameraAnimation()
    {
        // An answer may begin the next move of its chain; that one is cut short as well.
        while (running is { } stopped)
        {
            running = null;
            stopped.Kill();
            Answer();
        }
    }

    // What fingers do.

    /// <summary>They may stop the camera anywhere but halfway between perspective and none.</summary>
    /// <returns>False if they have to wait.</returns>
    public bool Grasp()
    {
        if (IsMoving && isChangingKind) return false;
        StopCameraAnimation();
        return true;
    }

    public void SetPosition(Vector3 position) => Place.Position = position;
    public void RotateAroundPoint(Vector3 point, Vector3 axis, float degrees) => Place.TurnAround(point, axis, degrees);
    public void RotateAround(Vector3 axis, float degrees) => RotateAroundPoint(current?.RotationPoint ?? FocusPoint, axis, degrees);
    public bool IsOrthographic() => Camera.IsOrthographic;

    /// <param name="sizeDelta">By how much less the camera sees from its middle to the top.</param>
    public void OrthographicZoom(float sizeDelta)
    {
        Camera.ResetProjection();
        Camera.HalfHeight = Math.Clamp(Camera.HalfHeight - sizeDelta, SmallestSize, LargestSize);
    }

    protected override void Enabled()
    {
        ClientCameraSettings.OnUpdateViewRequested += AdjustClientProjection;
        AdjustClientProjection();
    }

    protected override void Disabled() => ClientCameraSettings.OnUpdateViewRequested -= AdjustClientProjection;
    protected override void Destroyed() => StopCameraAnimation();

    private Vector3 LightAngles
    {
        get => RenderingCamera.MainLight is { } light && light.Exists() ? light.Place.LocalAngles : default;
        set
        {
            if (RenderingCamera.MainLight is { } light && light.Exists()) light.Place.LocalAngles = value;
        }
    }

    private void Run(Tween move, Action arrive, Action? onComplete)
    {
        (this.onComplete, isChangingKind) = (onComplete, false);
        running = move.With(Ease.Linear).On(this).WhenCompleted(() =>
        {
            running = null;
            arrive();
            Answer();
        });
    }

    private void Answer()
    {
        var answer = onComplete;
        onComplete = null;
        answer?.Invoke();
    }

    private void Show(in Pose from, in Pose to, float part, bool hasOwnProjection)
    {
        var smooth = Smooth(part);
        Place.Rotation = Turn.Blend(from.Rotation, to.Rotation, smooth);
        FocusPointDistance = float.Lerp(from.Distance, to.Distance, smooth);
        Place.Position = Vector3.Lerp(from.Target, to.Target, smooth) - Place.Forward * FocusPointDistance;
        (Camera.FieldOfView, Camera.HalfHeight) = (float.Lerp(from.Fov, to.Fov, smooth), float.Lerp(from.Size, to.Size, smooth));
        LightAngles = Vector3.Lerp(from.Light, to.Light, smooth);
        // Between a perspective and a flat view the change lies in the middle of the way, where it is least seen.
        if (hasOwnProjection) Camera.Projection = Matrix4x4.Lerp(from.Projection, to.Projection, part < 0.5f ? 16 * MathF.Pow(part, 5) : 1 - MathF.Pow(2 - 2 * part, 5) / 2);
    }

    private void Stand(StepCameraData data)
    {
        current = data;
        LightAngles = LightAnglesFor(data);
        FocusPointDistance = data.FocusPointDistance;
        (Place.Position, Place.Rotation) = (data.Position, data.Rotation);
        (Camera.FieldOfView, Camera.IsOrthographic, Camera.HalfHeight) = (data.Fov, data.Orthographic, data.OrthographicSize);
        AdjustClientProjection();
    }

    private bool IsAt(StepCameraData data) => !data.WillMove(Place) && data.Orthographic == Camera.IsOrthographic
        && (data.Orthographic ? MathF.Abs(data.OrthographicSize - Camera.HalfHeight) : MathF.Abs(data.Fov - Camera.FieldOfView)) < 1e-4f;

    /// <summary>Reckons with the projection that the step alone would have, so that it can be done again at any time.</summary>
    private void AdjustClientProjection()
    {
        if (IsMoving || current is not { } data) return; // it ends with the right one
        if (HasOwnProjection(data)) Camera.Projection = ProjectionOf(data);
        else Camera.ResetProjection(); // which then follows the size of the screen
    }

    private static Matrix4x4 ClientProjectionOf(StepCameraData data) => ClientCameraSettings.CalculateProjectionMatrix(data.Orthographic, data.OrthographicSize, data.Fov);
    private static bool HasOwnProjection(StepCameraData data) => data.ProjectionMatrix != default || !ClientProjectionOf(data).IsIdentity;

    private Vector3 LightAnglesFor(StepCameraData data) =>
        LightAngles with { X = data.Orthographic ? RenderConstants.ORTHOGRAPHIC_MAIN_LIGHT_ROTATION : RenderConstants.PERSPECTIVE_MAIN_LIGHT_ROTATION };

    private Matrix4x4 ProjectionOf(StepCameraData data) => ClientProjectionOf(data) * (data.ProjectionMatrix != default ? data.ProjectionMatrix
        : data.Orthographic ? Camera.Orthographic(data.OrthographicSize * Camera.Aspect, data.OrthographicSize, Camera.Near, Camera.Far)
        : Camera.Perspective(data.Fov, Camera.Aspect, Camera.Near, Camera.Far));

    private static float Smooth(float part) => part * part * (3 - 2 * part);

    private readonly record struct Pose(Vector3 Target, float Distance, Quaternion Rotation, float Fov, float Size, Vector3 Light, Matrix4x4 Projection);
}
