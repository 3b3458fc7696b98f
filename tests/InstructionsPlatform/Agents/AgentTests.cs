/*
 * Follows nested agents through their life: creation, events rising to the root, disposal, screen
 * turns, input, refresh rates and debug requests. The tests that need agents build a tree with
 * Make from PanelTest, which is itself the mediator at the root. Panels, their data and the root
 * write to one shared Diary, so the order of its entries shows the order of the calls. A test
 * clears the Diary after the setup when only later entries matter. Time stands still until a test
 * advances HandClock.
 */
using Engine;
using Engine.Devices;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Media;

namespace InstructionsPlatform.Tests.Agents;

public sealed class AgentTests : PanelTest
{
    [Fact]
    public void Agents_are_whole_with_all_below_them_when_the_request_returns()
    {
        // The tree is A over B and D, with C inside B.
        var panel = Make("A", new PanelOptions("B", new PanelOptions("C")), new PanelOptions("D"));
        Assert.Equal([panel], Children.GetChildren());
        // A request is passed to all agents above the sender, but not to the sender itself.
        Assert.Equal(["A heard CreateControlEventArgument", "C is made", "B is made", "D is made", "A is made"], Diary);
        // The path ends below the topmost object, which has no parent and so is left out by
        // PathOf.
        Assert.Equal(["A", "B", "C"], PathOf(panel.Inside[0].Inside[0]));
        Diary.Clear();
        // Panel.Notify records the event and then hands it to its base, which passes it up. The
        // root records it too, as it is not a request for creation.
        panel.Inside[0].Inside[0].Notify(new Called());
        Assert.Equal(["C heard Called", "B heard Called", "A heard Called", "root heard Called"], Diary);
    }

    [Fact]
    public void Agents_end_from_above_and_go_from_below()
    {
        var panel = Make("A", new PanelOptions("B"), new PanelOptions("C"));
        Diary.Clear();
        panel.Dispose();
        // A second disposal must change nothing, so each entry below is expected only once.
        panel.Dispose();
        // A parent's OnDispose runs first, then each child is ended completely, and only then do
        // the parent's own presentation and data go.
        Assert.Equal(["A ends", "B ends", "B is gone", "B has no data", "C ends", "C is gone", "C has no data", "A is gone",
            "A has no data"], Diary);
        Assert.False(Rates.NeedsHighRefreshRate(HighRefreshRateType.All));
        // With no panel left to sort, the highest order is an error and not 0.
        Assert.Throws<InvalidOperationException>(() => Order.MaxSortingOrder);
        // The disposed panel may still write its own entry, because Panel.Notify does so before it
        // calls its base. What counts is that the event no longer reaches the root.
        panel.Notify(new Called());
        Assert.DoesNotContain("root heard Called", Diary);
        HandClock.Advance(0.1);
        Assert.False(panel.Presentation.Exists());
    }

    [Fact]
    public void Requests_without_a_factory_fail_with_a_reason()
    {
        // PanelAgent serves IPanel together with PanelOptions. A request without options is of
        // another generic type, so no agent answers it.
        var unknown = Assert.Throws<ArgumentOutOfRangeException>(() => Children.Create<IPanel>(null, Canvas.Rect));
        Assert.StartsWith("Received unexpected create control event of type: InstructionsPlatform.Agents.CreateControlEventArgument`1[",
            unknown.Message);
        Assert.Equal("Type of String not found in the container",
            Assert.Throws<InvalidOperationException>(() => Services.Get<string>()).Message);
        // The log must listen before the second binding, which replaces the first one and gives
        // the warning.
        using var log = new HeardLog();
        Services.Bind("a");
        Services.Bind("b");
        Assert.Equal("b", Services.Get<string>());
        Assert.Equal(["WARN Type of String already exists in the container and will be overwritten"], log.Lines);
    }

    [Fact]
    public void A_presentation_without_a_template_of_natural_scale_uses_the_common_one()
    {
        var presentations = new PresentationFactory(Order, Rates, new SilentTexts(), defaultParent: Canvas.Rect);
        Assert.NotNull(presentations.Create<VideoPlayerPresentation>(useNaturalScale: true));
    }

    [Fact]
    public void A_turn_of_the_screen_lays_everything_out_once()
    {
        Make("A");
        HandClock.Advance(0.1);
        Device.Orientation = Orientation.LandscapeRight;
        HandClock.Advance(0.1);
        // The first layout belongs to the creation, which leaves one for the turn.
        Assert.Equal(["A is made", "A lays itself out", "A lays itself out"], Diary);
    }

