/*
 * Checks that ShowHideAnimator ends in the state that was ordered last and calls back only for
 * orders that were carried out. Its hide sequence is an empty interval, so time alone decides how
 * far it has come, and the tests move the clock by hand.
 */
using Engine;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Tests.Agents;

public sealed class ShowHideTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly ShowHideAnimator animator = SceneObject.NewUi("Panel").Add<ShowHideAnimator>();
    private readonly List<string> ended = [];

    /// <summary>
    /// The sequence is kept after its end so that it can be played again and backwards, and paused
    /// so that it does not start by itself.
    /// </summary>
    public ShowHideTests() => animator.HideSequence = new Sequence().AppendInterval(1).Keep().Paused();

    public void Dispose() => run.Dispose();

    [Fact]
    public void A_panel_goes_and_comes_in_half_a_second()
    {
        animator.AnimateHide(() => ended.Add("hidden"));
        HandClock.Advance(0.4);
        // At 0.4 of the half second the panel still counts as showing; at 0.6 it is hidden.
        Assert.Equal((true, false), (animator.IsShowing(), animator.IsHidden()));
        HandClock.Advance(0.2);
        Assert.Equal((false, true), (animator.IsShowing(), animator.IsHidden()));
        // The panel is already hidden, yet the order is still answered, and before the show that
        // follows.
        animator.AnimateHide(() => ended.Add("still hidden"));
        animator.AnimateShow(() => ended.Add("shown"));
        HandClock.Advance(0.6);
        animator.AnimateShow(() => ended.Add("still shown"));
        Assert.Equal(["hidden", "still hidden", "shown", "still shown"], ended);
        Assert.Equal((true, false), (animator.IsShowing(), animator.IsHidden()));
    }

    [Fact]
    public void The_last_order_counts_however_fast_they_come()
    {
        animator.AnimateHide(() => ended.Add("hidden"));
        // An order that is overtaken loses its callback, so none of the three entries named hidden
        // appears in the end.
        animator.AnimateShow(() => ended.Add("shown"));
        HandClock.Advance(1);
        Assert.True(animator.IsShowing());
        animator.AnimateHide(() => ended.Add("hidden"));
        HandClock.Advance(0.2);
        animator.AnimateShow(() => ended.Add("turned round"));
        HandClock.Advance(1);
        animator.AnimateHide(() => ended.Add("hidden"));
        HandClock.Advance(0.2);
        // A duration of 0 cuts the running hide short.
        animator.AnimateShow(null, 0);
        HandClock.Advance(1);
        Assert.True(animator.IsShowing());
        animator.AnimateHide(() => ended.Add("away"), 0);
        // With a duration of 0 the hide is complete when the call returns, without a move of the
        // clock.
        Assert.True(animator.IsHidden());
        Assert.Equal(["shown", "turned round", "away"], ended);
    }
}
