using System.Numerics;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.Attention;

namespace InstructionsPlatform.Moments;

/// <summary>
/// Shows an eye as a sign to look closely, then the wrong picture in the middle, which moves aside for the right one. The
/// callback is called once when both are in place, or when they are hidden earlier.
/// </summary>
public sealed class RightVsWrongPresentation : Presentation
{
    private const double EyeSeconds = 0.4, EyeDelay = 0.1, FadeSeconds = 0.4, Pause = 0.9, MoveSeconds = 0.5, BounceSeconds = 0.2;
    private const float BounceScale = 1.06f;

    private Tween? motion;
    private Action? onStanding;

    [field: Designed] internal UiGroup Eye { get; set; } = null!;
    [field: Designed] internal UiRect SignsAnchor { get; set; } = null!;
    [field: Designed] internal RightVsWrongView Right { get; set; } = null!;
    [field: Designed] internal RightVsWrongView Wrong { get; set; } = null!;

    public void Show(AnyTexture right, AnyTexture wrong, bool immediate, Action? onComplete)
    {
        HideImmediate();
        Object.Active = true;
        (Right.Picture.Texture, Wrong.Picture.Texture) = (right, wrong);
        UpdateLayout();
        onStanding = onComplete;
        if (immediate) Stand()?.Invoke();
        else Enter();
    }

    public override void HideImmediate()
    {
        var standing = Stand();
        Object.Active = false;
        (Right.Picture.Texture, Wrong.Picture.Texture) = (null, null);
        standing?.Invoke();
    }

    public override void Hide(Action? onComplete = null)
    {
        HideImmediate();
        onComplete?.Invoke();
    }

    /// <summary>Makes the pictures as large as the room between the eye and the bar allows.</summary>
    protected override void UpdateLayout()
    {
        if (Right.Picture.Texture is not { } picture) return;
        var (screen, isTablet) = (Device.Points, Device.IsTablet);
        var (top, bottom, side, gap) = isTablet ? (196, 184, 64, 32) : (86, 136, 24, 20);
        var ratio = (float)picture.Width / picture.Height;
        var height = MathF.Min(screen.Y - top - bottom, (screen.X - 2 * side - gap) / 2 / ratio);
        var size = new Vector2(height * ratio, height);
        var place = new Vector2((size.X + gap) / 2, screen.Y / 2 - top - height / 2);
        Right.Arrange(place, size, isTablet ? 88 : 48);
        Wrong.Arrange(place with { X = -place.X }, size, isTablet ? 88 : 48);
    }

    private static Tween Fade(UiGroup group, double seconds) =>
        Tween.To(() => group.Opacity, value => group.Opacity = value, 1, seconds).On(group);

    private void Enter()
    {
        var home = Wrong.Rect.Position2;
        (Eye.Opacity, Right.Group.Opacity, Wrong.Group.Opacity) = (0, 0, 0);
        Eye.Rect.LocalScale = new(0.5f);
        Wrong.Rect.Position2 = home with { X = 0 };
        var entering = new Sequence();
        entering.Insert(0, Fade(Eye, EyeSeconds));
        entering.Insert(EyeDelay, Eye.Rect.ScaleTo(1, EyeSeconds).With(Ease.OutBack));
        entering.Append(Fade(Wrong.Group, FadeSeconds));
        entering.AppendInterval(Pause);
        entering.Append(Wrong.Rect.SlideTo(home, MoveSeconds).With(Ease.InOutQuad));
        entering.Append(Fade(Right.Group, FadeSeconds));
        entering.Append(Right.Rect.ScaleTo(BounceScale, BounceSeconds).With(Ease.OutQuad));
        entering.Append(Right.Rect.ScaleTo(1, BounceSeconds).With(Ease.InOutQuad));
        motion = entering.On(this).WhenEnded(BeginHighRefreshRate(HighRefreshRateType.TwoDimensional).Dispose)
            .WhenCompleted(() => Stand()?.Invoke());
    }

    /// <summary>Ends the animation and puts everything in its final place.</summary>
    /// <returns>The callback that is still to be called.</returns>
    private Action? Stand()
    {
        var (running, standing) = (motion, onStanding);
        (motion, onStanding) = (null, null);
        running?.Kill();
        (Eye.Opacity, Right.Group.Opacity, Wrong.Group.Opacity) = (1, 1, 1);
        Eye.Rect.LocalScale = Right.Rect.LocalScale = Vector3.One;
        UpdateLayout();
        return standing;
    }
}

/// <summary>A picture on a card, marked as right or wrong.</summary>
public sealed class RightVsWrongView : Component
{
    private const float Frame = 8;

