using App.Tests.Data;
using App.UI.Buttons;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.UI;

public sealed class ModeButtonTests : DataTestBase
{
    private readonly SceneObject screen = SceneObject.NewUi("screen");

    [Fact]
    public void Mode_buttons_appear_on_request_and_are_hidden_whenever_their_screen_opens()
    {
        var button = new SceneObject("button", screen);
        var modes = screen.Add<ModeButtonGroup>(modes =>
            modes.ButtonGroupAnimator = screen.Add<StateAnimator>(animator => animator.Table = ModeButtonGroup.Rising));
        HandClock.Advance(0.1);
        Assert.False(button.Active);
        modes.Toggle();
        HandClock.Advance(0.5);
        Assert.True(button.Active && button.Rect.Position2.Y > 50);
        screen.Active = false;
        screen.Active = true;
        HandClock.Advance(0.5);
        Assert.False(button.Active);
        modes.Toggle();
        modes.Toggle();
        HandClock.Advance(1);
        Assert.False(button.Active);
    }
}
