/*
 * Follows TimelinePlayer through a timeline of four steps, a to d, by means of a diary. The
 * player's two events and the Way transitions write to the same list, so its order shows how step
 * changes and transitions interlock. Heard reads and empties it, so each assertion covers what
 * happened since the last call.
 */
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.Tests.StepChanges;

public sealed class PlayerTests
{
    private readonly List<string> diary = [];
    private readonly InstructionsTimeline timeline =
        new([.. "abcd".Select(name => new CustomBiStep(new CustomViewInfo()) { Name = $"{name}" })], isShallow: false);
    private readonly TimelinePlayer player;

    public PlayerTests()
    {
        player = new(timeline);
        player.BeforeStepChange += step => diary.Add($"leaves {step.Name}");
        player.StepChanged += step => diary.Add($"enters {step.Name}");
    }

    [Fact]
    public void One_transition_ends_before_the_next_step_is_told_of()
    {
        Start("1");
        Assert.Equal("enters a, execute 1", Heard());
        player.OnNextStep();
        Assert.Equal("complete 1, cleanup 1, leaves a", Heard());
        // Transition 2 is already completed, so going back neither completes it again nor cleans
        // it up yet; its cleanup comes with the start of 3.
        Start("2").Complete();
        player.OnPreviousStep();
        Assert.Equal("enters b, execute 2, complete 2", Heard());
        Start("3");
        // Starting 4 ends 3 first. The step is still a, so it is not entered again.
        Start("4");
        player.Cleanup();
        player.Cleanup();
        Assert.Equal("cleanup 2, enters a, execute 3, complete 3, cleanup 3, execute 4, complete 4, cleanup 4", Heard());

        player.OnStepRequest(3);
        Start("5");
        // There is no step after d: transition 5 ends and d is left, but no step is entered before
        // 6.
        player.OnNextStep();
        Start("6");
        Assert.Equal("enters d, execute 5, complete 5, cleanup 5, leaves d, execute 6", Heard());
    }

    [Fact]
    public void A_change_requested_during_another_one_comes_after_it()
    {
        // Transition 1 is completed inside the change below, so this request waits until that
        // change has moved on and started 2.
        Start("1").OnComplete += _ => player.Change(() =>
        {
            player.OnNextStep();
            Start("3");
        });
        Heard();
        player.Change(() =>
        {
            player.OnNextStep();
            Start("2");
        });
        Assert.Equal("complete 1, cleanup 1, leaves a, enters b, execute 2, complete 2, cleanup 2, leaves b, enters c, execute 3", Heard());
        Assert.Equal("c", timeline.GetCurrentStep()?.Name);
    }

    [Fact]
    public void A_transition_that_fails_does_not_stop_the_builder()
    {
        Start("1").OnComplete += _ => throw new InvalidOperationException();
        // The exception reaches the caller, but the player drops the failed transition and can
        // take further changes.
        Assert.Throws<InvalidOperationException>(() => player.Change(player.OnNextStep));
        Assert.Equal((null, false), (player.CurrentTransition, player.IsEnding));
        Heard();
        player.Change(() => Start("2"));
        Assert.Equal("execute 2", Heard());
    }

    private Way Start(string name)
    {
        var way = new Way(name, diary);
        player.StartTransition(way);
        return way;
    }

    private string Heard()
    {
        var heard = string.Join(", ", diary);
        diary.Clear();
        return heard;
    }

    private sealed class Way(string name, List<string> diary) : ITransition
    {
        public event Action<ITransition>? OnComplete;
        public bool IsCompleted { get; private set; }
        public void Execute() => diary.Add($"execute {name}");
        public void Cleanup() => diary.Add($"cleanup {name}");

        public void Complete()
        {
            // Set before the event, so that its handlers find the transition completed.
            IsCompleted = true;
            diary.Add($"complete {name}");
            OnComplete?.Invoke(this);
        }
    }
}
