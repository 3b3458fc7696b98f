using Engine;
using Engine.Time;
using InstructionsPlatform.Experience;
using ModelToolkit.Ostrel;

namespace InstructionsPlatform.Tests.Experience;

/// <summary>A host that embeds the instructions prepares visits itself.</summary>
public sealed class PreparationTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly List<bool> answers = [];

    public void Dispose() => run.Dispose();

    private sealed class Visit() : BaseZorvManager(new(), new(), new ZorvOstrelService(1, new NoContentKeys()))
    {
        public Queue<TaskCompletionSource> Preparations { get; } = [];
        public int CleanUps { get; private set; }

        protected override IBaseZorvExperience GenerateExperience() => throw new NotSupportedException();

        protected override Task InitializeManagerAsync(CancellationToken token)
        {
            Preparations.Enqueue(new());
            return Preparations.Last().Task;
        }

        protected override Task CleanupManagerAsync()
        {
            CleanUps++;
            return Task.CompletedTask;
        }
    }

    [Fact]
    public void A_visit_is_prepared_once_at_a_time_and_again_after_a_failure()
    {
        var visit = new Visit();
        var first = visit.RequestManagerInitialize(default, answers.Add);
        var second = visit.RequestManagerInitialize(default, answers.Add);
        visit.Preparations.Dequeue().SetException(new IOException());
        HandClock.Advance(HandClock.FrameTime);
        Assert.Empty(visit.Preparations);
        Assert.Equal([false, true], answers.Order()); // the second request only waits for the first
        Assert.True(first.IsFaulted && second.IsCompletedSuccessfully);
        Assert.Single(LoggedErrors.Take());

        var third = visit.RequestManagerInitialize(default, answers.Add);
        Assert.Single(visit.Preparations).SetResult();
        HandClock.Advance(HandClock.FrameTime);
        Assert.True(third.IsCompletedSuccessfully && answers[^1]);
        visit.RequestCleanupManager(answers.Add).Unawaited();
        Assert.Equal((1, 4), (visit.CleanUps, answers.Count));
    }
}
