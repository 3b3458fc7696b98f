using Engine;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Services;
using static InstructionsPlatform.Services.UIKeyModifierFlags;

namespace InstructionsPlatform.Tests.Services;

public sealed class ExternalInputTests
{
    [Theory]
    [InlineData("4/131072/A", Key.A, UIKeyModifierShift, "A")]
    [InlineData("40/0/", Key.Enter, default(UIKeyModifierFlags), "")]
    [InlineData("5/1179649/b/c", Key.B, UIKeyModifierShift | UIKeyModifierCommand, "b/c")]
    [InlineData("x/y", Key.None, default(UIKeyModifierFlags), "")]
    [InlineData("99999999999/0/secret", Key.None, default(UIKeyModifierFlags), "")]
    public void A_stroke_is_read_from_its_text(string text, Key key, UIKeyModifierFlags modifiers, string characters) =>
        Assert.Equal(new(key, modifiers, characters), UIKey.ParseKeyInput(text));

    [Fact]
    public void A_key_is_down_for_a_frame_held_while_it_is_and_never_stuck()
    {
        using var run = EngineRun.StartByHand();
        var (log, states) = (new List<string>(), new List<string>());
        EngineLog.Reported += entry => log.Add(entry.Text);
        new SceneObject("Keyboard").Add<ExternalInput>();
        using var watch = Loop.Every(Phase.EachFrame, () => states.Add(((ExternalInput.GetKeyDown(Key.A) ? "down " : "")
            + (ExternalInput.GetKey(Key.A) ? "held " : "") + (ExternalInput.GetKeyUp(Key.A) ? "up" : "")).Trim()));
        Tell("pressesBegan");
        Tell("pressesBegan");
        Tell("pressesEnded");
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(["down held", "held", "held up", ""], states);
        Assert.False(ExternalInput.AnyKey);

        states.Clear();
        Tell("pressesBegan");
        Scenes.Tell("Keyboard", "pressesEnded", "4/0/secret");
        Tell("pressesBegan"); // within the same frame
        Tell("pressesEnded");
        Assert.Equal(["down held", "down held up", "held up"], states);
        Assert.DoesNotContain(log, line => line.Contains("secret"));

        static void Tell(string method)
        {
            Scenes.Tell("Keyboard", method, "4/0/secret");
            HandClock.Advance(HandClock.FrameTime);
        }
    }
}
