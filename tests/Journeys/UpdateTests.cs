using App.Figures;
using App.Figures.Connecting;
using App.UI.Navigation;
using DeviceSdk.Devices;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Figures;
using FigureSimulator.Toys;

namespace Journeys;

/// <summary>A child connects a figure that has been in a drawer for a year.</summary>
public sealed class UpdateTests : IDisposable
{
    private readonly Journey journey = new();

    public void Dispose() => journey.Dispose();

    private static T Get<T>() where T : class => Services.Current!.Get<T>();
    private static UiScreenType Screen => Get<INavigationController>().CurrentScreenType;

    private void WaitFor(UiScreenType screen, double seconds = 30) => journey.WaitFor($"{screen} is there", () => Screen == screen && !Journey.IsChangingScreen && Pointers.On, seconds);

    private Figure MeetOldFigure(ZEKORevision firmware)
    {
        var pelto = journey.Toys.Pelto;
        pelto.Firmware = firmware;
        journey.Tap("Intro/Start");
        journey.Tap("TovanBar/ConnectionPrompt");
        WaitFor(UiScreenType.DeviceRoster);
        pelto.SwitchOn();
        Connect(pelto);
        return pelto;
    }

    private void Connect(Toy toy)
    {
        journey.Tap("DeviceRoster/Right/Cards/Content/" + toy.Id);
        WaitFor(UiScreenType.DeviceFlashBegin, seconds: 20);
    }

    [Theory]
    [InlineData(5, 1, 0)]
    [InlineData(5, 0, 0)]
    public void From_the_question_to_a_figure_that_is_ready(int major, int minor, int fix)
    {
        var pelto = MeetOldFigure(new(major, minor, fix, 0));
        journey.Keep($"update-begin");
        journey.Tap("StartUpdate");
        WaitFor(UiScreenType.DeviceFlashing);
        HandClock.Advance(5);
        journey.Keep("update-running");
        WaitFor(UiScreenType.DeviceFlashFinish, seconds: 400);
        HandClock.Advance(1);
        journey.Keep("update-done");
        Assert.Equal("5.1.07.0000", pelto.Firmware.RevisionString);
        journey.Tap("Done");
        WaitFor(UiScreenType.FieldUi);
        Assert.True(Get<IFigureModelManager>().IsFigureConnected);
    }
}
