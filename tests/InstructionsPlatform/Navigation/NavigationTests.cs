/*
 * Tests the controls for moving between steps: the bar with its slider and two buttons, the bag
 * markers on the slider, the camera button, the touch counter and the hint about turning the
 * model. Controls are created under the shared canvas and worked by simulated fingers and keys.
 * What they report ends up as names in the Diary, and Heard returns what has been added since it
 * was last asked. Time moves only through Wait and the hand clock, so a test can look at one frame
 * or at the middle of an animation.
 */
using System.Numerics;
using DesignSystem.Widgets;
using Engine.Controls;
using Engine.Input;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Tests.Chrome;
using InstructionsPlatform.Utilities;

namespace InstructionsPlatform.Tests.Navigation;

public sealed class NavigationTests : ChromeTest
{
    private readonly List<int> dragged = [];

    /// <summary>
    /// Searched for on each use, so a bar must have been created before.
    /// </summary>
    private StepNavigationPresentation View => Canvas.Object.FindBelow<StepNavigationPresentation>()!;
    private SliderControl Slider => View.Slider;

    /// <summary>
    /// Waits after the setup, so the tests start with a bar that has finished coming in.
    /// </summary>
    private IStepNavigationControl Bar(bool canSlideForward = true, int at = 5, int last = 20)
    {
        var bar = Children.Create<IStepNavigationControl, CreateStepNavigationOptions>(new(canSlideForward, ProgressVisuals.ProgressSlider),
            null, Canvas.Rect);
        bar.Setup(at, last, -1, false);
        Wait();
        return bar;
    }

    /// <summary>
    /// Takes the handle where the slider's value says it is, then gives each move a frame of its
    /// own and notes the value reached. Without those frames several moves would be handled as one.
    /// The finger is lifted at the last step.
    /// </summary>
    private void Drag(params int[] steps)
    {
        Hand.Press(PlaceOf(Slider.GetProgressValue()));
        foreach (var step in steps)
        {
            Hand.Move(PlaceOf(step));
            HandClock.Advance(HandClock.FrameTime);
            dragged.Add(Slider.GetProgressValue());
        }
        Hand.Release(PlaceOf(steps[^1]));
        HandClock.Advance(HandClock.FrameTime);
    }

    /// <summary>
    /// Assumes a slider of 20 steps with 16 units left free at both ends. Step 5 is therefore a
    /// quarter of the way along the remaining width. The result is in world coordinates, which the
    /// hand needs.
    /// </summary>
    private Vector2 PlaceOf(int step)
    {
        var rect = Slider.Rect;
        var point = rect.PointToWorld(new(rect.Min.X + 16 + (rect.Width - 32) * step / 20, 0, 0));
        return new(point.X, point.Y);
    }

    [Fact]
    public void The_slider_tells_of_each_step_once_and_only_of_the_last_one_in_a_frame()
    {
        Bar();
        Hand.Tap(PlaceOf(15)); // a touch is no drag
        Assert.Equal((5, ""), (Slider.GetProgressValue(), Heard()));
        // The second move to 8 changes nothing, so three moves give only two sounds and two drag
        // events. The release is reported once, at the end.
        Drag(8, 8, 20);
        Assert.Equal([8, 8, 20], dragged);
        Assert.Equal(
            "timelineSound SliderDragEventArgument timelineSound SliderDragEventArgument "
            + "SliderReleaseEventArgument TrackingCustomEventArgument", Heard());
        Hand.Press(PlaceOf(20));
        // All four moves fall into one frame, so together they cause one sound and one drag event.
        foreach (var step in new[] { 15, 9, 3, 0 }) Hand.Move(PlaceOf(step));
        Hand.Release(PlaceOf(2));
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal("timelineSound SliderDragEventArgument SliderReleaseEventArgument TrackingCustomEventArgument", Heard());
    }

