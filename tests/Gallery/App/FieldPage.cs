using App;
using App.Audio;
using App.Data;
using App.Data.UserData;
using App.Sets;
using Engine.Devices;
using Engine.Motion;

namespace Gallery.App;

public sealed class FieldPage : AppPage
{
    private static readonly string[] toAdd = ["81301", "81302", "81303", "81102", "81201", "81202", "81501"];

    private IDataManager Data => Get<IDataManager>();

    public override string Title => "The home field, as sets come, are unboxed and go";
    public override double BestAfter => 6;

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Empty",
            () => Data.GetContentDataInDigitalCollection().Select(set => set.ContentIdentifier).ToList()
                .ForEach(Data.RemoveFromDigitalCollection)),
        new("Add the next", () => With(toAdd.FirstOrDefault(set => !Data.IsInDigitalCollection(set)), Data.AddToDigitalCollection)),
        new("Unbox the next",
            () => With(toAdd.FirstOrDefault(set => Data.IsInDigitalCollection(set) && !Data.IsUnboxed(set)), Data.UnboxSet)),
        new("Remove the last", () => With(toAdd.LastOrDefault(Data.IsInDigitalCollection), Data.RemoveFromDigitalCollection)),
        new("Show me", () => With(toAdd.FirstOrDefault(Data.IsInDigitalCollection), NavigationEventBus.OnSkuHighlightRequest.Publish)),
        new("Leave", () => Controller.RequestChangeScreen(UiScreenType.PlayCenter)),
        new("Come back", () => Controller.RequestChangeScreen(UiScreenType.FieldUi)),
        new("Several stand there", Fill),
        new("As never seen before", () =>
        {
            Get<OnboardingRoom>()
                .UpdateUserProgression(static progress => progress with { HasUserBeenPreparedForNewBiomeScroller = false });
            Controller.RequestChangeScreen(UiScreenType.PlayCenter);
            Tween.Nothing(1.5).WhenCompleted(() => Controller.RequestChangeScreen(UiScreenType.FieldUi));
        }),
        new("Press a round button again and again",
            () => Tween.Nothing(0.25).Loop(-1)
                .WhenLooped(static () => FeedbackEventBus.HubButtonPressed.Publish(new(Device.Pixels / 2, 0)))),
    ];

    private static void With(string? set, Action<string> action)
    {
        if (set is not null) action(set);
    }

    private void Fill()
    {
        foreach (var set in toAdd.Take(3)) Data.AddToDigitalCollection(set);
        Data.UnboxSet(toAdd[0]);
        Data.MarkUnboxAnimationPlayed(toAdd[0]);
        var exercise = Data.GetMoskContentDataByContentIdentifier(toAdd[1])!.TrainingData.Lessons.SelectMany(lesson => lesson.Exercises)
            .First(one => one.ExerciseType == ExerciseType.BuildingInstruction);
        Data.SetExerciseCompleted(exercise.exerciseUid);
        NavigationEventBus.OnResetProgress.Publish();
    }
}
