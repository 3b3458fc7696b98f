using App.Data;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Moments.Choices;
using ProductGlue.Progress;

namespace Journeys;

public sealed class DragonTests
{
    /// <summary>Every kind of building moment, named by the presentation that shows it.</summary>
    private static readonly string[] moments =
    [
        "ImagePlayer", "BagVisualizer", "ElementOverview", "RightVsWrong", "MultiBuildPreview", "AdvancedCallouts", "AlignmentValidation",
        "ClickIcon", "VideoPlayer",
        "BasicCustomization", "ParticleEffects", "ConflictingElements", "AlignmentElements", "ChoiceMoment",
    ];

    private readonly HashSet<string> met = [];

    [Fact]
    public void The_dragon_set_shows_every_kind_of_moment_and_continues_with_the_chosen_path()
    {
        using var journey = new Journey();
        BuildTests.Begin(journey, set: 81304, path: "Meadow Dragon");
        Build(journey, "Meadow Dragon");
        journey.Keep("dragon");
        journey.Tap("Next");
        journey.WaitFor("cards to choose from", () => Scenes.FindAny<ChoiceCardItem>()?.Get<Button>()!.IsUsable == true);
        Look();
        Assert.All(Scenes.FindAll<ChoiceCardItem>(), static card => Assert.NotNull(card.Object.FindBelow<TexturePicture>()));
        journey.Keep("dragon-choice");
        Assert.Empty(moments.Except(met));

        journey.Tap("Choice node-instruction-2");
        journey.WaitFor("the chest", () => Kept("Treasure Chest").started);
        Build(journey, "Treasure Chest");
        journey.Tap("Next"); // leaves the instructions after the last step
        BuildTests.WaitForField(journey);
        Assert.Equal((true, true, false),
            (Kept("Meadow Dragon").IsCompleted(), Kept("Treasure Chest").IsCompleted(), Kept("Fire Flower").started));
    }

    private static PathProgressSettings Kept(string path) =>
        new SkuProgressHelper(BuildingProgress.UserId).GetProgress("81304")!.GetPath("model", path);

    /// <summary>Builds the path to its last step and opens every card that is offered.</summary>
    private void Build(Journey journey, string path)
    {
        Look();
        for (var presses = 0; !Kept(path).IsCompleted(); presses++)
        {
            Assert.True(presses < 80, $"{path} has no end after step {Kept(path).savedStepIndex}.");
            foreach (var offer in new[] { "ConflictingElementsButton", "AlignmentElementButton" })
            {
                if (met.Contains(offer) || !Scenes.FindAll<Button>()
                    .Exists(one => one.Object.Name.StartsWith(offer, StringComparison.Ordinal) && one.IsActiveAndOn)) continue;
                met.Add(offer);
                journey.Tap(Scenes.FindAll<Button>()
                    .Find(one => one.Object.Name.StartsWith(offer, StringComparison.Ordinal) && one.IsActiveAndOn)!.Object.Name);
                Look(2);
                journey.Keep(offer);
                Engine.Input.Hand.Strike((int)Engine.Input.Key.Escape);
                HandClock.Advance(2);
            }
            journey.Tap("Next");
            Look(4);
        }
        Look(4);
    }

    private void Look(double seconds = 0)
    {
        for (var passed = 0.0; passed <= seconds; passed += 0.25)
        {
            foreach (var shown in Scenes.FindAll<Presentation>())
                if (shown.IsShowing()) met.Add(shown.GetType().Name.Replace("Presentation", ""));
            HandClock.Advance(0.25);
        }
    }
}
