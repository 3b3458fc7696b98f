using System.Collections;
using Engine.Time;
using ModelToolkit.Assets;

namespace ModelToolkit.Tests.Assets;

public sealed class OperatorTests : ContentTest
{
    /// <summary>An asset whose loading ends when the test says so.</summary>
    private sealed class Work(string name = "") : Asset(new() { ID = name })
    {
        public EntityStatus? Outcome { get; set; }
        public bool HasStarted { get; private set; }

        public override IEnumerator Process(EntityResultHandler? resultCallback)
        {
            HasStarted = true;
            EntityStatus = EntityStatus.Progress;
            while (Outcome is null && EntityStatus == EntityStatus.Progress) yield return null;
            if (EntityStatus != EntityStatus.Progress) yield break;
            EntityStatus = Outcome!.Value;
            resultCallback?.Invoke(EntityStatus, this);
            var callback = FinishedCallback;
            FinishedCallback = null;
            callback?.Invoke(EntityStatus, this);
        }

        public override float Progress() => IsComplete() ? 1 : 0.5f;
        public override void UnloadResources() => EntityStatus = EntityStatus.Init;
        protected override void CreateRequest(string url) { }
        protected override bool OnFinishedSuccessful() => true;
        protected override byte[]? GetPostData() => null;
    }

    private sealed class Draft(Entity[] recipe, Entity[] parts, List<string> log) : CompoundEntity(interruptOnFail: true)
    {
        /// <summary>Whether the recipe is read beside the main thread.</summary>
        public bool IsLong { get; init; }

        public override float Progress() => RequestOperator.GetNormalizedEntityProgress(GetAllSubEntities());
        protected override Action? PrepareRecipe() => IsLong ? static () => { } : null;
        protected override void PopulateBaseEntities()
        {
            log.Add("recipe");
            baseEntities = recipe;
        }
        protected override void ReadRecipe()
        {
            log.Add("read");
            if (recipe is [{ Optional: true }]) throw new FormatException("The recipe is damaged.");
        }
        protected override void PopulateDataEntities()
        {
            log.Add("parts");
            dataEntities = parts;
        }
        protected override void OnComplete() => log.Add("done");
    }

    private static void Frame() => HandClock.Advance(HandClock.FrameTime);

    private static Work[] Works(int count) => [.. Enumerable.Range(0, count).Select(i => new Work($"{i}"))];

    [Fact]
    public void Six_entities_load_at_once_and_lower_tiers_wait()
    {
        var works = Works(7);
        foreach (var work in works) Operator.ScheduleSingle(work, null, 1);
        var later = new Work();
        Operator.ScheduleSingle(later, null, 2);
        Frame();
        Assert.Equal(6, works.Count(work => work.HasStarted));
        works[0].Outcome = EntityStatus.Complete;
        Frame();
        Assert.All(works, work => Assert.True(work.HasStarted));
        foreach (var work in works) work.Outcome = EntityStatus.FailedData;
        Assert.False(later.HasStarted);
        Frame();
        Frame();
        Assert.True(later.HasStarted);

        Assert.Throws<KeyNotFoundException>(() => Operator.ScheduleSingle(new Work(), null, 9));
    }

    [Fact]
    public void Callers_are_told_once_each_and_may_schedule_again_from_there()
    {
        var work = new Work();
        var calls = new List<string>();
        Operator.ScheduleSingle(work, (status, _) =>
        {
            calls.Add($"first {status}");
            if (calls.Count == 1) Operator.ScheduleSingle(work, (again, _) => calls.Add($"again {again}"), 1);
        }, 1);
        Operator.ScheduleSingle(work, (status, _) => calls.Add($"second {status}"), 1);
        Frame();
        Operator.StopSingleAsset(work);
        Assert.Equal(["first Cancelled", "second Cancelled"], calls);
        work.Outcome = EntityStatus.Complete;
        Frame();
        Frame();
        Assert.Equal(["first Cancelled", "second Cancelled", "again Complete"], calls);
        Operator.ScheduleSingle(work, (status, _) => calls.Add($"at once {status}"), 1);
        Assert.Equal("at once Complete", calls[^1]);
    }

    [Fact]
    public void A_batch_counts_failures_that_matter()
    {
        EntityStatus? ended = null;
        var good = new Work { Outcome = EntityStatus.Complete };
        var bad = new Work { Outcome = EntityStatus.FailedNetwork, Optional = true };
        var open = new Work();
        Operator.ScheduleMany([good, null, bad], null, 1, status => ended = status, stopAllOnFail: true);
        Frame();
        Assert.Equal(EntityStatus.Complete, ended);
        Assert.Equal(0.75f, RequestOperator.GetNormalizedEntityProgress([good, open, bad]));

        (ended, bad) = (null, new Work { Outcome = EntityStatus.FailedNetwork });
        Operator.ScheduleMany([open, bad, new Work()], null, 1, status => ended = status, stopAllOnFail: true);
        Frame();
        Assert.Equal((EntityStatus.FailedNetwork, EntityStatus.Cancelled), (ended, open.EntityStatus));

        foreach (var entities in (Entity?[]?[])[[], [null]])
        {
            ended = null;
            Operator.ScheduleMany(entities, null, 1, status => ended = status, false);
            Assert.Equal(EntityStatus.Complete, ended);
        }
        Operator.ScheduleMany(null, null, 1, status => ended = status, false);
        Assert.Equal(EntityStatus.FailedData, ended);
    }

