using Engine.Time;
using InstructionsPlatform.Chrome.Popups;
using InstructionsPlatform.Experience.Testing;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;

namespace Journeys;

public sealed class TestDriverTests
{
    [Fact]
    public void A_test_driver_sees_the_instructions_and_leads_through_them()
    {
        using var journey = new Journey();
        Assert.Null(TestingInterface.Instance); // does not exist in normal use
        var driver = TestingInterface.Open();
        Assert.Equal((false, -1, "", true),
            (driver.IsTimelineViewActive(), driver.GetCurrentStepIndex(), driver.GetCurrentSkuName(), driver.IsStepTransitionFinished()));

        BuildTests.Begin(journey, waits: false);
        journey.WaitFor("the loading screen", driver.IsLoadingScreenActive);
        journey.WaitFor("the instructions", () => driver.IsTimelineViewActive() && !driver.IsLoadingScreenActive());
        Assert.Equal(("81301", "model", "Hill Mill"),
            (driver.GetCurrentSkuName(), driver.GetCurrentSubModelName(), driver.GetCurrentPathName()));

        driver.JumpToStep("12");
        Assert.Equal((11, true), (driver.GetCurrentStepIndex(), driver.IsStepTransitionFinished()));
        driver.SendControlEventArgumentString(typeof(StepNavigationControl).FullName!, "",
            typeof(NextButtonClickedEventArgument).FullName!);
        Assert.Equal((12, false), (driver.GetCurrentStepIndex(), driver.IsStepTransitionFinished()));
        journey.WaitFor("the second bag", driver.IsShowingBag);
        while (driver.IsShowingBag())
        {
            driver.ClickNextStepButton();
            HandClock.Advance(1);
        }
        journey.WaitFor("the step's end", driver.IsStepTransitionFinished);
        driver.ToggleSkipTransitions(true);
        driver.ClickNextStepButton();
        Assert.Equal((13, true), (driver.GetCurrentStepIndex(), driver.IsStepTransitionFinished()));

        Assert.True(driver.IsEopOpen() && driver.IsStepNavigationControlActive() && driver.IsTopPanelControlTimelineViewControlActive());
        driver.SetUiState(false);
        driver.SetEopControlState(false);
        HandClock.Advance(1);
        Assert.False(driver.IsEopOpen() || driver.IsStepNavigationControlActive() || driver.IsTopPanelControlTimelineViewControlActive());
        driver.SetUiState(true);
        Assert.True(driver.SetControlStateString(typeof(ElementOverviewControl).FullName!, "", enable: true, immediate: false));

        driver.SendControlEventArgument(typeof(StepNavigationControl), null, new DebugPopupEventArgument("Hello\nbuilder"));
        Assert.Equal((true, "CUSTOM"), (driver.HasActivePopup(), driver.GetActivePopupDescription()));
        driver.ClosePopUp();
        journey.WaitFor("no pop-up", () => !driver.HasActivePopup());

        driver.StartGranularProfiling();
        HandClock.Advance(3 * HandClock.FrameTime);
        driver.EndGranularProfiling();
        HandClock.Advance(1);
        Assert.All(driver.GetCurrentGranularProfilingSlice().TrimEnd('\n').Split('\n'),
            static line => Assert.Equal(5, line.Split(';').Length));
        Assert.Equal(3, driver.GetCurrentGranularProfilingSlice().Count(static one => one == '\n'));

        var device = driver.GetDeviceInfo().TrimEnd().Split('\n').Select(static line => line.Split(" = ")).ToDictionary(
            static line => line[0], static line => line[1]);
        Assert.Equal(10, device.Count);
        Assert.Equal(32, device["deviceUniqueIdentifier"].Length);
        Assert.Contains(device["deviceUniqueIdentifier"], driver.GetDeviceInfo(), StringComparison.Ordinal);
        Assert.NotEqual(device["graphicsDeviceName"], device["graphicsDeviceVendor"]);

        driver.ExitZorvManager();
        BuildTests.WaitForField(journey);
        Assert.False(driver.IsTimelineViewActive());
    }
}
