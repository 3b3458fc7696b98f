using System.Numerics;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Machine;
using Engine.Time;

namespace Engine.Tests.Controls;

public sealed class TextInputTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Canvas canvas = Canvas.New("screen");
    private readonly TextInput input;
    private readonly List<string> heard = [];

    public TextInputTests()
    {
        input = canvas.Object.PutTextInput("name", "Name");
        input.Rect.Pin(Vector2.Zero, new(100, 100), new(320, 56));
        input.Changed += text => heard.Add(text);
        input.Selected += () => heard.Add("selected");
        input.Deselected += text => heard.Add($"deselected {text}");
    }

    public void Dispose() => run.Dispose();

    private void Type(string text)
    {
        Hand.Type(text);
        HandClock.Advance(HandClock.FrameTime);
    }

    private void Strike(params Key[] keys)
    {
        foreach (var key in keys) Hand.Strike((int)key);
    }

    private void With(Key held, params Key[] keys)
    {
        RawInput.KeyDown((int)held);
        Strike(keys);
        RawInput.KeyUp((int)held);
    }

    [Fact]
    public void A_text_input_takes_keys_only_while_it_is_selected()
    {
        Type("lost");
        Hand.Tap(input.Rect);
        Type("Mi");
        Type("ka");
        Hand.Tap(new Vector2(900, 700));
        Type("lost");
        Assert.Equal(["selected", "Mi", "Mika", "deselected Mika"], heard);
        Assert.False(input.Hint!.Active);

        input.SetSilently("");
        Assert.True(input.Hint.Active);
        Assert.Equal(4, heard.Count);
    }

    [Fact]
    public void Typing_replaces_a_proposal_but_continues_the_users_own_text()
    {
        input.SetSilently(input.Proposal = "My creation");
        Hand.Tap(input.Rect);
        Type("Tower");
        Hand.Tap(new Vector2(900, 700));
        Hand.Tap(input.Rect);
        Type("s");
        Assert.Equal("Towers", input.Text);

        // A second tap puts the caret into the proposal.
        input.SetSilently(input.Proposal);
        Hand.Tap(new Vector2(900, 700));
        Hand.Tap(input.Rect);
        Hand.Tap(input.Rect);
        Type(" 2");
        Assert.Equal("My creation 2", input.Text);
    }

    [Fact]
    public void Keys_edit_whole_characters()
    {
        input.Select();
        Type("a👍🏽e\u0301z");
        Strike(Key.Left, Key.Backspace, Key.Backspace);
        Assert.Equal("az", input.Text);

        Type("bc");
        With(Key.LeftShift, Key.Left, Key.Left);
        Type("x");
        Assert.Equal("axz", input.Text);

        With(Key.LeftControl, Key.A, Key.X);
        Assert.Equal(("", "axz"), (input.Text, Clipboard.Text));
        With(Key.LeftControl, Key.V, Key.V);
        Assert.Equal("axzaxz", input.Text);
        Strike(Key.Home, Key.Delete, Key.Enter);
        Assert.Equal("deselected xzaxz", heard[^1]);
    }

    [Fact]
    public void Keys_that_are_struck_within_one_long_frame_all_count_in_their_order()
    {
        input.Select();
        Type("Lukz");
        StrikeAtOnce(Key.Backspace, Key.Backspace);
        RawInput.TextTyped("na");
        HandClock.Advance(0.1);
        Assert.Equal("Luna", input.Text);

        RawInput.KeyDown((int)Key.LeftControl);
        StrikeAtOnce(Key.A);
        RawInput.KeyUp((int)Key.LeftControl);
        RawInput.TextTyped("Nurri");
        StrikeAtOnce(Key.Left, Key.Backspace, Key.Home);
        RawInput.TextTyped("a");
        HandClock.Advance(0.2);
        Assert.Equal("aNuri", input.Text);

        static void StrikeAtOnce(params Key[] keys)
        {
            foreach (var key in keys)
            {
                RawInput.KeyDown((int)key);
                RawInput.KeyUp((int)key);
            }
        }
    }

    [Fact]
    public void Limit_and_filter_hold_for_typed_and_pasted_text()
    {
        input.Limit = 4;
        input.Filter = (_, _, unit) => char.IsDigit(unit) ? '\0' : char.ToUpperInvariant(unit);
        input.Select();
        Type("a1b");
        Clipboard.Text = "2c\n3def";
        With(Key.LeftControl, Key.V);
        Assert.Equal("ABCD", input.Text);

        // A character of two UTF-16 units is never cut in half.
        input.Filter = null;
        With(Key.LeftControl, Key.A);
        Type("abc👍");
        Assert.Equal("abc", input.Text);
    }

    [Fact]
    public void A_held_key_repeats_and_a_long_text_keeps_the_caret_in_sight()
    {
        input.Select();
        Type(new string('w', 60));
        Assert.True(input.Label!.Rect.Position2.X < -300);
        RawInput.KeyDown((int)Key.Backspace);
        HandClock.Advance(1);
        Assert.InRange(input.Text.Length, 40, 50);
        HandClock.Advance(3);
        Assert.Equal("", input.Text);
        Assert.Equal(0, input.Label.Rect.Position2.X);
    }
}
