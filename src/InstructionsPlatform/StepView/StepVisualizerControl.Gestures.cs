using System.Numerics;
using Engine.Devices;
using Engine.Maths;
using Engine.Motion;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView.Fingers;
using InstructionsPlatform.Tracking;
using ModelToolkit.Utilities;

namespace InstructionsPlatform.StepView;

// Moves the model by gestures. While it is moved or zoomed, the touched point of the model stays below the fingers.
public sealed partial class StepVisualizerControl
{
    public const float RESET_CAMERA_POSITION_ANIMATION_DURATION = 0.8f;

    private const float ZoomInLimit = 5, SteepestView = 89, MiddleOfScreen = 0.5f;

    /// <summary>How far the step's own point may have been moved, as a part of the screen's height, and still be that of all turns.</summary>
    private const float StillInMiddle = 0.125f;

    // In degrees per inch. It is higher on phones, where there is less room for the movement.
    private const float TabletOrbitSensitivity = 70, PhoneOrbitSensitivity = 100;

    private readonly GestureStateMachine gestureRecognizer = new();
    private readonly List<Tween> waitingTaps = [];

    /// <summary>The point about which the model turns after the user has moved it. If it is null, the step's own point is used.</summary>
    private Vector3? pivot;

    public void SetGesturesReferenceCameraData(StepCameraData cameraData) => (stepCameraData, pivot) = (cameraData, null);

    public void SetupAllowedGestures(Gestures gestures)
    {
        var events = gestureRecognizer.Events;
        events.SwipeStartedEvent = events.PinchStartedEvent = events.PanStartedEvent = null;
        events.SwipeEndedEvent = events.PinchEndedEvent = events.PanEndedEvent = null;
        (events.SwipeEvent, events.PanEvent, events.PinchEvent) = (null, null, null);
        (events.SingleTapEvent, events.DoubleTapEvent) = (null, null);
        if (gestures.HasFlag(Gestures.Swipe))
        {
            events.SwipeStartedEvent = GraspToTurn;
            events.SwipeEvent = OnSwipe;
            events.SwipeEndedEvent = _ => LetGo(TrackingEventConstants.CUSTOM_INTERACTION_ROTATE);
        }
        if (gestures.HasFlag(Gestures.Pan))
        {
            events.PanStartedEvent = Grasp;
            events.PanEvent = OnPan;
            events.PanEndedEvent = _ => LetGo(TrackingEventConstants.CUSTOM_INTERACTION_PAN);
        }
        if (gestures.HasFlag(Gestures.Pinch))
        {
            events.PinchStartedEvent = Grasp;
            events.PinchEvent = OnPinch;
            events.PinchEndedEvent = _ => LetGo(TrackingEventConstants.CUSTOM_INTERACTION_ZOOM);
        }
        if (gestures.HasFlag(Gestures.SingleTap)) events.SingleTapEvent = OnSingleTap;
        if (gestures.HasFlag(Gestures.DoubleTap)) events.DoubleTapEvent = OnDoubleTap;
    }

    /// <param name="delta">The movement of a finger in inches that has the same effect.</param>
    public void RotateCamera(Vector2 delta) => Turn(delta, around: null);

    private void OnTouch(GestureInputData input)
    {
        var wasTouched = gestureRecognizer.IsTouched;
        gestureRecognizer.SetGestureInput(input);
        if (gestureRecognizer.IsTouched != wasTouched) ChooseRefreshRate();
    }

    /// <summary>While the screen is touched the refresh rate stays high, so that the first movement is shown without delay.</summary>
    private void ChooseRefreshRate() =>
        Notify(new SetScreenRefreshEventArgument
        {
            RefreshRate = isResting && !gestureRecognizer.IsTouched
            ? ScreenRefreshRate.Third
            : maxRefreshRate
        });

    /// <summary>Sets the focus distance to the touched point, so that the model follows the fingers exactly.</summary>
    private void Grasp(Vector2 pixel)
    {
        if (TakeOver() && stepCameraData is not null) Positioning.FocusPointDistance = DepthAt(pixel);
    }

    /// <summary>If the user has moved the model away, it turns about the point that is now in the middle of the free area.</summary>
    private void GraspToTurn(Vector2 pixel)
    {
        if (!TakeOver() || pivot is null) return;
        var camera = Positioning.Camera;
        var (middle, center) = (camera.PixelLow + Positioning.FreeMiddle * camera.PixelSize, camera.WorldToScreen(Positioning.Center));
        pivot = Vector2.Distance(center.AsVector2(), middle) < camera.PixelSize.Y * StillInMiddle
            ? null
            : camera.ScreenToWorld(new(middle, DepthAt(middle)));
    }

    private bool TakeOver()
    {
        Notify(new ShowHideControlEventArgument(false));
        return Positioning.Grasp();
    }

    private void LetGo(string interaction)
    {
        Notify(new ShowHideControlEventArgument(true));
        tracking.TrackInStep(interaction);
    }

    /// <summary>
    /// Returns the distance along the view direction to the model at this pixel; if the model is not there, to its middle.
    /// </summary>
    private float DepthAt(Vector2 pixel)
    {
        var (place, ray) = (Positioning.Place, Positioning.Camera.RayThrough(pixel));
        var point = Presentation.FindBrick(ray) is { } hit ? ray.At(hit.Distance) : stepCameraData!.VisibleFitting.Center;
        return MathF.Max(Vector3.Dot(point - place.Position, place.Forward), 1);
    }

    // Gestures have no effect while the camera moves to the next step.

