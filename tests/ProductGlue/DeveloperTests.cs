using Engine;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Testing;
using InstructionsPlatform.Testing.DebugPanel;
using InstructionsPlatform.Timeline;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;

namespace ProductGlue.Tests;

/// <summary>Visits with the tools of those who make instructions.</summary>
public sealed class DeveloperTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly ZorvOstrelService keys = new(15, new NoContentKeys());

    public void Dispose() => run.Dispose();

    [Fact]
    public void A_child_never_meets_the_tools()
    {
        Begin("81303", "Moon Manor", isForDevelopers: false);
        Assert.Null(Scenes.FindAny<DebugPanelPresentation>(Inactive.Include));
    }

    [Fact]
    public void The_panel_opens_from_the_top_row_and_leads_to_any_step()
    {
        var visit = Begin("81303", "Moon Manor", isForDevelopers: true);
        var panel = Scenes.FindAny<DebugPanelPresentation>()!;
        Assert.True(panel.IsHidden());
        Hand.Tap(panel.ToggleButton);
        HandClock.Advance(1);
        Assert.True(panel.IsShowing());

        var texts = panel.Object.AllBelow<Label>(Inactive.Include).Select(static label => label.Text).ToArray();
        Assert.Contains("Moon Manor", texts);
        Tap("Warnings tab");
        Assert.Contains("No EOAH view detected", panel.Object.AllBelow<Label>().Select(static label => label.Text));

        Tap("Settings tab");
        panel.Object.AllBelow<TextInput>().Single().Text = "7";
        Tap("Go");
        Assert.Equal(6, StepOf(visit).ChronologicalIndex);
        panel.Object.AllBelow<TextInput>().Single().Text = StepOf(visit).Parent!.Steps[0].Name!;
        Tap("Go");
        Assert.Equal(StepOf(visit).Parent!.Steps[0], StepOf(visit));

        void Tap(string name)
        {
            Hand.Tap(panel.Object.AllBelow<Button>().Single(button => button.Name == name).Rect);
            HandClock.Advance(1);
        }
    }

    [Fact]
    public void Whoever_is_in_a_hurry_goes_from_step_to_step_at_once_and_without_confetti()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin("81301", "Hill Mill", isForDevelopers: true);
        var data = Scenes.FindAny<DebugPanelPresentation>()!.Data;
        data.SaveDebugFeatureSettings(DebugFeature.SkipTransitions, true);
        data.SaveDebugFeatureSettings(DebugFeature.SkipConfetti, true);
        var slider = Scenes.FindAny<SliderControl>()!;
        while (StepOf(visit) is not { IsLastInCurrentTimeline: true })
        {
            var before = slider.GetProgressValue();
            Hand.Strike((int)Key.Right);
            Assert.Equal(before + 1, slider.GetProgressValue());
        }
        Assert.Null(Scenes.FindAny<ParticleEffectsPresentation>());
    }

    [Fact]
    public void Steps_are_exported_while_they_stand()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin("81203", "Cloud Lift", isForDevelopers: true);
        var panel = Scenes.FindAny<DebugPanelPresentation>()!;
        panel.ShowImmediate();
        panel.Choose("Settings");
        HandClock.Advance(1);
        var (step, button) = (StepOf(visit), panel.Object.AllBelow<Button>().Single(static one => one.Name == "Export all steps"));
        button.Click();
        Assert.True(HandClock.AdvanceUntil(() => Answer<bool>(visit, new DebugRequestHasActivePopup()), atMost: 60));
        Assert.Equal(step, StepOf(visit));
        Assert.Single(Directory.GetFiles(Path.Combine(Folders.User, "Screenshoter"), "81203.zip", SearchOption.AllDirectories));
    }

    private QelZorvManager Begin(string set, string path, bool isForDevelopers)
    {
        var visit = new QelZorvManager(
            new() { SkuId = set, ConfigLoadMethod = LoadMethod.STREAMING_ASSETS, ModelLoadMethod = LoadMethod.STREAMING_ASSETS, ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS },
            new() { SubModel = "model", Path = path, LoadScenesAdditively = true, IsForDevelopers = isForDevelopers }, keys);
        visit.StartExperienceAsync().Unawaited();
        Assert.True(HandClock.AdvanceUntil(() => Answer<BiStep>(visit, new DebugRequestCurrentStepInfo()) is not null, atMost: 60));
        HandClock.Advance(5);
        return visit;
    }

    private static BiStep StepOf(QelZorvManager visit) => Answer<BiStep>(visit, new DebugRequestCurrentStepInfo())!; // none while a film is shown
    private static T? Answer<T>(QelZorvManager visit, DebugRequest request) => visit.HandleDebugRequest(request) is DebugRequestResponse<T> answer ? answer.Result : default;
}
