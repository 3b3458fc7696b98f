using App.Sets;
using Engine.Maths;
using Engine.Storage;
using Engine.Time;

namespace App.Tests.Data;

public sealed class CollectionTests : DataTestBase
{
    [Fact]
    public void Content_documents_are_read_into_sets()
    {
        Write("starter", """{"uid": 1, "contentType": "StarterCourse", "skuNumber": 81500}"""); // this uid is already taken
        var data = Start();
        Assert.Equal(["81201", "81400", "81400_02", "81400_01", "TUTOR_1"],
            data.GetMoskContentData().Values.Select(content => $"{content}"));
        Assert.Equal("The set 81500 is left out, because 81201 has the same uid.", Assert.Single(LoggedErrors.Take()).Text);

        var house = data.GetMoskContentDataByUid(1)!;
        Assert.Equal((ContentType.Expansion, BiomeType.Underwater, GamePlayType.Race, 40, 2),
            (house.ContentType, house.BiomeType, house.GamePlayType, house.UnlockTag, house.WaveNumber));
        Assert.Equal((new DateTime(2026, 2, 3), 11), (house.ReleaseDate, house.GetUnlockingExerciseData()!.exerciseUid));
        Assert.Equal([Color.Clear, new(1, 0.5f, 0)], house.TrainingData.Lessons[0].Exercises.Select(exercise => exercise.TitleLabelColor));
        Assert.False(house.IsRetired()); // today is the set's last day

        var bundle = data.GetMoskContentDataByContentIdentifier("81400")!;
        Assert.Equal((-1, BiomeType.Grass, 0), (bundle.UnlockTag, bundle.BiomeType, bundle.TrainingData.Lessons.Length));
        Assert.Equal([4, 3], data.GetMoskContentDataListByBundleId("81400").Keys);
        Assert.True(data.IsLatestWave(3) && data.GetMoskContentDataByUid(3)!.WaveNumber == 3 && !data.IsLatestWave(2));
    }

    [Fact]
    public void Unboxing_a_bundle_item_adds_the_item_and_unboxes_the_bundle()
    {
        var data = Start();
        List<string> told = [];
        data.OnSkuAddedToDigitalCollection += sku => told.Add("added " + sku);
        data.OnSkuUnboxed += sku => told.Add("unboxed " + sku);
        data.UnboxSet("81400_01");
        data.UnboxSet("81400_01");
        Assert.Equal(["added 81400_01", "unboxed 81400"], told);
        Assert.True(data.IsUnboxed("81400") && data.IsPendingUnboxAnimation("81400_01") && !data.IsInDigitalCollection("81400_02"));
        data.MarkUnboxAnimationPlayed("81400_01");
        Assert.True(data.WasUnboxAnimationPlayed("81400_01") && !data.IsPendingUnboxAnimation("81400_01"));

        Assert.Throws<KeyNotFoundException>(() => data.UnboxSet("99999"));
        Assert.Equal(["81400_01", "81400"], data.GetContentDataInDigitalCollection().Select(content => $"{content}"));
    }

    [Fact]
    public void A_removed_set_loses_its_progress_and_starts_again_when_added()
    {
        const string progress = "Default_DavazadUserSettings_00000000-0000-0000-0000-000000000000";
        SavedValues.Set(progress, """{"SkuProgressKeys":["81201","81202"]}""");
        var data = Start();
        var exercisesChanged = 0;
        data.OnExerciseStateChanged += () => exercisesChanged++;
        data.MarkUnboxAnimationPlayed("81201");
        data.SetExerciseCompleted(11);

        HandClock.Advance(1);
        data.RemoveFromDigitalCollection("81201");
        Assert.False(data.IsInDigitalCollection("81201") || data.IsUnboxed("81201") || data.WasUnboxAnimationPlayed("81201"));
        Assert.Empty(data.GetCompletedExercises());
        Assert.Single(data.GetDigitalCollection());
        Assert.Equal((1, """{"SkuProgressKeys":["81202"]}"""), (exercisesChanged, SavedValues.Text(progress)));

        HandClock.Advance(1);
        data.AddToDigitalCollection("81201");
        Assert.True(data.IsInDigitalCollection("81201") && !data.IsUnboxed("81201"));
        data.UnboxSet("81201");
        Assert.True(data.IsPendingUnboxAnimation("81201"));
        data.SetExerciseCompleted(11);
        Assert.Single(data.GetCompletedExercises());
    }
}