    [field: Designed] internal UiGroup Group { get; set; } = null!;
    [field: Designed] internal TexturePicture Picture { get; set; } = null!;
    [field: Designed] internal Shape Sign { get; set; } = null!;
    [field: Designed] internal LineIcon Mark { get; set; } = null!;

    internal void Arrange(Vector2 middle, Vector2 size, float sign)
    {
        Rect.Pin(new(0.5f), middle, size);
        Sign.Rect.Pin(new(0.5f), new(0, -size.Y / 2), new(sign));
        (Mark.Size, Mark.Width) = (sign * 0.75f, 6);
        Mark.Rect.Pin(new(0.5f), Vector2.Zero, new(sign * 0.75f));
    }

    internal static RightVsWrongView Make(SceneObject parent, bool isRight)
    {
        var card = parent.Put<Shape>(isRight ? "Right" : "Wrong", static shape =>
        {
            shape.Tint = Color.White;
            shape.Corners = 40;
            shape.Shadow = 8;
            shape.CatchesTouches = false;
        });
        card.Object.Put<Shape>("Ground", shape =>
        {
            shape.Tint = (isRight ? Colors.Green900 : Colors.Red900).WithOpacity(0.12f);
            shape.Corners = 40 - Frame;
            shape.CatchesTouches = false;
        })
            .Rect.Fill(Frame, Frame, Frame, Frame);
        var picture = card.Object.Put<TexturePicture>("Picture", static one => one.CatchesTouches = false);
        picture.Rect.Fill(Frame, Frame, Frame, Frame);
        picture.Object.Add<Media.ImageWithRoundedCorners>(static rounded => rounded.Radius = 40 - Frame);
        var sign = card.Object.Put<Shape>("Sign", shape =>
        {
            shape.Tint = isRight ? Colors.Green900 : Colors.Red900;
            shape.Corners = Corners.Pill;
            shape.Ring = 4;
            shape.RingColor = Color.White;
            shape.CatchesTouches = false;
        });
        var mark = sign.Object.Put<LineIcon>("Mark", icon =>
        {
            icon.Path = isRight ? LineIcon.Check : LineIcon.Cross;
            icon.Tint = Color.White;
            icon.CatchesTouches = false;
        });
        var group = card.Object.Add<UiGroup>();
        return card.Object.Add<RightVsWrongView>(view =>
        {
            view.Group = group;
            view.Picture = picture;
            view.Sign = sign;
            view.Mark = mark;
        });
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class RightVsWrongTemplate
{
    private const string Lid = "M4 24 C12 8 36 8 44 24 C36 40 12 40 4 24 Z";

    public static RightVsWrongPresentation Make()
    {
        var root = SceneObject.NewUi("RightVsWrong");
        root.Rect.Fill();
        root.Add<Canvas>();
        var (side, top) = Device.IsTablet ? (96, 56) : (52, 16);
        var eye = root.Put<Shape>("Eye", static shape =>
        {
            shape.Tint = Color.White;
            shape.Corners = Corners.Pill;
            shape.Shadow = 4;
            shape.CatchesTouches = false;
        });
        eye.Rect.Pin(new(0.5f, 1), new(0, -top - side / 2), new(side));
        eye.Rect.Pivot = new(0.5f); // the eye is scaled about its middle
        // The icons are placed in a row with the eye in its middle.
        var signs = new SceneObject("SignsAnchor", root).Rect;
        signs.Pin(new(0.5f, 1), new(side / 2 + 16, AttentionPanelTemplate.RowHeight / 2 - top - side / 2), Vector2.Zero);
        eye.Object.Put<LineIcon>("Lid", static icon =>
        {
            icon.Path = Lid;
            icon.Tint = Colors.OffBlack;
            icon.Size = Device.IsTablet ? 64 : 36;
            icon.Width = 4;
            icon.CatchesTouches = false;
        })
            .Rect.Pin(new(0.5f), Vector2.Zero, new(Device.IsTablet ? 64 : 36));
        eye.Object.Put<Shape>("Pupil", static shape =>
        {
            shape.Tint = Colors.OffBlack;
            shape.Corners = Corners.Pill;
            shape.CatchesTouches = false;
        })
            .Rect.Pin(new(0.5f), Vector2.Zero, new(Device.IsTablet ? 20 : 11));
        var (group, wrong, right) = (eye.Object.Add<UiGroup>(), RightVsWrongView.Make(root, false), RightVsWrongView.Make(root, true));
        return root.Add<RightVsWrongPresentation>(one =>
        {
            one.Eye = group;
            one.SignsAnchor = signs;
            one.Wrong = wrong;
            one.Right = right;
        });
    }
}
