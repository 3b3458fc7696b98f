using App.Atlases;
using App.Sets;
using Engine;
using Engine.Content;
using Engine.Pictures;
using Engine.Time;

namespace App.Tests.Atlases;

public sealed class AtlasTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly AtlasManagementSystem atlases = new();
    private readonly List<string> got = [];

    public AtlasTests() => atlases.Initialize();

    public void Dispose()
    {
        atlases.Dispose();
        run.Dispose();
    }

    private void Note(Sprite sprite) => got.Add(sprite.Name);

    [Theory]
    [InlineData(1472, 828, 4096, AtlasQuality.Medium)]
    [InlineData(1473, 828, 2560, AtlasQuality.High)]
    [InlineData(828, 1472, 2559, AtlasQuality.Medium)]
    [InlineData(736, 414, 4096, AtlasQuality.Low)]
    [InlineData(2560, 1600, 1535, AtlasQuality.Low)]
    public void The_quality_of_pictures_fits_the_device(int width, int height, int memory, AtlasQuality expected) =>
        Assert.Equal(expected, AtlasUtility.GetAtlasQuality(new(width, height), memory));

    [Fact]
    public void Every_set_and_every_biome_has_its_pictures()
    {
        using var log = new HeardLog();
        foreach (var content in new ContentIndex().All.Values.Where(content => !content.IsHidden))
        {
            var wave = content.WaveNumber;
            if (content.IsCollectible) atlases.GetCollectableSprite(content.ContentIdentifier, content.SkuNumber, Note);
            else atlases.GetFieldSprite(content.ContentIdentifier, content.IsStarterCourse, wave, Note);
            if (!content.IsCollectible) atlases.GetBoxSprite(content.ContentIdentifier, content.IsStarterCourse, wave, Note);
            atlases.GetShadowSprite(content.ContentIdentifier, content.IsStarterCourse, wave, Note);
            foreach (var icon in content.TrainingData.Lessons.SelectMany(lesson => lesson.Exercises)
                .Select(exercise => exercise.IconAddress).OfType<string>()) atlases.GetTrainingSprite(icon, Note);
        }
        foreach (var biome in Enum.GetValues<BiomeType>())
            foreach (var field in Enum.GetValues<BiomeFieldType>()) atlases.GetBiomeSprite(field, biome, Note);
        HandClock.Advance(1);
        Assert.Empty(log.Texts);
        Assert.DoesNotContain("missing", got);
    }

    [Fact]
    public void A_missing_picture_is_replaced_by_a_placeholder_and_logged_once()
    {
        using var log = new HeardLog();
        for (var i = 0; i < 2; i++) atlases.GetFieldSprite("12345", false, 7, Note);
        atlases.GetTrainingSprite("", Note);
        atlases.GetSpriteFromUIAtlas("no such", Note);
        HandClock.Advance(1);
        Assert.Equal(["missing", "missing", "missing", "missing"], got);
        Assert.Equal(3, log.Texts.Count);
        Assert.Same(atlases.GetBellyScreenSprite("Varno_Default"), atlases.GetBellyScreenSprite("Pelto_Nothing"));
    }

    [Fact]
    public void A_figures_picture_is_not_mistaken_for_one_of_its_costumes()
    {
        Sprite? varno = null;
        atlases.GetFigureSprite("Varno", sprite => varno = sprite);
        HandClock.Advance(1);
        Assert.Same(Packaged.Load<Sprite>("figures/varno"), varno);
    }

    [Fact]
    public void Releasing_box_atlases_keeps_those_of_the_childs_own_sets()
    {
        using var log = new HeardLog(Foundation.Logging.LogLevel.VERBOSE);
        var pond = new ContentIndex().FindFirst("81201")!;
        atlases.GetBoxSprite("81201", false, pond.WaveNumber, Note);
        atlases.GetBoxSprite("81101", true, 1, Note);
        atlases.ReleaseAllBoxAtlases(kept: [pond]);
        Assert.Equal("Releasing: BoxesStarterCourses", Assert.Single(log.Texts, text => text.Contains("Releasing")).Split("] ")[^1]);
    }
}