    [Fact]
    public void Restricted_builders_can_only_go_to_steps_that_they_have_seen()
    {
        var bar = Bar(canSlideForward: false);
        Drag(12);
        bar.SetSliderIndex(8);
        // The limit is the furthest step seen, not the current one: after going back to 3 the
        // finger can still pull the handle to 8, but not to 12.
        Drag(12, 3, 12);
        Assert.Equal([5, 8, 3, 8], dragged);
        // Indices before the first and after the last step are ignored and do not get clamped to
        // the ends.
        foreach (var outside in new[] { -1, 21 }) bar.SetSliderIndex(outside);
        Assert.Equal(8, Slider.GetProgressValue());
    }

    [Fact]
    public void The_handle_glides_to_its_step_unless_a_finger_takes_it()
    {
        var bar = Bar();
        bar.SetSliderIndex(10);
        HandClock.Advance(0.1);
        Assert.InRange(Handle(), PlaceOf(5).X + 1, PlaceOf(10).X - 1);
        Wait();
        Assert.Equal(PlaceOf(10).X, Handle(), 0.5f);
        bar.SetSliderIndex(5);
        // The finger takes the handle while it is still gliding to 5. It must then stay at 8 and
        // not be drawn on by the older movement.
        Drag(8);
        Wait();
        Assert.Equal(PlaceOf(8).X, Handle(), 0.5f);

        float Handle() => Hand.Middle(Slider.Handle.Rect).X;
    }

    [Fact]
    public void Keys_and_fingers_press_the_same_buttons_but_none_that_has_just_begun_to_come()
    {
        var bar = Bar(at: 0);
        // At step 0 there is no step before, so this key leaves no trace. The two events heard
        // below come from the right key and from the tap.
        Hand.Strike((int)Key.Left);
        Hand.Strike((int)Key.Right);
        Hand.Tap(View.NextButton.Rect);
        Assert.Equal("nextButtonSound NextButtonClickedEventArgument nextButtonSound NextButtonClickedEventArgument", Heard());
        bar.SetSliderIndex(1);
        Hand.Strike((int)Key.Left);
        Assert.Equal("backButtonSound BackButtonClickedEventArgument", Heard());

        bar.Hide();
        Wait();
        bar.Show();
        // After 0.2 s the button is still too faint to be pressed, and after 0.5 s it takes the
        // tap.
        HandClock.Advance(0.2);
        Hand.Tap(View.NextButton.Rect);
        Assert.Equal("", Heard());
        HandClock.Advance(0.3); // it still moves, but looks ready
        Hand.Tap(View.NextButton.Rect);
        Assert.Equal("nextButtonSound NextButtonClickedEventArgument", Heard());
        Wait();
        bar.Hide();
        bar.Show(); // hiding and showing within one frame is not visible, so nothing is animated
        HandClock.Advance(HandClock.FrameTime);
        Assert.False(View.NextButton.Get<ElementShowHideTween>()!.IsAnimating);
        bar.DisableInput();
        Hand.Strike((int)Key.Right);
        Assert.Equal("", Heard());
    }

    [Fact]
    public void Borrowed_buttons_come_back_in_the_state_that_they_would_have_had()
    {
        var bar = Bar();
        // Two borrowers hold the bar at once. What they name is hidden, one the slider and the
        // other the previous button, and the next button calls the handler of the later one.
        // Asking for the slider meanwhile does not bring it back.
        var first = bar.Take(new() { Slider = true, OnNext = () => Diary.Add("first") });
        var second = bar.Take(new() { Previous = true, OnNext = () => Diary.Add("second") });
        bar.SetSliderVisibility(true);
        Wait();
        Assert.Equal((false, false, true), Visible());
        Hand.Tap(View.NextButton.Rect);
        first.Dispose();
        // Giving back twice must not end the second loan, so the next tap still reaches "second".
        first.Dispose();
        Hand.Tap(View.NextButton.Rect);
        // Asked for during the loan and obeyed after it: the slider stays away while the previous
        // button returns. The handle of the second loan is disposed of after TakeBack and must
        // change nothing more.
        bar.SetSliderVisibility(false);
        bar.TakeBack();
        second.Dispose();
        Wait();
        Assert.Equal((false, true, true), Visible());
        Hand.Tap(View.NextButton.Rect);
        Assert.Equal("nextButtonSound second nextButtonSound second nextButtonSound NextButtonClickedEventArgument", Heard());

        (bool, bool, bool) Visible() => (IsVisible(Slider), IsVisible(View.PreviousButton), IsVisible(View.NextButton));
        static bool IsVisible(Engine.Objects.Component part) => part.Get<Engine.Layout.UiGroup>() is { Opacity: 1, Usable: true };
    }

