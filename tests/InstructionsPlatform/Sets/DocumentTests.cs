using System.Numerics;
using Engine.Maths;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Utilities;

namespace InstructionsPlatform.Tests.Sets;

public sealed class DocumentTests
{
    [Theory]
    [InlineData("""{"version":"2","buildingInstructions":[{"id":"a"},{"id":"b"}]}""", "a b")]
    [InlineData("""{"version":2,"BuildingInstructions":[{"id":"a"}]}""", "a")]
    [InlineData("""{"paths":[{"id":"p","steps":[]}]}""", "first")]
    [InlineData("""{"version":"","paths":[{"id":"p"}]}""", "first")]
    public void Misc_data_of_both_forms_are_read(string text, string instructions)
    {
        var data = MiscDataSubmodel.Read(text, () => "first");
        Assert.Equal(instructions, string.Join(' ', data.BuildingInstructions.Select(instruction => instruction.Id)));
        Assert.Equal("2", data.Version);
    }

    [Fact]
    public void Misc_data_take_defaults_and_come_back_as_they_were()
    {
        var data = MiscDataSubmodel.Read("""
            {"version":"2","buildingInstructions":[{"id":"i","paths":[{"id":"p","steps":[{"id":"s","unknown":1,
              "advCallouts":{"cameraPosition":{"x":1,"y":2,"z":3},"mainView":{"bricks":[{"id":"b","visibility":1}]}},
              "lines":[{"points":[{"x":1,"y":0,"z":0}],"style":"Dot"},{"color":{"r":1,"g":0,"b":0,"a":1}}],
              "brickAnimationData":[{"BrickId":"b","AnimationDirection":"Left"},
                {"BrickId":"c","AnimationDirection":4,"Distance":null}]}]}]}]}
            """, () => null);
        data = MiscDataSubmodel.Read(data.ToString(), () => null);
        var path = data.GetMiscDataForBuildingInstruction("i")!.Paths[0];
        Assert.Null(path.GetMiscDataForStep("S"));
        var step = path.GetMiscDataForStep("s")!;
        Assert.Equal([(BrickAnimationDirection.Left, 1.8f), (BrickAnimationDirection.Left, 1.8f)],
            step.BrickAnimationData!.Select(one => (one.AnimationDirection, one.Distance)));
        Assert.Equal([new(0, 1, 0), new Color(1, 0, 0)], step.Lines!.Select(line => line.Color));
        var callout = step.AdvCallouts!.Clone();
        Assert.Equal((new Vector3(1, 2, 3), new Vector2(0, 1), 64, true),
            (callout.CameraPosition, callout.WidgetPivot, callout.WidgetViewFocusAreas.FocusAreaRadius, callout.IsWindowLinkedToButton));
        Assert.NotSame(step.AdvCallouts.MainView.Bricks[0], callout.MainView.Bricks[0]);
        Assert.Contains("\"AnimationDirection\":4", data.ToString());
    }

    [Fact]
    public void A_story_tells_what_comes_between_the_steps()
    {
        var story = ContentJson.Read<EnrichmentDataModel>("""
            {"StoryChoices":{"ChoiceNodeUuid":"c","Choices":[
               {"biNodeUuid":"n","subModelName":"m","imageUrl":"i"},{"subModelName":"m","subModelImageUrl":"s"}]},
             "Configuration":{"ColorTheme":{"PrimaryColor":"#FF0000","BxDark":"","SideBarColor":"0f08"}},
             "Paths":[{"Name":"p","Story":[
               {"Type":"Video","TrackingName":"t","Windowed":true,"Augmentations":[
                 {"Type":"Headline"},{"Type":"Headline","Text":{"Text":"Hi"}},{"Type":"Popups","LeftTriggerButton":{}}]},
               {"Type":"Image","Cover":"http://host/a/b.png?width=3"},{"Type":"BagOpening","BagNumber":"2"},
               {"Type":"StepRange","StartStep":2,"EndStepUuid":"e","Steps":[{"Uuid":"x"},{"Uuid":"y"}]}]}]}
            """)!;
        var items = story.Paths[0].Story;
        Assert.Equal(["Video-t", "Image-b.png", "BagOpening-2", "StepRanges--e"], items.Select(item => item.GetTrackingId()));
        Assert.Equal([null, typeof(StoryItemAugmentationHeadline), typeof(StoryItemAugmentationPopup)],
            items[0].Augmentations.Select(one => one?.GetType()));
        Assert.Equal(("y", "e"), (((StepRangesData)items[3]).GetStartStepUuid(), ((StepRangesData)items[3]).GetEndStepUuid()));
        Assert.Equal([("n", "i"), ("m", "s")],
            story.StoryChoices.Single().Choices.Select(choice => (choice.Identifier!, choice.ImageUrl!)));
        Assert.Equal($"{story}", $"{ContentJson.Read<EnrichmentDataModel>($"{story}")}");
        Assert.Contains("\"imageUrl\":\"s\"", $"{story}");
        var theme = story.Configuration!.ColorTheme!;
        Assert.Equal(["FF0000FF", "00000000", "00FF0088"],
            new[] { theme.PrimaryColor, theme.BxDark, theme.SideBarColor }.Select(colour => colour.ToString()));
        Assert.ThrowsAny<Exception>(() => ContentJson.Read<EnrichmentDataModel>("""{"Paths":[{"Story":[{"Type":"video"}]}]}"""));
        Assert.ThrowsAny<Exception>(() => FranchiseData.FromJson("""{"PrimaryColor":7}"""));
    }

    [Fact]
    public void Look_alikes_are_found_by_design()
    {
        var elements = ElementsData.Read("""
            {"ConflictingElements":{"Configurations":[{"Id":"other"},
               {"Id":"default","Conflicts":[{"Id":"1","Bricks":[{"Id":"2"}]},{"Id":"1"}]}]},
             "AlignmentElements":{"Axels":[{"DesignId":"5","Text":"2,5","Type":2},{"DesignId":"6","Text":"1.000"}],
               "Beams":[{"DesignId":"7","Text":"2.5"}],"Panels":[{"DesignId":"8"}]}}
            """)!;
        Assert.Equal("2", Assert.Single(elements.ConflictingElements.GetConflictingBricks(["1", "3"])["1"]).Id);
        Assert.Null(elements.ConflictingElements.GetConflictingBricks("3"));
        var lengths = elements.AlignmentElements;
        Assert.Equal([2.5f, 1, 2.5f], lengths.AllBricks.Select(brick => brick.ZekoLength));
        Assert.Equal("6", Assert.Single(lengths.GetConflictingBricks(lengths.GetBrick("5")!)).DesignId);
        Assert.Null(lengths.GetBrick("8"));
    }
}