    [Fact]
    public void Input_is_switched_off_for_one_panel_alone()
    {
        var (one, other) = (Make("A"), Make("B"));
        one.Presentation.DisableInput();
        // PanelTemplate gives each panel a canvas of its own, so input can be switched off for one
        // and stay on for the other.
        Assert.Equal((false, true), (one.Presentation.Get<global::Engine.Layout.Canvas>()!.CatchesTouches,
            other.Presentation.Get<global::Engine.Layout.Canvas>()!.CatchesTouches));
    }

    [Fact]
    public void Refresh_requests_add_up_and_their_end_is_still_shown()
    {
        var panel = Make("A").Presentation;
        var one = panel.BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        var other = panel.BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        one.Dispose();
        // Ending a request twice must count once, or it would take the other panel request of the
        // same type with it.
        one.Dispose();
        Assert.True(Rates.NeedsHighRefreshRate(HighRefreshRateType.TwoDimensional));
        Assert.False(Rates.NeedsHighRefreshRate(HighRefreshRateType.ThreeDimensional));
        other.Dispose();
        Assert.Equal(HighRefreshRateType.None, panel.GetHighRefreshRateType());
        // The panel asks for nothing any more, yet the manager says yes once more so that the last
        // change is shown. Asking uses this up, so the same question gives another answer on the
        // next line.
        Assert.True(Rates.NeedsHighRefreshRate(HighRefreshRateType.TwoDimensional));
        Assert.False(Rates.NeedsHighRefreshRate(HighRefreshRateType.TwoDimensional));
        // A trigger has no end to dispose: it is good for one positive answer.
        panel.TriggerHighRefreshRate(HighRefreshRateType.ThreeDimensional);
        Assert.True(Rates.NeedsHighRefreshRate(HighRefreshRateType.ThreeDimensional));
        Assert.False(Rates.NeedsHighRefreshRate(HighRefreshRateType.ThreeDimensional));
    }

    [Fact]
    public void Tests_find_and_drive_the_agents()
    {
        var panel = Make("A", new PanelOptions("B"), new PanelOptions("C"));
        var (hidden, shown) = (panel.Inside[0], panel.Inside[1]);
        // Immediate matters here, as Panel.Hide only writes to the Diary while HideImmediate makes
        // the object inactive.
        Assert.NotNull(hidden.HandleDebugRequest(new DebugRequestControlSetState { Type = typeof(Panel), Immediate = true }));
        // With a parent type given, A is passed over and B is the first match. B is hidden, so its
        // status is false, while the request for an active instance below skips it and finds C.
        Assert.False(Ask<bool>(new DebugRequestControlStatus { Type = typeof(Panel), ParentType = typeof(Panel) }));
        // The open generic type matches Panel through its base class.
        Assert.Same(shown, Ask<IControl>(new DebugRequestControlActiveInstance { Type = typeof(Control<,>), ParentType = typeof(Panel) }));
        Assert.Same(panel.Presentation, Ask<Presentation>(new DebugRequestPresentationActiveInstance { Type = typeof(Panel) }));
        Assert.Null(Children.HandleDebugRequest(new DebugRequestControlStatus { Type = typeof(IPanel) }));
        Diary.Clear();
        Children.HandleDebugRequest(new DebugRequestControlSendEventArgument
        {
            Type = typeof(Panel),
            ParentType = typeof(Panel),
            EventArgument = new Called(),
        });
        // Events go to the first match even when it is hidden: B hears this one and passes it up.
        Assert.Equal(["B heard Called", "A heard Called", "root heard Called"], Diary);

        // IsType accepts the exact type only, so T must be the type the response was made with,
        // such as IControl, and not the Panel that it holds.
        T? Ask<T>(DebugRequest request) => Assert.IsType<DebugRequestResponse<T>>(Children.HandleDebugRequest(request)).Result;
    }

    /// <summary>
    /// Walks from the panel's object up through its parents, putting each name in front, so the
    /// list reads from the outermost panel inwards.
    /// </summary>
    private static List<string> PathOf(Panel panel)
    {
        var path = new List<string>();
        for (var at = panel.Presentation.Object; at.Parent is not null; at = at.Parent) path.Insert(0, at.Name);
        return path;
    }
}
