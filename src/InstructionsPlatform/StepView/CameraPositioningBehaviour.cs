using System.Numerics;
using Engine;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Steps;
using ModelToolkit.Rendering;
using RenderingCore.Cameras;

namespace InstructionsPlatform.StepView;

/// <summary>
/// Places the step's camera and moves it from one step to the next. Only this class changes its position. When a new command
/// interrupts a move, the callback of the move is called before the command is executed.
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

    /// <summary>The distance from the camera to its focus point. It is set by the cameras of steps and changed by gestures.</summary>
    public float FocusPointDistance { get; set; }
    public Vector3 FocusPoint => Place.Position + Place.Forward * FocusPointDistance;
    public bool IsMoving => running is not null;

    /// <summary>The point about which the model turns if nothing else is asked for.</summary>
    public Vector3 Center => current?.RotationPoint ?? FocusPoint;

    /// <summary>Where in the viewport that point stood when the camera had arrived: in the middle of what the panels leave free.</summary>
    public Vector2 FreeMiddle { get; private set; } = new(0.5f);

    /// <summary>Moves the camera there at once.</summary>
    public void Position(StepCameraData data)
    {
        StopCameraAnimation();
        Stand(data);
    }

    /// <summary>Moves the camera. If it is there already, the callback is called at once.</summary>
    public void AnimateCamera(StepCameraData data, float duration, Action? onComplete = null)
    {
        StopCameraAnimation();
        if (duration <= 0 || !Object.ActiveInScene || IsAt(data))
        {
            Stand(data);
            onComplete?.Invoke();
            return;
        }
        // A flat view looks the same from any distance. With that of the view in perspective, the model keeps its size on the way.
        var (distance, distanceThere) = (Camera.IsOrthographic, data.Orthographic) switch
        {
            (false, true) => (FocusPointDistance, FocusPointDistance),
            (true, false) => (data.FocusPointDistance, data.FocusPointDistance),
            _ => (FocusPointDistance, data.FocusPointDistance),
        };
        var from = new Pose(FocusPoint, distance, Place.Rotation, Camera.FieldOfView, Camera.HalfHeight, LightAngles, Camera.Projection);
        var to = new Pose(data.Target, distanceThere, data.Rotation, data.Fov, data.OrthographicSize, LightAnglesFor(data),
            ProjectionOf(data));
        var hasOwnProjection = data.Orthographic != Camera.IsOrthographic || HasOwnProjection(data);
        if (!hasOwnProjection) Camera.ResetProjection();
        current = data;
        Run(Tween.Over(duration, part => Show(from, to, part, hasOwnProjection)), () => Stand(data), onComplete);
        isChangingKind = data.Orthographic != Camera.IsOrthographic;
    }

    /// <summary>Moves the camera sideways until a point of the model is at this position of the viewport.</summary>
    public void AnimatePanToViewportPosition(Vector2 viewportPoint, Vector3 modelPoint, float duration, Action? onComplete = null)
    {
        StopCameraAnimation();
        var seen = Camera.WorldToViewport(modelPoint);
        var (from, to) = (Place.Position, Place.Position + modelPoint - Camera.ViewportToWorld(new(viewportPoint, seen.Z)));
        Run(Tween.Over(MathF.Max(duration, 0), part => Place.Position = Vector3.Lerp(from, to, Smooth(part))), () => Place.Position = to,
            onComplete);
        if (duration <= 0) running?.Complete();
    }

    /// <summary>Stops the camera where it is, and calls the callback of the move.</summary>
    public void StopCameraAnimation()
    {
        // The callback may start the next move of a sequence, which is stopped too.
        while (running is { } stopped)
        {
            running = null;
            stopped.Kill();
            Answer();
        }
    }

    // Commands for gestures.

    /// <summary>
    /// Stops a move so that the user can take over. A change between perspective and orthographic projection cannot be stopped.
    /// </summary>
    /// <returns>False if the gesture has to wait.</returns>
    public bool Grasp()
    {
        if (IsMoving && isChangingKind) return false;
        StopCameraAnimation();
        return true;
    }

    public void SetPosition(Vector3 position) => Place.Position = position;
    public void RotateAroundPoint(Vector3 point, Vector3 axis, float degrees) => Place.TurnAround(point, axis, degrees);
    public void RotateAround(Vector3 axis, float degrees) => RotateAroundPoint(Center, axis, degrees);
    public bool IsOrthographic() => Camera.IsOrthographic;

    /// <param name="sizeDelta">The amount by which half the height of the view shrinks.</param>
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
        // Between a perspective and an orthographic view, the projection changes mostly in the middle of the move, where it is
        // least visible.
        if (hasOwnProjection)
            Camera.Projection = Matrix4x4.Lerp(from.Projection, to.Projection,
                part < 0.5f ? 16 * MathF.Pow(part, 5) : 1 - MathF.Pow(2 - 2 * part, 5) / 2);
    }

    private void Stand(StepCameraData data)
    {
        current = data;
        LightAngles = LightAnglesFor(data);
        FocusPointDistance = data.FocusPointDistance;
        (Place.Position, Place.Rotation) = (data.Position, data.Rotation);
        (Camera.FieldOfView, Camera.IsOrthographic, Camera.HalfHeight) = (data.Fov, data.Orthographic, data.OrthographicSize);
        AdjustClientProjection();
        FreeMiddle = Camera.WorldToViewport(Center).AsVector2();
    }

    private bool IsAt(StepCameraData data) => !data.WillMove(Place) && data.Orthographic == Camera.IsOrthographic
        && (data.Orthographic ? MathF.Abs(data.OrthographicSize - Camera.HalfHeight) : MathF.Abs(data.Fov - Camera.FieldOfView)) < 1e-4f;

    /// <summary>
    /// Applies the client's projection. It is computed from the step's own values, so that it can be repeated at any time.
    /// </summary>
    private void AdjustClientProjection()
    {
        if (IsMoving || current is not { } data) return; // the move ends with the right projection
        if (HasOwnProjection(data)) Camera.Projection = ProjectionOf(data);
        else Camera.ResetProjection(); // it follows the size of the screen from then on
    }

    private static Matrix4x4 ClientProjectionOf(StepCameraData data) =>
        ClientCameraSettings.CalculateProjectionMatrix(data.Orthographic, data.OrthographicSize, data.Fov);
    private static bool HasOwnProjection(StepCameraData data) => data.ProjectionMatrix != default || !ClientProjectionOf(data).IsIdentity;

    private Vector3 LightAnglesFor(StepCameraData data) =>
        LightAngles with
        {
            X = data.Orthographic
            ? RenderConstants.ORTHOGRAPHIC_MAIN_LIGHT_ROTATION
            : RenderConstants.PERSPECTIVE_MAIN_LIGHT_ROTATION
        };

    private Matrix4x4 ProjectionOf(StepCameraData data) =>
        ClientProjectionOf(data) * (data.ProjectionMatrix != default ? data.ProjectionMatrix
            : data.Orthographic ? Camera.Orthographic(data.OrthographicSize * Camera.Aspect, data.OrthographicSize, Camera.Near, Camera.Far)
            : Camera.Perspective(data.Fov, Camera.Aspect, Camera.Near, Camera.Far));

    private static float Smooth(float part) => part * part * (3 - 2 * part);

    private readonly record struct Pose(Vector3 Target, float Distance, Quaternion Rotation, float Fov, float Size, Vector3 Light,
        Matrix4x4 Projection);
}