    [Fact]
    public void The_slider_stays_as_long_as_a_finger_holds_it()
    {
        var bar = Bar();
        Hand.Press(PlaceOf(5));
        Hand.Move(PlaceOf(9));
        HandClock.Advance(HandClock.FrameTime);
        bar.SetSliderVisibility(false);
        Wait();
        // The wish to hide is kept while the finger is down and carried out after the release.
        Assert.True(Slider.Get<ElementShowHideTween>()!.IsVisible);
        Hand.Release(PlaceOf(9));
        Wait();
        Assert.Equal(0, Slider.Get<Engine.Layout.UiGroup>()!.Opacity);
        Assert.False(Rates.GetAllHighRefreshRatePresentations().Any());
    }

    [Fact]
    public void The_slider_lies_between_the_buttons_from_the_first_picture_on()
    {
        var bar = Children.Create<IStepNavigationControl, CreateStepNavigationOptions>(new(true, ProgressVisuals.ProgressSlider), null,
            Canvas.Rect);
        // Measured without any waiting, since the layout must be right before the first frame has
        // passed.
        var (previous, slider, next) = (Edges(View.PreviousButton), Edges(Slider), Edges(View.NextButton));
        Assert.True(previous.Right < slider.Left && slider.Right < next.Left, $"{previous} {slider} {next}");
        bar.SetSliderVisibility(false); // a visit that begins with a film does not show it first
        Assert.Equal(0, Slider.Get<Engine.Layout.UiGroup>()!.Opacity);

        static (float Left, float Right) Edges(Component part)
        {
            var (low, size) = part.Rect.GetScreenCoordinates();
            return (low.X, low.X + size.X);
        }
    }

    [Fact]
    public void A_path_of_one_step_has_a_slider_too()
    {
        // The first and the last step are both 0, so a position worked out as a share of the path
        // would divide by zero. The handle must still have a finite place.
        Bar(at: 0, last: 0);
        Drag(12);
        Assert.Equal([0], dragged);
        Assert.True(float.IsFinite(Slider.Handle.Rect.Position2.X));
    }

    [Theory]
    [InlineData(0, 2)]
    [InlineData(9, 11, 12)]
    [InlineData(17, 19, 20)]
    public void Bags_close_together_stand_side_by_side_and_beside_the_buttons(params int[] steps)
    {
        Bar(at: steps[0]);
        Slider.ShowBags([.. steps.Select(static (step, index) => (step, index + 1))]);
        Wait();
        var places = new List<float>();
        foreach (var bag in Slider.Markers.Child("Bags")!.Children) places.Add(bag.Rect.Position2.X);
        // Sorted by place, so that neighbours can be compared. They must be more than 39 units
        // apart, although the steps themselves lie much closer, and the outer ones must stay 16
        // units inside the slider.
        places.Sort();
        Assert.Equal(steps.Length, places.Count);
        Assert.InRange(places[0], 16, Slider.Rect.Width);
        Assert.InRange(places[^1], 0, Slider.Rect.Width - 16);
        Assert.All(places.Zip(places.Skip(1)), static pair => Assert.True(pair.Second - pair.First > 39));
    }

