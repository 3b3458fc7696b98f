using System.Numerics;
using App.UI.SafeAreas;
using Engine.Devices;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.UI.Navigation;

public sealed class SafeAreaTests : IDisposable
{
    private readonly Frame frame = Frame.AtHome();

    public void Dispose() => frame.Dispose();

    [Fact]
    public void Safe_area_elements_avoid_the_notch_but_reach_the_bottom()
    {
        var element = new SceneObject("Element", frame[UiScreenType.FieldUi].Object);
        element.Rect.Fill();
        element.Add<MoskSafeAreaElement>();

        Device.SafeArea = (new(128, 80), new(1152, 640));
        HandClock.Advance(0.1);
        Assert.Equal((new Vector2(0.1f, 0), new Vector2(1, 0.9f)), (element.Rect.AnchorLow, element.Rect.AnchorHigh));

        Device.SafeArea = (new(0, 80), new(1152, 640)); // device turned by 180°: same size, other position
        HandClock.Advance(0.1);
        Assert.Equal((new Vector2(0, 0), new Vector2(0.9f, 0.9f)), (element.Rect.AnchorLow, element.Rect.AnchorHigh));

        element.DestroyNow();
        Device.SafeArea = (default, Device.Pixels);
        HandClock.Advance(0.1);
        Assert.Equal(0.9f, element.Rect.AnchorHigh.X);
    }
}
