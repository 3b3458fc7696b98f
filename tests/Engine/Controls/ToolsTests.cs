using System.Numerics;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace Engine.Tests.Controls;

public sealed class ToolsTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    private sealed class Menu : Component
    {
        public int Presses;
        public bool IsOn;
        public float Scrolled;
        public ToolArea Frame = new(100, 100, 300, 400);

        protected override void Created() => Tools.Show(this, DrawTools);

        private void DrawTools(Tools tools)
        {
            Frame = tools.Window(1, Frame, "Menu");
            tools.Row();
            if (tools.Button("Press", 100)) Presses++;
            IsOn = tools.Toggle(IsOn, "Switch", 100);
            tools.End();
            Scrolled = tools.Scroll(Scrolled, 300, 200);
            for (var i = 0; i < 40; i++) tools.Label($"Line {i}");
            tools.EndScroll();
            tools.End();
        }
    }

    // Tools measure y from the top, the screen's pixels from the bottom.
    private static Vector2 At(float x, float y) => new(x, 800 - y);

    [Fact]
    public void Tools_take_touches_on_their_controls_and_let_others_through()
    {
        var behind = 0;
        var button = Canvas.New("screen").Object.PutButton("behind", "Behind");
        button.Rect.Fill();
        button.Clicked += () => behind++;
        var menu = new SceneObject("menu").Add<Menu>();
        HandClock.Advance(HandClock.FrameTime);

        Hand.Tap(At(120, 140));
        HandClock.Advance(0.1);
        Assert.Equal((1, false, 0), (menu.Presses, menu.IsOn, behind));
        Hand.Tap(At(230, 140));
        Assert.True(menu.IsOn);
        Hand.Tap(At(50, 50));
        Assert.Equal(1, behind);

        Hand.Drag(At(150, 110), At(250, 160));
        Assert.Equal(new ToolArea(200, 150, 300, 400), menu.Frame);
        Hand.Tap(At(220, 190));
        Assert.Equal(2, menu.Presses);

        RawInput.WheelTurned(new(0, -1), At(300, 300));
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(60, menu.Scrolled);
        Hand.Drag(At(300, 350), At(300, 250));
        Assert.Equal(160, menu.Scrolled, 1);

        menu.On = false;
        HandClock.Advance(0.5); // else the tap would be the second one of a double tap
        Hand.Tap(At(220, 190));
        Assert.Equal((2, 2), (menu.Presses, behind));
    }
}
