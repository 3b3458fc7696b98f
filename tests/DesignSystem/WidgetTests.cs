using DesignSystem.Panels;
using DesignSystem.Tokens;
using DesignSystem.Widgets;
using Engine;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace DesignSystem.Tests;

public sealed class WidgetTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject canvas = Canvas.New("Canvas").Object;

    public void Dispose() => run.Dispose();

    [Theory]
    [InlineData(-1, 12)]
    [InlineData(0, 12)]
    [InlineData(0.5f, 100)]
    [InlineData(1, 200)]
    [InlineData(2, 200)]
    public void A_bar_is_never_emptier_than_a_dot_and_never_too_full(float progress, float filled)
    {
        var bar = canvas.Put<ProgressBar>("Bar");
        bar.Rect.SetWidth(208);
        bar.SetProgress(progress);
        var fill = bar.Object.Child("Background/Empty/Fill")!.Rect;
        Assert.Equal((filled, 12), (fill.Width, fill.Height));

        bar.Rect.SetWidth(408);
        HandClock.Advance(0.1);
        Assert.Equal(Math.Clamp(progress * 400, 12, 400), fill.Width);
    }

    [Fact]
    public void A_bubble_fits_its_words_and_can_be_tapped_only_with_an_icon()
    {
        var (bubble, taps) = (canvas.Put<SpeechBubble>("Bubble"), 0);
        bubble.OnClick += () => taps++;
        Assert.Equal((56, 32), (bubble.Rect.Width, bubble.Rect.Height));
        bubble.SetText("Look here");
        var text = bubble.Object.Child("Content/Text")!.Rect.PreferredWidth;
        Assert.Equal(12 + text + 8 + 18 + 12, bubble.Rect.Width);
        HandClock.Advance(0.1);
        Hand.Tap(bubble.Rect);
        bubble.EnableIcon(false);
        Hand.Tap(bubble.Rect);
        Assert.Equal((1, 12 + text + 12), (taps, bubble.Rect.Width));
    }

    [Fact]
    public void Tokens_set_a_panel_in_numbers()
    {
        var panel = canvas.Put<StylizedPanel>("Panel");
        panel.SetRounding(BorderRadius.Md);
        panel.SetPadding(new BorderWidthVector4(BorderWidth.Thin, BorderWidth.Subtle, BorderWidth.Bold, BorderWidth.Chunky));
        Assert.Equal(40, panel.Options.Rounding);
        Assert.Equal(new(Left: 1, Right: 2, Top: 4, Bottom: 8), panel.Options.Padding);
        Assert.Equal(2, panel.Options.ShadowSize.Bottom);
    }
}