    private void OnSwipe(Vector2 pixel, Vector2 inches)
    {
        if (!Positioning.IsMoving) Turn(inches, pivot);
    }

    private void OnPan(Vector2 pixel, Vector2 inches)
    {
        if (stepCameraData is null || Positioning.IsMoving) return;
        var (camera, place, distance) = (Positioning.Camera, Positioning.Place, Positioning.FocusPointDistance);
        var before = camera.ScreenToWorld(new(pixel - inches * Utils.GetScreenDpi(), distance));
        MoveTo(place.Position + before - camera.ScreenToWorld(new(pixel, distance)));
    }

    private void OnPinch(Vector2 pixel, float amount)
    {
        if (stepCameraData is not { } data || Positioning.IsMoving) return;
        var (camera, place, distance) = (Positioning.Camera, Positioning.Place, Positioning.FocusPointDistance);
        var held = camera.ScreenToWorld(new(pixel, distance));
        if (Positioning.IsOrthographic())
        {
            var size = camera.HalfHeight;
            Positioning.OrthographicZoom(size - size / gestureRecognizer.PinchScale);
            MoveTo(place.Position + held - camera.ScreenToWorld(new(pixel, distance)), camera.HalfHeight / size);
            return;
        }
        // If the distance is outside the limits already, it can only change towards them.
        var wanted = Math.Clamp(distance / gestureRecognizer.PinchScale, MathF.Min(ZoomInLimit, distance),
            MathF.Max(data.MaxZoomOutDistance, distance));
        Positioning.FocusPointDistance = wanted;
        MoveTo(held + (place.Position - held) * (wanted / distance), wanted / distance);
    }

    private void Turn(Vector2 inches, Vector3? around)
    {
        if (stepCameraData is not { } data) return;
        var place = Positioning.Place;
        var up = Near.Unit(Vector3.TransformNormal(Vector3.UnitY, data.Emt));
        // If the camera is upside down, the directions are reversed.
        var upright = Vector3.Dot(place.Up, up) < 0 ? -1 : 1;
        var way = inches * (Device.IsTablet ? TabletOrbitSensitivity : PhoneOrbitSensitivity) * upright;
        var height = MathF.Asin(Math.Clamp(Vector3.Dot(place.Forward, up), -1, 1)) * Engine.Maths.Turn.ToDegrees;
        var next = Math.Clamp(height + way.Y, MathF.Min(height, -SteepestView), MathF.Max(height, SteepestView));
        Rotate(up, way.X);
        Rotate(place.Right, (height - next) * upright);
        Notify(new CameraPositionChangedByInputEventArgument());

        void Rotate(Vector3 axis, float degrees)
        {
            if (around is { } point) Positioning.RotateAroundPoint(point, axis, degrees);
            else Positioning.RotateAround(axis, degrees);
        }
    }

    /// <summary>Moves the camera, but never so far that the model's box leaves the middle part of the screen.</summary>
    /// <param name="zoom">The change of the visible size as a factor.</param>
    private void MoveTo(Vector3 position, float zoom = 1)
    {
        var (camera, place) = (Positioning.Camera, Positioning.Place);
        var box = stepCameraData!.VisibleFitting.Bounds;
        var half = camera.IsOrthographic
            ? camera.HalfHeight
            : Positioning.FocusPointDistance * MathF.Tan(camera.FieldOfView / 2 * Engine.Maths.Turn.ToRadians);
        Positioning.SetPosition(position - Excess(place.Right, half * camera.Aspect) - Excess(place.Up, half));
        pivot = Positioning.FocusPoint;
        Notify(new CameraPositionChangedByInputEventArgument());

        Vector3 Excess(Vector3 axis, float halfScreen)
        {
            // If a step starts farther out, that position is the limit.
            var (before, at) = (Vector3.Dot(place.Position - box.Center, axis), Vector3.Dot(position - box.Center, axis));
            var most = MathF.Max(Vector3.Dot(Vector3.Abs(axis), box.HalfSize) + halfScreen * MiddleOfScreen, MathF.Abs(before) * zoom);
            return axis * (at - Math.Clamp(at, -most, most));
        }
    }

    /// <summary>Waits for a possible second tap before it reacts.</summary>
    private void OnSingleTap(Vector2 pixel)
    {
        waitingTaps.RemoveAll(static tap => !tap.IsActive);
        waitingTaps.Add(Tween.Later(GestureStateMachine.DoubleTapDuration, () =>
        {
            tracking.TrackInStep(TrackingEventConstants.CUSTOM_INTERACTION_REANIMATE_BRICKS);
            ReplayBrickAnimations();
            if (canTapBricks && Presentation.FindBrick(Positioning.Camera.RayThrough(pixel)) is { } hit && !untappable.Contains(hit.Brick))
                Notify(new BrickTappedEventArgument { Brick = hit.Brick, ScreenSpacePosition = pixel });
        }).On(Presentation));
    }

    /// <summary>Resets the view with a double tap, except in steps in which bricks fly in: there taps replay the animation.</summary>
    private void OnDoubleTap(Vector2 pixel)
    {
        StopWaitingForTaps();
        if (lastBrickAnimationData is { Count: > 0 }) return;
        ResetCameraPosition(RESET_CAMERA_POSITION_ANIMATION_DURATION, null);
        Notify(TrackingEventFactory.DoubleTapInteraction());
    }

    private void StopWaitingForTaps()
    {
        foreach (var tap in waitingTaps) tap.Kill();
        waitingTaps.Clear();
    }
}
