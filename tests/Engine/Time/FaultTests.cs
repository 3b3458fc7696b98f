using System.Collections;
using System.Numerics;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Tests.Layout;
using Engine.Time;
using SkiaSharp;

namespace Engine.Tests.Time;

/// <summary>A callback that throws is named in the log and does not stop other callbacks.</summary>
public sealed class FaultTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    private static void Fail(string what) => throw new InvalidOperationException(what);

    private sealed class Faulty : Element
    {
        protected override void Created()
        {
            Tools.Show(this, static _ => Fail("tools"));
            Fail("created");
        }

        protected override void Enabled() => Fail("enabled");
        protected override void SizeChanged() => Fail("size");
        protected override void ChildrenChanged() => Fail("children");

        protected internal override void Draw(SKCanvas canvas, Vector2 size, float opacity)
        {
            canvas.Save();
            canvas.ClipRect(default);
            Fail("draw");
        }
    }

    [Fact]
    public void Every_callback_that_fails_is_logged_with_its_owner_and_the_next_one_runs()
    {
        using var sheet = new Sheet(400, 400);
        var canvas = Canvas.New("screen");
        var thing = canvas.Object.Put<Faulty>("thing");
        canvas.Object.Put<Shape>("cover", shape => shape.Tint = Color.Hex("EA3021")).Rect.Fill();
        thing.Rect.SetWidth(5);
        _ = new SceneObject("child", thing.Object);
        thing.Run(Steps());
        Tween.Over(0.1, static _ => Fail("tween")).On(thing);
        Scenes.Answer(thing, "hear", static _ => Fail("told"));
        Scenes.Tell("thing", "hear", "");
        var button = canvas.Object.PutButton("button", "");
        button.Clicked += static () => Fail("click");
        button.Click();
        var input = canvas.Object.PutTextInput("input");
        input.Filter = static (_, _, _) => throw new InvalidOperationException("filter");
        input.Select();
        Hand.Type("a");
        var animator = new SceneObject("puppet").Add<StateAnimator>();
        animator.Table = new StateTable().State("only", new Clip("clip", 1).Pose(static (_, _) => Fail("pose")));
        Loop.BeforeDraw += static () => Fail("before drawing");
        var waiting = Frames.Until(() => Clock.Frame < 2 ? false : throw new InvalidOperationException("never"));
        var frames = 0;
        Loop.BeforeDraw += () => frames++;

        HandClock.Advance(3 * HandClock.FrameTime);
        sheet.Draw();
        Assert.Equal((3, true, "EA3021FF"), (frames, waiting.IsFaulted, sheet[5, 5]));
        string[] expected =
        [
            .. new[] { "created", "enabled", "size", "children", "tools", "draw", "routine", "tween", "told" }
                .Select(what => $"[thing.Faulty] {what}"),
            "[button.Button] click", "[input.TextInput] filter", "[puppet.StateAnimator] pose",
            $"[{typeof(FaultTests)}+<>c] before drawing",
        ];
        Assert.Equal(expected.Order(),
            LoggedErrors.Take().Select(static error => error.Text.Replace(" InvalidOperationException:", "")).Distinct().Order());

        static IEnumerator Steps()
        {
            yield return null;
            Fail("routine");
        }
    }
}