    [Fact]
    public void Many_bags_at_one_place_are_a_stack_of_three_with_one_label()
    {
        Bar(at: 3);
        Slider.ShowBags([(2, 4), (3, 5), (4, 6), (5, 7), (6, 8)]);
        Wait();
        CheckStack(Slider.Markers.Child("Bags")!, "4-8");
        Slider.ShowGroupedBags([1, 2, 3, 4, 5, 6]);
        Wait(3);
        CheckStack(Slider.Markers.Child("Grouped")!, "1-6");

        static void CheckStack(SceneObject bags, string label)
        {
            var stack = bags.AllBelow<BagBadge>();
            var front = stack[^1].Rect.Position2.X;
            // The last badge is the front one and carries the label. The two behind it are shifted
            // by 8 and 16 units and have no text.
            Assert.Equal([front + 16, front + 8, front], stack.Select(static bag => bag.Rect.Position2.X));
            Assert.Equal(["", "", label], stack.Select(static bag => bag.Object.FindBelow<Label>()!.Text));
            // The remainder brings angles into the range from -180 to 180, so 353.5 reads as -6.5.
            // Neighbouring badges differ by 6 degrees.
            Assert.Equal([-6.5, -0.5, 5.5], stack.Select(static bag =>
                Math.Round(Math.IEEERemainder(Turn.ToAngles(bag.Rect.LocalRotation).Z, 360), 2)));
        }
    }

    /// <summary>
    /// Bags 1 to 4 keep a marker each, while the five from 7 to 11 share one.
    /// </summary>
    [Theory]
    [InlineData(new[] { 1, 2, 3, 4, 7, 8, 9, 10, 11, 15 }, "1 2 3 4 7-11 15")]
    [InlineData(new int[0], "")]
    public void Long_runs_of_bags_share_one_marker(int[] bags, string expected) =>
        Assert.Equal(expected, string.Join(' ',
            SliderControl.RunsOf(bags).Select(static run => run.First == run.Last ? $"{run.First}" : $"{run.First}-{run.Last}")));

    [Fact]
    public void The_camera_button_comes_once_and_takes_no_touch_when_it_is_away()
    {
        var reset = Children.Create<IResetCameraControl>(null, Canvas.Rect);
        var button = Canvas.Object.FindBelow<ResetCameraPresentation>()!.ResetButton.Rect;
        Hand.Tap(button);
        reset.Show();
        Wait();
        Hand.Tap(button);
        Assert.Equal("buttonSound ResetCameraButtonClickedEventArgument", Heard());
        // The last call wins: after hiding, showing and hiding without a pause the button must be
        // away and deaf to taps.
        reset.Hide();
        reset.Show();
        reset.Hide();
        Wait();
        Hand.Tap(button);
        Assert.Equal("", Heard());
    }

    [Fact]
    public void Touches_outside_all_controls_are_counted()
    {
        var touches = Children.Create<ITrackingTouchEventsControl>(null, Canvas.Rect);
        touches.ReceivedInput += () => Diary.Add("touched");
        Wait();
        Hand.Tap(new Vector2(300, 300));
        Hand.Drag(new(300, 300), new(400, 300));
        Assert.Equal((1, 1, "touched touched"), (touches.GetNumberOfTaps(), touches.GetNumberOfSwipes(), Heard()));
        // Restarting sets both counts back to zero, and once the control is hidden a further tap
        // is not counted.
        touches.RestartTrackingEvents();
        touches.Hide();
        Hand.Tap(new Vector2(300, 300));
        Assert.Equal((0, 0), (touches.GetNumberOfTaps(), touches.GetNumberOfSwipes()));
    }

    [Fact]
    public void The_hint_about_turning_the_model_is_shown_once_after_a_pause()
    {
        var canShow = false;
        var hint = Children.Create<IZoomPanRotateTutorialControl, ZoomPanRotateTutorialCreateOptions>(new(() => canShow), null,
            Canvas.Rect);
        hint.StartShowTimer();
        HandClock.Advance(310);
        Touch();
        // The touch starts the pause anew. The hint is not yet there 48 s after it but is there
        // after 52 s, so it does not appear the moment that canShow turns true.
        HandClock.Advance(26); // the hint cannot be shown over a film
        Assert.False(hint.IsShowing());
        canShow = true;
        HandClock.Advance(22);
        Assert.False(hint.IsShowing());
        HandClock.Advance(4);
        Assert.True(hint.IsShowing());
        Touch();
        // Having been shown once, the hint stays away even after ten more minutes.
        HandClock.Advance(600);
        Assert.False(hint.IsShowing());

        static void Touch()
        {
            Hand.Press(Vector2.One);
            HandClock.Advance(0.1);
            Hand.Release(Vector2.One);
        }
    }
}
