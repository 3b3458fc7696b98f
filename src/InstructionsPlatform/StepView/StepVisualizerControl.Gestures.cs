using System.Numerics;
using Engine.Maths;
using Engine.Motion;
using InstructionsPlatform.StepCameras;
using InstructionsPlatform.StepView.Fingers;
using RenderingCore.Quality;

namespace InstructionsPlatform.StepView;

// Fingers hold the model where they touch it: that point stays below them while they move and pinch.
public sealed partial class StepVisualizerControl
{
    public const float RESET_CAMERA_POSITION_ANIMATION_DURATION = 0.8f;

    private const float OrbitSensitivity = 100; // degrees an inch
    private const float ZoomInLimit = 5, SteepestView = 89;

    private readonly GestureStateMachine gestureRecognizer = new();
    private readonly List<Tween> waitingTaps = [];

    /// <summary>Around it the model turns once fingers have moved it. Before, the step says.</summary>
    private Vector3? pivot;

    public void SetGesturesReferenceCameraData(StepCameraData cameraData) => (stepCameraData, pivot) = (cameraData, null);

    public void SetupAllowedGestures(Gestures gestures)
    {
        var events = gestureRecognizer.Events;
        events.SwipeStartedEvent = events.PinchStartedEvent = events.PanStartedEvent = null;
        events.SwipeEndedEvent = events.PinchEndedEvent = events.PanEndedEvent = null;
        (events.SwipeEvent, events.PanEvent, events.PinchEvent) = (null, null, null);
        (events.SingleTapEvent, events.DoubleTapEvent) = (null, null);
        if (gestures.HasFlag(Gestures.Swipe)) (events.SwipeStartedEvent, events.SwipeEvent, events.SwipeEndedEvent) = (Grasp, OnSwipe, LetGo);
        if (gestures.HasFlag(Gestures.Pan)) (events.PanStartedEvent, events.PanEvent, events.PanEndedEvent) = (Grasp, OnPan, LetGo);
        if (gestures.HasFlag(Gestures.Pinch)) (events.PinchStartedEvent, events.PinchEvent, events.PinchEndedEvent) = (Grasp, OnPinch, LetGo);
        if (gestures.HasFlag(Gestures.SingleTap)) events.SingleTapEvent = OnSingleTap;
        if (gestures.HasFlag(Gestures.DoubleTap)) events.DoubleTapEvent = OnDoubleTap;
    }

    /// <param name="delta">Inches that a finger would go.</param>
    public void RotateCamera(Vector2 delta) => Turn(delta, around: null);

    private void OnTouch(GestureInputData input) => gestureRecognizer.SetGestureInput(input);

    private void Grasp(Vector2 pixel)
    {
        Positioning.StopCameraAnimation();
        Notify(new ShowHideControlEventArgument(false));
    }

    private void LetGo(Vector2 pixel) => Notify(new ShowHideControlEventArgument(true));

    private void OnSwipe(Vector2 pixel, Vector2 inches) => Turn(inches, pivot);

    private void OnPan(Vector2 pixel, Vector2 inches)
    {
        if (stepCameraData is null) return;
        var way = inches * ModelToolkit.Utilities.Utils.GetScreenDpi() * UnitsPerPixel(Positioning.FocusPointDistance);
        var place = Positioning.Place;
        MoveTo(place.Position - place.Right * way.X - place.Up * way.Y);
    }

    private void OnPinch(Vector2 pixel, float amount)
    {
        if (stepCameraData is not { } data) return;
        var (camera, place, distance) = (Positioning.Camera, Positioning.Place, Positioning.FocusPointDistance);
        var held = camera.ScreenToWorld(new(pixel, distance));
        if (Positioning.IsOrthographic())
        {
            Positioning.SetOrthographicSize(camera.HalfHeight / gestureRecognizer.PinchScale);
            MoveTo(place.Position + held - camera.ScreenToWorld(new(pixel, distance)));
            return;
        }
        var wanted = Math.Clamp(distance / gestureRecognizer.PinchScale, MathF.Min(ZoomInLimit, distance), MathF.Max(data.MaxZoomOutDistance, distance));
        Positioning.FocusPointDistance = wanted;
        MoveTo(held + (place.Position - held) * (wanted / distance));
    }

    private void Turn(Vector2 inches, Vector3? around)
    {
        if (stepCameraData is not { } data) return;
        var place = Positioning.Place;
        var up = Near.Unit(Vector3.TransformNormal(Vector3.UnitY, data.Emt));
        // Over the top the model would suddenly stand on its head, and turn the wrong way.
        var upright = Vector3.Dot(place.Up, up) < 0 ? -1 : 1;
        var (yaw, pitch) = (inches.X * OrbitSensitivity * upright, -inches.Y * OrbitSensitivity * upright);
        var height = MathF.Asin(Math.Clamp(Vector3.Dot(place.Forward, up), -1, 1)) * Engine.Maths.Turn.ToDegrees;
        var next = Math.Clamp(height - pitch, MathF.Min(height, -SteepestView), MathF.Max(height, SteepestView));
        Rotate(up, yaw);
        Rotate(place.Right, (height - next) * upright);
        Notify(new CameraPositionChangedByInputEventArgument());

        void Rotate(Vector3 axis, float degrees)
        {
            if (around is { } point) Positioning.RotateAroundPoint(point, axis, degrees);
            else Positioning.RotateAround(axis, degrees);
        }
    }

    /// <summary>Stays where the middle of the screen shows the model's box, so that it cannot be lost.</summary>
    private void MoveTo(Vector3 position)
    {
        var (place, data, distance) = (Positioning.Place, stepCameraData!, Positioning.FocusPointDistance);
        var box = data.VisibleFitting.Bounds;
        var away = position + place.Forward * distance - box.Center;
        Positioning.SetPosition(position - Excess(place.Right) - Excess(place.Up));
        pivot = Positioning.FocusPoint;
        Notify(new CameraPositionChangedByInputEventArgument());

        Vector3 Excess(Vector3 axis)
        {
            var (at, most) = (Vector3.Dot(away, axis), MathF.Max(Vector3.Dot(Vector3.Abs(axis), box.HalfSize), MathF.Abs(Vector3.Dot(data.Target - box.Center, axis))));
            return axis * (at - Math.Clamp(at, -most, most));
        }
    }

    private float UnitsPerPixel(float distance)
    {
        var camera = Positioning.Camera;
        var half = camera.IsOrthographic ? camera.HalfHeight : distance * MathF.Tan(camera.FieldOfView / 2 * Engine.Maths.Turn.ToRadians);
        return 2 * half / camera.PixelSize.Y;
    }

    /// <summary>Waits whether it becomes a double tap.</summary>
    private void OnSingleTap(Vector2 pixel) => waitingTaps.Add(Tween.Later(GestureStateMachine.DoubleTapDuration, () =>
    {
        ReplayBrickAnimations();
        if (Presentation.FindBrick(pixel) is { } brick) Notify(new BrickTappedEventArgument { Brick = brick, ScreenSpacePosition = pixel });
    }).On(Presentation));

    private void OnDoubleTap(Vector2 pixel)
    {
        StopWaitingForTaps();
        if (lastBrickAnimationData is null) ResetCameraPosition(RESET_CAMERA_POSITION_ANIMATION_DURATION, null);
    }

    private void StopWaitingForTaps()
    {
        foreach (var tap in waitingTaps) tap.Kill();
        waitingTaps.Clear();
    }
}