    [Fact]
    public void A_compound_entity_repeats_only_the_stage_that_failed()
    {
        var log = new List<string>();
        var (recipe, part) = (new Work(), new Work());
        var draft = new Draft([recipe], [part], log);

        recipe.Outcome = EntityStatus.FailedData;
        Assert.Equal(EntityStatus.FailedData | EntityStatus.Init, Load(draft));
        recipe.Outcome = EntityStatus.Complete;
        part.Outcome = EntityStatus.FailedNetwork;
        Assert.Equal(EntityStatus.FailedNetwork | EntityStatus.Partial, Load(draft));
        part.Outcome = EntityStatus.Complete;
        Assert.Equal(EntityStatus.Complete, Load(draft));
        Assert.Equal(["recipe", "recipe", "read", "parts", "done"], log);

        log.Clear();
        var empty = new Draft([], [], log);
        Assert.Equal(EntityStatus.Complete, Load(empty));
        Assert.Equal(["recipe", "read", "parts", "done"], log);

        var damaged = new Draft([new Work { Outcome = EntityStatus.Complete, Optional = true }], [], log);
        Assert.Equal(EntityStatus.FailedData | EntityStatus.Init, Load(damaged));
        Assert.Contains("The recipe is damaged.", Assert.Single(LoggedErrors.Take()).Text);
    }

    [Fact]
    public void A_recipe_that_is_being_read_leads_nowhere_if_it_is_stopped_unless_somebody_asks_again()
    {
        var ends = new List<string>();
        var part = new Work { Outcome = EntityStatus.Complete };
        var draft = new Draft([], [part], []) { IsLong = true };
        Ask("first");
        Operator.StopDownloads();
        Assert.Equal(["first Cancelled"], ends);
        HandClock.Advance(1);
        Assert.Equal((EntityStatus.Cancelled | EntityStatus.Init, false), (draft.EntityStatus, part.HasStarted));

        Ask("second");
        Operator.StopDownloads();
        Ask("third");
        Operator.StopDownloads();
        Ask("fourth");
        Ask("fifth");
        HandClock.Advance(1);
        Assert.Equal(["first Cancelled", "second Cancelled", "third Cancelled", "fourth Complete", "fifth Complete"], ends);

        void Ask(string who)
        {
            Operator.ScheduleSingle(draft, (status, _) => ends.Add($"{who} {status}"), 1);
            if (draft.IsScheduled()) Frame();
        }
    }

    [Fact]
    public void A_batch_that_has_failed_can_be_tried_again_at_once()
    {
        var works = Works(2);
        works[0].Optional = true;
        works[0].Outcome = works[1].Outcome = EntityStatus.FailedNetwork;
        var ends = new List<EntityStatus>();
        Operator.ScheduleMany(works, null, 1, status =>
        {
            ends.Add(status);
            foreach (var work in works) work.Outcome = EntityStatus.Complete;
            Operator.ScheduleMany(works, null, 1, ends.Add, stopAllOnFail: true);
        }, stopAllOnFail: true);
        HandClock.Advance(1);
        Assert.Equal([EntityStatus.FailedNetwork, EntityStatus.Complete], ends);
    }

    [Fact]
    public void Awaited_loadings_fail_and_are_cancelled_as_tasks()
    {
        var (good, bad) = (new Work { Outcome = EntityStatus.Complete }, new Work { Outcome = EntityStatus.FailedData });
        var loading = RequestOperatorAsync.LoadEntity(good);
        Assert.Same(good, Await(loading));
        var error = Assert.Throws<RequestOperatorException>(() => Await(RequestOperatorAsync.LoadEntities([new Work(), bad])));
        Assert.Equal(2, error.FailedEntities.Count);
        var stopped = RequestOperatorAsync.LoadEntities([new Work()]);
        Operator.StopDownloads();
        error = Assert.Throws<RequestOperatorException>(() => Await(stopped));
        Assert.False(Assert.Single(error.FailedEntities).IsFailed());

        using var cancel = new CancellationTokenSource();
        var bystander = new Work();
        Operator.ScheduleSingle(bystander, null, 3);
        var waiting = RequestOperatorAsync.LoadEntity(new Work(), cancel.Token);
        Frame();
        cancel.Cancel();
        Assert.ThrowsAny<OperationCanceledException>(() => Await(waiting));
        Assert.Equal(EntityStatus.Cancelled, bystander.EntityStatus);
    }

    [Fact]
    public void A_real_download_can_be_stopped_and_started_within_a_frame()
    {
        var address = Serve("a.json", "{}");
        var asset = Json(address);
        var ends = new List<EntityStatus>();
        using (Services.Faults.On("content", "/files", new LocalServices.Hosting.Fault.Slow(5)))
        {
            Operator.ScheduleSingle(asset, (status, _) => ends.Add(status), 1);
            HandClock.Advance(1);
            Operator.StopSingleAsset(asset);
            Operator.ScheduleSingle(asset, (status, _) => ends.Add(status), 1);
            HandClock.Advance(10);
        }
        Assert.Equal([EntityStatus.Cancelled, EntityStatus.Complete], ends);
        var works = Works(6);
        foreach (var work in works) Operator.ScheduleSingle(work, null, 1);
        Frame();
        Assert.All(works, work => Assert.True(work.HasStarted)); // all places in the queue are free again
    }
}
