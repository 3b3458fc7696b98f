using System.Numerics;
using DesignSystem.Tokens;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Navigation;

/// <summary>Shows animated hands that turn and pinch the model when the user has been inactive for a while.</summary>
public interface IZoomPanRotateTutorialControl : IControl
{
    void StartShowTimer();
}

/// <param name="CanShow">Whether there is a model that can be turned at the moment.</param>
public sealed record ZoomPanRotateTutorialCreateOptions(Func<bool> CanShow);

internal sealed class ZoomPanRotateTutorialAgent()
    : Agent<IZoomPanRotateTutorialControl, ZoomPanRotateTutorialCreateOptions>(static (made, options) =>
    new ZoomPanRotateTutorialControl(made.Presentation<ZoomPanRotateTutorialPresentation>(), made.Parent, options));

public sealed class ZoomPanRotateTutorialControl : Control<ZoomPanRotateTutorialPresentation, Abstraction>, IZoomPanRotateTutorialControl
{
    public ZoomPanRotateTutorialControl(ZoomPanRotateTutorialPresentation presentation, IMediator parent,
        ZoomPanRotateTutorialCreateOptions options) : base(presentation, new(), parent) =>
        presentation.CanTriggerTutorial += () =>
        {
            if (options.CanShow()) Presentation.Show();
            else Presentation.StartTimer(); // tries again later
        };

    public void StartShowTimer() => Presentation.StartTimer();
}

public sealed class ZoomPanRotateTutorialPresentation : Presentation
{
    private const double SecondsToIdle = 25, SecondsToWait = 300;

    private double startTime, secondsIdle;
    private bool isWaiting;
    private Tween? playing;

    /// <summary>Raised when the builder has been on the step for long and is now inactive.</summary>
    public event Action? CanTriggerTutorial;

    /// <summary>The left hand, which is shown only for the pinch.</summary>
    [field: Designed] internal UiRect Left { get; set; } = null!;
    [field: Designed] internal UiRect Right { get; set; } = null!;
    [field: Designed] internal UiGroup Hands { get; set; } = null!;

    public override bool IsShowing() => Hands.Object.Active;
    public override bool IsHidden() => !IsShowing();

    /// <summary>Starts the timer. Time that has already passed counts.</summary>
    public void StartTimer() => isWaiting = true;

    public override void Show(Action? onComplete = null)
    {
        playing?.Kill();
        Hands.Object.Active = true;
        Hands.Opacity = 0;
        Left.Object.Active = false;
        (Left.Position2, Right.Position2) = (-Way(0.1f), -Way(0.5f));
        playing = new Sequence()
            .Append(Tween.To(() => Hands.Opacity, value => Hands.Opacity = value, 1, 0.4))
            .Append(Slide(Right, Way(0.5f), 1.2)).Append(Slide(Right, -Way(0.5f), 1.2)).Append(Slide(Right, Way(0.1f), 0.8))
            .AppendCall(() => Left.Object.Active = true)
            .Append(Slide(Right, Way(0.5f), 1.2)).Join(Slide(Left, -Way(0.5f), 1.2))
            .Append(Slide(Right, Way(0.1f), 1.2)).Join(Slide(Left, -Way(0.1f), 1.2))
            .Append(Tween.To(() => Hands.Opacity, value => Hands.Opacity = value, 0, 0.4))
            .AppendCall(() => Hands.Object.Active = false)
            .On(this).WhenEnded(BeginHighRefreshRate(HighRefreshRateType.TwoDimensional).Dispose);
        onComplete?.Invoke();
    }

    public override void Hide(Action? onComplete = null)
    {
        playing?.Kill();
        Hands.Object.Active = false;
        onComplete?.Invoke();
    }

    protected override void EachFrame()
    {
        base.EachFrame();
        if (isWaiting) startTime += Clock.Delta;
        if (Keys.AnyHeld || IsTouched())
        {
            secondsIdle = 0;
            if (IsShowing()) Hide(); // the user has understood, or wants to continue
        }
        else if (isWaiting && startTime >= SecondsToWait && (secondsIdle += Clock.Delta) >= SecondsToIdle)
        {
            (isWaiting, secondsIdle) = (false, 0);
            CanTriggerTutorial?.Invoke();
        }
    }

    private static bool IsTouched()
    {
        foreach (var pointer in Pointers.All)
            if (pointer.IsDown) return true;
        return false;
    }

    private static Tween Slide(UiRect hand, Vector2 to, double seconds) => hand.SlideTo(to, seconds).With(Ease.InOutQuad);

    /// <summary>Returns a horizontal movement; <paramref name="part"/> is relative to half of the screen's height.</summary>
    private static Vector2 Way(float part) => new(part * Device.Points.Y / 2, 0);
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class ZoomPanRotateTutorialTemplate
{
    public static ZoomPanRotateTutorialPresentation Make()
    {
        var root = SceneObject.NewUi("ZoomPanRotateTutorial");
        root.Rect.Fill();
        root.Add<Canvas>(static canvas => canvas.CatchesTouches = false);
        var hands = new SceneObject("Hands", root) { Active = false };
        hands.Rect.Pin(new(0.6f, 0.5f), Vector2.Zero, Vector2.Zero); // beside the parts panel
        var (left, right) = (PutHand(hands, "Left"), PutHand(hands, "Right"));
        left.LocalScale = new(-1, 1, 1);
        return root.Add<ZoomPanRotateTutorialPresentation>(one => (one.Left, one.Right, one.Hands) = (left, right, hands.Add<UiGroup>()));
    }

    private static UiRect PutHand(SceneObject hands, string name)
    {
        var size = Device.IsTablet ? 150f : 90f;
        var finger = new SceneObject(name, hands);
        finger.Rect.Pin(new(0.5f), Vector2.Zero, Vector2.Zero);
        var touch = finger.Put<Shape>("Touch", static shape =>
        {
            shape.Tint = Colors.White.WithOpacity(0.6f);
            shape.Corners = Corners.Pill;
            shape.CatchesTouches = false;
        });
        touch.Rect.Pin(new(0.5f), Vector2.Zero, new(size * 0.5f));
        var hand = finger.Put<Picture>("Hand", static picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("pictures/pointing-hand");
            picture.KeepsAspect = true;
            picture.CatchesTouches = false;
        });
        hand.Rect.Pin(new(0.5f), new Vector2(0.37f, -0.36f) * size, new(size)); // places the fingertip at the touched point
        return finger.Rect;
    }
}
