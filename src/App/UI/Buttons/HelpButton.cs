using System.Numerics;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>A round button that, after a delay, slides out a message offering help.</summary>
[Template]
public sealed class HelpButton : Component
{
    private const float HelpTweenDuration = 0.2f, HelpMessageOffset = -12, HelpButtonScaleMultiplier = 1.2f, ClickLimit = 1;

    private const string QuestionMark = "M15 17 A9 9 0 1 1 27.5 25.3 C25 26.4 24 28 24 31 M24 40 V40.1";

    [Designed] private UiRect? helpMessageRectTransform;
    private Tween? helpPositionTween, helpScaleTween;
    private ButtonClickRateLimiter rateLimiter = null!;

    /// <summary>Not while the message slides away: it can be wanted again before it has gone.</summary>
    private bool isOffered;

    /// <summary>In seconds.</summary>
    [field: Designed] public float HelpDelay { get; set; } = 2;
    [field: Designed] public Button Button { get; set; } = null!;
    [field: Designed] public Label HelpMessage { get; set; } = null!;

    /// <summary>The rectangle that slides; the message itself if nothing surrounds it.</summary>
    public UiRect HelpMessageRectTransform { get => helpMessageRectTransform ?? HelpMessage.Rect; set => helpMessageRectTransform = value; }

    public void SetOnClick(Action action) => Button.Clicked += () =>
    {
        if (rateLimiter.RegisterClick()) action();
    };

    public void EnableHelp()
    {
        var message = HelpMessageRectTransform;
        if (isOffered) return;
        isOffered = true;
        helpPositionTween?.Kill();
        helpScaleTween?.Kill();
        Scale = 1;
        message.Object.Active = true; // an inactive message may have no text yet, and so no width
        message.Position2 = new(message.PreferredWidth, 0);
        helpPositionTween = MoveMessage(HelpMessageOffset).After(HelpDelay);
        helpScaleTween = Tween.To(() => Scale, scale => Scale = scale, HelpButtonScaleMultiplier, HelpTweenDuration)
            .With(Ease.InOutSine).Loop(2, LoopKind.Yoyo).After(HelpDelay).On(Button);
    }

    public void DisableHelp()
    {
        isOffered = false;
        helpScaleTween?.Complete();
        helpPositionTween?.Kill();
        var message = HelpMessageRectTransform;
        helpPositionTween = MoveMessage(message.PreferredWidth).WhenCompleted(() => message.Object.Active = false);
    }

    protected override void Created()
    {
        rateLimiter = new(Button, ClickLimit);
        // a tap on the message opens the help too
        if (HelpMessageRectTransform.Object.Get<Button>() is { } message) message.Clicked += Button.Click;
    }

    /// <summary>The next visit begins without the message.</summary>
    protected override void Disabled() => isOffered = HelpMessageRectTransform.Object.Active = false;

    private float Scale { get => Button.Place.LocalScale.X; set => Button.Place.LocalScale = new(value); }

    private Tween MoveMessage(float x)
    {
        var message = HelpMessageRectTransform;
        return Tween.To(() => message.Position2.X, message.SetAnchoredXPosition, x, HelpTweenDuration).With(Ease.InOutCubic)
            .On(message.Object);
    }

    /// <summary>The message is hidden behind the button and slides out to the left.</summary>
    private static HelpButton Make()
    {
        var size = ScreenBuilding.CornerButton;
        var made = SceneObject.NewUi(nameof(HelpButton));
        made.Rect.ExtraSize = new(size);
        var window = new SceneObject("Window", made);
        window.Rect.Pin(new(0, 0.5f), Vector2.Zero, new(600, 72));
        (window.Rect.Pivot, window.Rect.Position2) = (new(1, 0.5f), new(size / 2, 0));
        window.Add<Mask>();

        var message = window.Put<Shape>("Message", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = ColorLibrary.Blue;
        }); // belongs to the button, but does not look like one
        message.Rect.Pin(new(1, 0.5f), Vector2.Zero, new(0, size - 8)); // lower than the button, so that it does not show above the button
        message.Rect.AnchorLow = message.Rect.AnchorHigh = new(1 - size / 2 / 600, 0.5f);
        message.Object.Add<Row>(row => (row.Padding, row.Align) = (Padding.Sides(24), Align.Middle));
        message.Object.Add<FitContent>().Width = Fit.Preferred;
        var text = message.Object.PutText("Text", "MOSK_UI/Help Message", 18, 700);
        (text.Wraps, text.Stand, text.Tint) = (false, TextStand.Capitals, ColorLibrary.White);
        message.Object.Add<Button>().WidenTouch(new(size, size - 8));
        message.Object.Active = false;

        var button = made.PutRoundButton("Button", QuestionMark);
        button.Rect.Fill();
        button.WidenTouch(new(size));
        button.Object.Add<ButtonAudio>();
        return made.Add<HelpButton>(help => (help.Button, help.HelpMessage, help.HelpMessageRectTransform) = (button, text, message.Rect));
    }
}
