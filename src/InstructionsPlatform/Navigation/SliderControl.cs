/*
 * Turns dragging into whole steps and draws the handle, the filled track and the markers to match.
 * A drag stores the finger's position, and EachFrame turns the latest one into a step, redraws and
 * raises OnProgressChanged. The owner sets the range and the step through SetSliderMaxValue and
 * SetProgressWithoutNotify, which raise no events. The field value is the current step and shown
 * is the drawn one; they differ during a glide, and StandAtValue brings them together.
 */
using System.Numerics;
using DesignSystem.Panels;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace InstructionsPlatform.Navigation;

/// <summary>
/// A track for all steps with a handle at the current one. Only dragging moves the handle; a tap on the track has no effect.
/// </summary>
public sealed partial class SliderControl : Component, ITakesPresses, ITakesDrags
{
    private const float Height = 32, PressedHeight = 40, Inset = 8, HandleSize = 56;
    private const double GlideSeconds = 0.2;
    private const string Arrows = "M16 14 L6 24 L16 34 M32 14 L42 24 L32 34";

    private static readonly Color way = Colors.Yellow500, wayBetween = Color.Hex("F9D28C");

    /// <summary>
    /// After SetSliderMaxValue, value stays between 0 and maximum. dragStart is the step at which
    /// the latest drag began.
    /// </summary>
    private int maximum, value, dragStart;
    /// <summary>
    /// The latest finger position from the left end, or null if it has been dealt with. Later moves
    /// in the same frame overwrite it.
    /// </summary>
    private float? finger;

    /// <summary>The step at which the handle is drawn; between two steps while it glides to the current one.</summary>
    private float shown;
    private Tween? gliding;

    /// <summary>Raised with the step at the handle.</summary>
    public event Action<int>? DragStarted;

    /// <summary>Raised with the step at the handle, at most once per frame.</summary>
    public event Action<int>? OnProgressChanged;
    public event Action? DragEnded;

    [field: Designed] internal StylizedPanel Frame { get; set; } = null!;
    [field: Designed] internal StylizedPanel Fill { get; set; } = null!;

    /// <summary>The part of the track between the start of the drag and the handle.</summary>
    [field: Designed] internal StylizedPanel DragFill { get; set; } = null!;
    [field: Designed] internal StylizedPanel Handle { get; set; } = null!;
    [field: Designed] internal LineIcon HandleIcon { get; set; } = null!;

    public bool IsDragged { get; private set; }
    public bool IsSliderAtTheEnd() => value == maximum;
    public int GetProgressValue() => value;

    public void SetSliderMaxValue(int maximum)
    {
        // A negative maximum counts as 0, which leaves a single step. The current step is pulled
        // into the new range.
        this.maximum = Math.Max(0, maximum);
        value = Math.Clamp(value, 0, this.maximum);
        StandAtValue();
    }

    /// <summary>Moves the handle without raising an event.</summary>
    public void SetProgressWithoutNotify(int progress)
    {
        // Steps outside the range are ignored, not clamped.
        if (progress < 0 || progress > maximum || progress == value) return;
        value = progress;
        // During a drag the handle has to stay with the finger, so it jumps instead of gliding.
        if (IsDragged || !Object.ActiveInScene)
        {
            StandAtValue();
            return;
        }
        gliding?.Kill();
        // Starts from shown, so a glide that is interrupted by a new step goes on from where the
        // handle is.
        gliding = Tween.To(() => shown, at =>
        {
            shown = at;
            ShowProgress();
        }, value, GlideSeconds).With(Ease.OutQuad).On(this);
    }

    void ITakesPresses.Pressed(Pointer pointer) => ShowPressed(true);
    void ITakesPresses.Released(Pointer pointer) => ShowPressed(false);

    void ITakesDrags.DragBegan(Pointer pointer)
    {
        // If a group above the slider is unusable, IsDragged stays false and the rest of this drag
        // is ignored.
        if (!UiGroup.AllUsable(Object)) return;
        IsDragged = true;
        // Stops a glide, so that the handle is at its step before the pointer grips it.
        StandAtValue();
        pointer.GripOn(Handle.Rect);
        dragStart = value;
        if (DragStarted is { } listeners) Guard.Run(listeners, value, this);
    }

    void ITakesDrags.Dragged(Pointer pointer)
    {
        // Subtracting the left edge makes the result a distance from the left end, the measure
        // that PlaceOf uses.
        if (IsDragged) finger = Rect.PointToLocal(new(pointer.Held, 0)).X - Rect.Min.X;
    }

    void ITakesDrags.DragEnded(Pointer pointer) => EndDrag();

    protected override void EachFrame() => FollowFinger();
    protected override void SizeChanged()
    {
        PlaceMarkers();
        ShowProgress();
    }

    /// <summary>
    /// A slider that is switched off in the middle of a drag still raises DragEnded, on which its
    /// listeners rely to leave their drag state.
    /// </summary>
    protected override void Disabled() => EndDrag();

