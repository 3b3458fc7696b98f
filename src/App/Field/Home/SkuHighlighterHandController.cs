using App.UI;
using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Home;

/// <summary>A hand that shows the child where to tap. It follows its target.</summary>
public sealed class SkuHighlighterHandController : Component
{
    private UiRect? target;
    private Tween? motion;

    [field: Designed] public Picture Hand { get; set; } = null!;

    public void PointAt(UiRect target)
    {
        this.target = target;
        Object.Active = true;
        Object.ChildIndex = int.MaxValue; // in front of everything that was added since
        Follow();
        motion?.Kill();
        Hand.Rect.LocalScale = default;
        motion = new Sequence()
            .Append(Hand.Rect.ScaleTo(1, MotionStyle.PopIn).With(MotionStyle.PopInEase))
            .AppendCall(Point).On(this);
    }

    public void Hide()
    {
        target = null;
        motion?.Kill();
        Object.Active = false;
    }

    protected override void Enabled()
    {
        if (target is null) return;
        Hand.Rect.LocalScale = new(1);
        Point();
    }

    protected override void Disabled() => motion?.Kill();

    protected override void Late() => Follow();

    /// <summary>Taps twice and then pauses, so that the field need not be drawn all the time.</summary>
    private void Point()
    {
        motion?.Kill();
        var taps = new Sequence();
        for (var i = 0; i < 2; i++)
            taps.Append(Hand.Rect.ScaleTo(0.86f, 0.32).With(Ease.InOutSine)).Append(Hand.Rect.ScaleTo(1, 0.32).With(Ease.InOutSine));
        motion = taps.AppendInterval(1.2).Loop(-1).On(this);
    }

    private void Follow()
    {
        if (target is null) return;
        if (!target.Object.Exists() || !target.Object.ActiveInScene) Hide();
        else Rect.Position = target.PointToWorld(new(target.Min + target.Size * new System.Numerics.Vector2(0.84f, 0.46f), 0));
    }
}

[Template]
internal static class SkuHighlighterHandTemplate
{
    internal static SkuHighlighterHandController Make()
    {
        var root = SceneObject.NewUi("Hand");
        root.Rect.Pin(new(0.5f), default, new(10));
        root.Rect.AnchorLow = root.Rect.AnchorHigh = new(0, 1); // stays where it is when the content around it grows
        root.Add<SizeHints>(hints => hints.IgnoreLayout = true);
        var hand = root.Put<Picture>("Picture", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("pictures/pointing-hand");
            picture.CatchesTouches = false;
        });
        // The pivot is the fingertip, which points at the target.
        hand.Rect.Pivot = new(0.14f, 0.86f);
        hand.Rect.ExtraSize = new System.Numerics.Vector2(136, 132) * (SkuScaler.Unit < 1 ? 0.64f : 1);
        root.Active = false;
        return root.Add<SkuHighlighterHandController>(controller => controller.Hand = hand);
    }
}
