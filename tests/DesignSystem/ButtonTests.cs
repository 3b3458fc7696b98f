using System.Numerics;
using DesignSystem.Buttons;
using DesignSystem.Panels;
using DesignSystem.Tokens;
using Engine;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace DesignSystem.Tests;

public sealed class ButtonTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject canvas = Canvas.New("Canvas").Object;
    private int clicks;

    public void Dispose() => run.Dispose();

    private ConfigurableButton Put(ButtonOptions options) => ConfigurableButton.GenerateButton(options, "Button", canvas, () => clicks++);

    private static StylizedPanelOptions Face(ConfigurableButton button) => button.Object.FindBelow<StylizedPanel>()!.Options;

    [Fact]
    public void A_raised_button_sinks_while_it_is_held_and_clicks_when_it_is_let_go()
    {
        var button = Put(new() { Text = "Next" });
        HandClock.Advance(0.1);
        Assert.Equal(6, Face(button).Padding.Bottom);
        Hand.Press(Hand.Middle(button.Rect));
        HandClock.Advance(0.1);
        Assert.Equal((2, 0), (Face(button).Padding.Bottom, clicks));
        Hand.Release(Hand.Middle(button.Rect));
        HandClock.Advance(0.1);
        Assert.Equal((6, 1), (Face(button).Padding.Bottom, clicks));
    }

    [Fact]
    public void A_disabled_waiting_or_locked_button_does_nothing()
    {
        var button = Put(new() { Text = "Next", Icon = Types.Icon.ArrowRight });
        var width = button.Rect.Width;
        HandClock.Advance(0.1);

        button.SetEnabled(false);
        Hand.Tap(button.Rect);
        button.SetWaiting(true);
        Hand.Tap(button.Rect);
        Assert.Equal(("Spinner", width), (Shown(), button.Rect.Width));
        button.SetOptions(button.GetOptions() with { Style = Types.ColorStyle.Accent });
        Assert.Equal("Spinner", Shown());
        button.SetWaiting(false);
        Assert.Equal("Text Icon", Shown());

        button.SetLocked(true);
        Hand.Press(Hand.Middle(button.Rect));
        HandClock.Advance(0.1);
        Assert.Equal(6, Face(button).Padding.Bottom);
        Hand.Release(Hand.Middle(button.Rect));
        HandClock.Advance(0.1);
        Assert.Equal(0, clicks);

        button.SetLocked(false);
        canvas.Add<UiGroup>().Usable = false;
        Hand.Tap(button.Rect);
        Assert.Equal(0, clicks);

        string Shown() =>
            string.Join(" ", button.Object.Child("State/Content")!.Children.ToArray().Where(part => part.Active).Select(part => part.Name));
    }

    [Fact]
    public void A_button_hidden_while_it_is_held_comes_back_released()
    {
        var button = Put(new() { Text = "Next" });
        HandClock.Advance(0.1);
        Hand.Press(Hand.Middle(button.Rect));
        HandClock.Advance(0.1);
        button.Object.Active = false;
        HandClock.Advance(0.1);
        button.Object.Active = true;
        Assert.Equal(6, Face(button).Padding.Bottom);
    }

    [Fact]
    public void A_button_is_as_wide_as_its_contents_but_never_narrower_than_high()
    {
        Assert.Equal(new Vector2(56), Put(new() { Icon = Types.Icon.Close, HasPadding = false }).Rect.Size);
        Assert.Equal(new Vector2(40 + 2 * 40, 72), Put(new() { Icon = Types.Icon.Close, Size = Types.Size.Large }).Rect.Size);
        var text = Put(new() { Text = "Next" });
        var both = Put(new() { Text = "Next", Icon = Types.Icon.ArrowRight });
        Assert.Equal(text.Rect.Width + 12 + 32, both.Rect.Width);

        both.SetOptions(both.GetOptions() with { AutoSizeWithBreakpoints = true });
        Assert.Equal(72, both.Rect.Height);
        Device.Choose(DeviceModel.Phone);
        both.SetOptions(both.GetOptions());
        Assert.Equal(56, both.Rect.Height);

        both.Rect.Fill(left: 10, right: 20);
        both.SetText("A text that would be far wider than this");
        Assert.Equal(canvas.Rect.Width - 30, both.Rect.Width);
    }

    [Fact]
    public void Progress_set_before_it_is_shown_is_kept()
    {
        var button = Put(new() { Text = "Load" });
        button.SetProgress(0.5f);
        button.SetOptions(button.GetOptions() with { ShowProgress = true });
        Assert.Equal(0.5f, button.Object.FindBelow<Engine.Layout.Mask>()!.Rect.AnchorHigh.X);
    }

    [Fact]
    public void A_copy_is_a_button_of_its_own()
    {
        var original = Put(new() { Text = "Next", ShowProgress = true });
        original.SetProgress(0.5f);
        var copy = original.Copy(canvas);
        copy.SetText("Back");
        Assert.Equal(original.Object.ChildCount, copy.Object.ChildCount);
        Assert.Equal("Next", original.Object.FindBelow<Engine.Controls.Label>()!.Text);
        Assert.Equal("Back", copy.Object.FindBelow<Engine.Controls.Label>()!.Text);
    }
}