    private void FollowFinger()
    {
        if (finger is not { } x) return;
        finger = null;
        // With a width of 432 and a maximum of 8, steps are 50 apart. A finger at 140 gives 124 /
        // 50 = 2.48 and step 2; at 145 it gives step 3. Clamping covers fingers beyond the ends.
        var step = StepWidth <= 0 ? 0 : (int)Math.Clamp(MathF.Round((x - Height / 2) / StepWidth), 0, maximum);
        if (step == value) return;
        value = step;
        // The new step is stored and drawn before the event, so a listener can correct it with
        // SetProgressWithoutNotify.
        StandAtValue();
        if (OnProgressChanged is { } listeners) Guard.Run(listeners, value, this);
    }

    private void EndDrag()
    {
        if (!IsDragged) return;
        // Applies a move that no frame has handled yet. It comes before IsDragged is cleared, so
        // the last OnProgressChanged precedes DragEnded.
        FollowFinger();
        IsDragged = false;
        ShowProgress();
        if (DragEnded is { } listeners) Guard.Run(listeners, this);
    }

    /// <summary>The distance between two steps; 0 if there is only one.</summary>
    private float StepWidth => maximum > 0 ? (Rect.Width - Height) / maximum : 0;

    /// <summary>The position of the handle's middle at a step, from the left end.</summary>
    private float PlaceOf(float step) => Height / 2 + StepWidth * step;

    private void StandAtValue()
    {
        // A glide that went on would overwrite shown in the next frame.
        gliding?.Kill();
        shown = value;
        ShowProgress();
    }

    private void ShowProgress()
    {
        var at = PlaceOf(shown);
        Handle.Rect.Position2 = new(at, 0);
        // During a drag, Fill ends at the start or the handle, whichever is further left, and
        // DragFill covers the rest. Dragging from 166 to 266 gives a Fill up to 166 and a DragFill
        // from 158 to 266; the overlap covers the rounded end.
        SpanFrom(Fill, Inset, IsDragged ? Math.Min(at, PlaceOf(dragStart)) : at);
        var between = IsDragged && dragStart != value;
        DragFill.Object.Active = between;
        if (between) SpanFrom(DragFill, Math.Min(at, PlaceOf(dragStart)) - Inset, Math.Max(at, PlaceOf(dragStart)));
        // With a maximum of 0 the slider is also at its end, but then it keeps the arrows.
        HandleIcon.Path = maximum > 0 && IsSliderAtTheEnd() ? LineIcon.Check : Arrows;
        ShowMarkersNear();
    }

    private static void SpanFrom(StylizedPanel span, float from, float to)
    {
        span.Rect.Position2 = new(from, 0);
        span.Rect.SetWidth(to - from);
    }

    private void ShowPressed(bool pressed)
    {
        // Grows the frame by 4 on each side, from 32 to 40; negative margins reach beyond the
        // parent.
        var more = pressed ? (PressedHeight - Height) / 2 : 0;
        Frame.Rect.Fill(-more, -more, -more, -more);
        Frame.SetRounding(pressed ? BorderRadius.Md : BorderRadius.Sm);
    }

    /// <summary>Creates the slider. It fills its parent, whose size the caller sets.</summary>
    internal static SliderControl Make(SceneObject parent)
    {
        var root = new SceneObject("Slider", parent);
        var frame = root.Put<StylizedPanel>("Frame", static panel =>
        {
            panel.Options = Plain(Color.White, shadow: 4) with { Rounding = Height };
            panel.Tint = Color.White;
        });
        frame.Rect.Fill();
        var track = root.Put<StylizedPanel>("Track", static panel => panel.Options = Plain(Colors.Gray100));
        track.Rect.Fill(Inset, Inset, Inset, Inset);
        // The parts are created from back to front: the span of the drag lies below Fill, and the
        // handle above the markers.
        var (between, fill) = (Span("Between", wayBetween), Span("Fill", way));
        var markers = new SceneObject("Markers", root);
        markers.Rect.Fill();
        var handle = root.Put<StylizedPanel>("Handle",
            static panel => panel.Options = Plain(Color.White, shadow: 4) with { Rounding = HandleSize });
        handle.Rect.Pin(new(0, 0.5f), Vector2.Zero, new(HandleSize));
        // With the pivot in the middle, Position2 places the handle's centre, as PlaceOf expects.
        handle.Rect.Pivot = new(0.5f);
        var icon = handle.Object.Put<LineIcon>("Icon", static icon => (icon.Path, icon.Width, icon.Tint) = (Arrows, 5, Colors.Gray1300));
        icon.Rect.ExtraSize = new(32);
        return root.Add<SliderControl>(one =>
        {
            one.Frame = frame;
            one.Fill = fill;
            one.DragFill = between;
            one.Handle = handle;
            one.HandleIcon = icon;
            one.Markers = markers;
        });

        StylizedPanel Span(string name, Color color)
        {
            var span = root.Put<StylizedPanel>(name, panel => panel.Options = Plain(color));
            span.Rect.Pin(new(0, 0.5f), Vector2.Zero, new(0, Height - 2 * Inset));
            return span;
        }

        static StylizedPanelOptions Plain(Color color, int shadow = 0) => new()
        {
            PrimaryColor = color,
            SecondaryColor = color,
            Rounding = Height - 2 * Inset,
            ShadowEnabled = shadow > 0,
            ShadowSize = new(0, Bottom: shadow, 0, 0),
        };
    }
}
