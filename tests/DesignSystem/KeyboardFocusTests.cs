using DesignSystem.Buttons;
using Engine;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace DesignSystem.Tests;

public sealed class KeyboardFocusTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject canvas = Canvas.New("Canvas").Object;
    private readonly List<string> pressed = [];

    public void Dispose() => run.Dispose();

    private ConfigurableButton Put(string name, float x, float y)
    {
        var button = ConfigurableButton.GenerateButton(new() { Text = name }, name, canvas, () => pressed.Add(name));
        button.Rect.Position2 = new(x, y);
        return button;
    }

    private static string Tab(params Key[] with)
    {
        foreach (var key in with) Hand.Hold(key);
        Hand.Strike((int)Key.Tab);
        foreach (var key in with) Hand.LetGo(key);
        HandClock.Advance(0.1);
        return KeyboardFocus.Focused?.Name ?? "";
    }

    [Fact]
    public void Tab_visits_all_touchable_controls_in_reading_order()
    {
        Put("C", -200, -200);
        Put("B", 200, 205);
        Put("A", -200, 200);
        Put("Off", 0, 0).SetEnabled(false);
        HandClock.Advance(0.1);
        Assert.Equal("A B C A C", string.Join(" ", Tab(), Tab(), Tab(), Tab(), Tab(Key.LeftShift)));

        var veil = canvas.Put<Shape>("Veil");
        veil.Rect.Fill();
        Hand.Strike((int)Key.Enter);
        Assert.Empty(pressed);
        Put("On top", 0, 0);
        HandClock.Advance(0.1);
        Assert.Equal("On top On top", $"{Tab()} {Tab()}");
    }

    [Fact]
    public void Enter_and_space_press_the_focused_control_and_a_touch_removes_the_focus()
    {
        Put("A", 0, 0);
        HandClock.Advance(0.1);
        Hand.Strike((int)Key.Enter);
        Tab();
        Hand.Strike((int)Key.Enter);
        Hand.Strike((int)Key.Space);
        Assert.Equal(["A", "A"], pressed);
        Hand.Tap(canvas.Child("A")!.Rect);
        Assert.Null(KeyboardFocus.Focused);
        Hand.Strike((int)Key.Enter);
        Assert.Equal(3, pressed.Count);
    }
}
