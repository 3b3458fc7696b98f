using System.Numerics;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace Engine.Tests.Controls;

public sealed class ControlTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Canvas canvas = Canvas.New("screen");
    private readonly List<string> heard = [];

    public void Dispose() => run.Dispose();

    private T At<T>(T control, float x, float y) where T : Component
    {
        control.Rect.Pin(Vector2.Zero, new(x, y), control.Rect.Size);
        return control;
    }

    private string[] Heard()
    {
        var taken = heard.ToArray();
        heard.Clear();
        return taken;
    }

    [Fact]
    public void A_button_answers_in_the_frame_of_the_touch()
    {
        var button = At(canvas.Object.PutButton("play", "Play"), 100, 100);
        button.Pressed += () => heard.Add("pressed");
        button.Released += () => heard.Add("released");
        button.Clicked += () => heard.Add("clicked");
        Hand.Press(Hand.Middle(button.Rect));
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(["pressed"], Heard());
        Assert.True(button.Face!.Sunk > 0);

        HandClock.Advance(0.1);
        Assert.Equal((Button.Depth, -Button.Depth), (button.Face.Sunk, button.Content!.Rect.Position2.Y));
        Hand.Release(Hand.Middle(button.Rect));
        HandClock.Advance(0.2);
        Assert.Equal(["released", "clicked"], Heard());
        Assert.Equal(0, button.Face.Sunk);

        Hand.Press(Hand.Middle(button.Rect));
        Hand.Release(new(5, 5));
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(["pressed", "released"], Heard());
    }

    [Fact]
    public void Set_click_replaces_what_code_added_and_keeps_the_templates()
    {
        var button = canvas.Object.PutButton("play", "Play");
        button.TemplateClick = () => heard.Add("template");
        Action twice = () => heard.Add("code");
        button.Clicked += twice;
        button.Clicked += () => throw new InvalidOperationException("broken");
        button.Clicked += twice;
        button.Click();
        Assert.Equal(["template", "code", "code"], Heard());
        Assert.Single(LoggedErrors.Take());

        button.SetClick(() => heard.Add("new"));
        button.Click();
        Assert.Equal(["template", "new"], Heard());
    }

    [Fact]
    public void An_unusable_control_does_nothing_and_still_catches_its_touch()
    {
        var behind = At(canvas.Object.PutButton("behind", "A wide button behind"), 100, 100);
        behind.Clicked += () => heard.Add("behind");
        var group = new SceneObject("group", canvas.Object).Add<UiGroup>();
        group.Rect.Fill();
        var button = At(group.Object.PutButton("front", "Front"), 100, 100);
        button.Clicked += () => heard.Add("front");

        group.Usable = false;
        Assert.Equal((false, 0), (button.IsUsable, button.Face!.Lip));
        Hand.Tap(button.Rect);
        Assert.Empty(Heard());

        group.Usable = true;
        Assert.Equal(Button.Lip, button.Face.Lip);
        Hand.Tap(button.Rect);
        Assert.Equal(["front"], Heard());

        group.CatchesTouches = false;
        Hand.Tap(button.Rect);
        Assert.Equal(["behind"], Heard());
    }

    [Fact]
    public void Only_one_toggle_of_a_group_is_on()
    {
        var group = canvas.Object.Add<ToggleGroup>();
        var toggles = Enumerable.Range(0, 3).Select(i => At(canvas.Object.PutToggle($"{i}"), 100 * i, 0)).ToArray();
        foreach (var toggle in toggles.Reverse()) toggle.Group = group;
        foreach (var toggle in toggles) toggle.Changed += on => heard.Add($"{toggle.Name} {on}");
        Assert.Equal(toggles, group.Members);

        Hand.Tap(toggles[1].Rect);
        Hand.Tap(toggles[2].Rect);
        Hand.Tap(toggles[2].Rect);
        Assert.Equal(["1 True", "1 False", "2 True"], Heard());
        Assert.Same(toggles[2], group.Chosen);

        toggles[0].SetSilently(true);
        Assert.Empty(Heard());
        Assert.False(toggles[2].IsOn);

        group.AllowsNone = true;
        toggles[0].IsOn = false;
        Assert.Null(group.Chosen);
    }

    [Fact]
    public void A_slider_follows_the_finger_in_whole_steps()
    {
        var slider = At(canvas.Object.PutSlider("volume", 0, 10, 3), 100, 100);
        slider.WholeSteps = true;
        slider.Pressed += () => heard.Add("pressed");
        slider.Released += () => heard.Add("released");
        slider.Changed += value => heard.Add($"{value}");
        // The centre of the slider's knob moves from 122 to 398.
        Hand.Press(new(122 + 27.6f * 5.4f, 120));
        HandClock.Advance(HandClock.FrameTime);
        Hand.Move(new(122 + 27.6f * 5.4f + 8, 120));
        Hand.Move(new(900, 300));
        Hand.Release(new(900, 300));
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(["pressed", "5", "6", "10", "released"], Heard());
        Assert.Equal(398, slider.Knob!.Rect.PointToWorld(new((slider.Knob.Rect.Min + slider.Knob.Rect.Max) / 2, 0)).X, 2);

        slider.SetSilently(4);
        slider.High = 3;
        Assert.Equal((3, "3"), (slider.Value, string.Join(' ', Heard())));
    }

    [Fact]
    public void A_drop_down_opens_a_list_and_takes_one_choice()
    {
        var choice = At(canvas.Object.PutDropDown("costume", ["Everyday", "Pirate", "Wizard"]), 100, 300);
        choice.Changed += index => heard.Add($"{index}");
        Hand.Tap(choice.Rect);
        Assert.True(choice.IsOpen);
        var list = canvas.Object.Child("Options/List/View/Rows")!;
        Hand.Tap(list.Child("Wizard")!.Rect);
        Assert.Equal((false, "Wizard", 2), (choice.IsOpen, choice.Label!.Text, choice.Value));
        Assert.Equal(["2"], Heard());

        Hand.Tap(choice.Rect);
        Hand.Tap(new Vector2(5, 5));
        Assert.False(choice.IsOpen);
        Assert.Empty(Heard());
    }

    [Theory]
    [InlineData(20)]
    [InlineData(150)]
    [InlineData(320)]
    public void A_long_list_stays_on_a_small_screen(float height)
    {
        Device.Choose(DeviceModel.Phone);
        Canvas.UpdateAll();
        var choice = At(canvas.Object.PutDropDown("level", [.. Enumerable.Range(1, 20).Select(level => $"{level}")]), 100, height);
        choice.Value = 12;
        choice.Open();
        var chosen = canvas.Object.Child("Options/List/View/Rows/13")!;
        Assert.True(Canvases.At(Hand.Middle(chosen.Rect))?.Object.IsUnder(chosen));
        var corners = new Vector3[4];
        canvas.Object.Child("Options/List")!.Rect.WorldCorners(corners);
        Assert.InRange(corners[0].Y, 0, 390);
        Assert.InRange(corners[2].Y, corners[0].Y + 100, 390);
        Assert.False(corners[0].Y < height + 56 && height < corners[2].Y, "It covers its field.");
    }
}
