using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;

namespace App.Tests.Utility;

public sealed class ButtonTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    [Fact]
    public void A_rate_limited_button_accepts_one_tap_within_its_time_limit()
    {
        var taken = new List<double>();
        var button = SceneObject.NewUi("Log in").Add<Button>();
        button.Clicked += () => Assert.Fail("What code added before does not count any more.");
        var start = Clock.RealNow;
        button.OnClick(() => taken.Add(Math.Round(Clock.RealNow - start, 1))).WithTimeLimit(3);
        button.OnClick(() => Assert.Fail("The first action stays."));
        foreach (var at in new[] { 0, 1, 2.9, 3.1, 3.5 })
        {
            HandClock.Advance(start + at - Clock.RealNow);
            button.Click();
        }
        Assert.Equal([0, 3.1], taken);

        HandClock.Advance(10);
        button.Limit();
        button.Click();
        HandClock.Advance(3.1);
        button.Click();
        Assert.Equal(3, taken.Count);
    }

    [Fact]
    public void Hexadecimal_fields_accept_only_their_number_of_digits()
    {
        var field = new HexInputAttribute(4);
        Assert.Equal("0x0000", field.DefaultHexValue);
        Assert.Equal(["0x1A2b", "0X00ff"],
            new[] { "0x1A2b", "0X00ff", "0x123", "0x12345", "1A2B", "0x12G4", "0x1234\n" }
                .Where(text => field.ValidHexRegex.IsMatch(text)));
    }

    [Theory]
    [InlineData(0, 10, true)]
    [InlineData(30, 10, false)]
    [InlineData(0, -10, false)]
    public void A_camera_sees_the_middle_of_what_is_in_front_of_it(float x, float z, bool isSeen)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        var sign = SceneObject.NewUi("Sign").Rect;
        sign.Position = new(x, 0, z);
        Assert.Equal(isSeen, camera.IsUiRectCenterPointInCameraFOV(sign));
    }
}
