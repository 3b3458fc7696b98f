using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>A button that, after a while, slides out a message saying that it can help.</summary>
public sealed class HelpButton : Component
{
    private const float HelpTweenDuration = 0.2f, HelpMessageOffset = -12, HelpButtonScaleMultiplier = 1.2f, ClickLimit = 1;

    [Designed] private UiRect? helpMessageRectTransform;
    private Tween? helpPositionTween, helpScaleTween;
    private ButtonClickRateLimiter rateLimiter = null!;

    /// <summary>In seconds.</summary>
    [field: Designed] public float HelpDelay { get; set; } = 2;
    [field: Designed] public Button Button { get; set; } = null!;
    [field: Designed] public Label HelpMessage { get; set; } = null!;

    /// <summary>What slides; the message itself where nothing is around it.</summary>
    public UiRect HelpMessageRectTransform { get => helpMessageRectTransform ?? HelpMessage.Rect; set => helpMessageRectTransform = value; }

    public void SetOnClick(Action action) => Button.Clicked += () =>
    {
        if (rateLimiter.RegisterClick()) action();
    };

    public void EnableHelp()
    {
        var message = HelpMessageRectTransform;
        if (message.Object.Active) return;
        helpPositionTween?.Kill();
        helpScaleTween?.Kill();
        Scale = 1;
        message.Position2 = new(message.PreferredWidth, 0);
        message.Object.Active = true;
        helpPositionTween = MoveMessage(HelpMessageOffset).After(HelpDelay);
        helpScaleTween = Tween.To(() => Scale, scale => Scale = scale, HelpButtonScaleMultiplier, HelpTweenDuration)
            .With(Ease.InOutSine).Loop(2, LoopKind.Yoyo).After(HelpDelay).On(Button);
    }

    public void DisableHelp()
    {
        helpScaleTween?.Complete();
        helpPositionTween?.Kill();
        var message = HelpMessageRectTransform;
        helpPositionTween = MoveMessage(message.PreferredWidth).WhenCompleted(() => message.Object.Active = false);
    }

    protected override void Created() => rateLimiter = new(Button, ClickLimit);

    private float Scale { get => Button.Place.LocalScale.X; set => Button.Place.LocalScale = new(value); }

    private Tween MoveMessage(float x)
    {
        var message = HelpMessageRectTransform;
        return Tween.To(() => message.Position2.X, message.SetAnchoredXPosition, x, HelpTweenDuration).With(Ease.InOutCubic).On(message.Object);
    }
}
