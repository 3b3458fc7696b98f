using System.Numerics;
using App.Figures.Pictures;
using App.Toys;
using App.Utility;
using DeviceSdk.Figures;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Play.Levels;

/// <summary>
/// A flag that rises at the end of a level. If a figure has finished, its flag replaces the rival's; if the time ran out, the rival's flag
/// stays.
/// </summary>
public sealed class LevelPlayFlag : Component
{
    private const double AnimateFlagUpwardsDuration = 0.75, BeforeFlagActionDelay = 0.25, KrastorFlagFadeDuration = 0.6,
        EaseKrastorFlagInUpwardsDuration = 0.25,
        RaiseTovanFlagDelay = 0.25, EaseInTovanFlagToTopDuration = 0.25, SlightlyAboveFlagTopPositionDuration = 1,
        FlagBottomPositionDuration = 1, SwingDuration = 1;

    /// <summary>Degrees to either side.</summary>
    internal const float FullSwing = 7.5f, NarrowSwing = 2;

    private const float SlightlyAboveFlagTopPositionYOffset = 10;

    private Tween? motion;

    [field: Designed] public float Swing { get; set; } = FullSwing;
    [field: Designed] public Element FlagKrastor { get; set; } = null!;
    [field: Designed] public UiGroup FlagKrastorGroup { get; set; } = null!;
    [field: Designed] public Picture FlagTovan { get; set; } = null!;
    [field: Designed] public FigureImageSelector Figure { get; set; } = null!;

    /// <summary>The flag's vertical offset as a fraction of its height: 0 is fully raised, 1 is below the screen.</summary>
    private float Raised
    {
        get => Rect.Pivot.Y;
        set => Rect.Pivot = new(0.5f, value);
    }

    /// <summary>The position on the mast at which a flag is below the screen.</summary>
    private float FlagBottomPositionY => -Rect.Size.Y;

    public Sequence ShowKrastorFlagTween()
    {
        ResetFlags();
        return Swinging(Raise());
    }

    public Sequence ShowRaceFlagTween(FigureType figureType, OutfitValue outfit) => ShowAtTop("flag-race", figureType, outfit);

    public Sequence ShowFinishedFlagTween(FigureType figureType, OutfitValue outfit) =>
        ShowAtTop(LevelPlayColorScheme.Of(figureType).FlagSprite, figureType, outfit);

    public Sequence SinkAndRaiseFinishedFlagTween(FigureType figureType, OutfitValue outfit)
    {
        ResetFlags();
        SetTovanFlag(LevelPlayColorScheme.Of(figureType).FlagSprite, figureType, outfit);
        var sinking = new Sequence().Append(Move(FlagKrastor, SlightlyAboveFlagTopPositionYOffset, EaseKrastorFlagInUpwardsDuration))
            .Append(Move(FlagKrastor, FlagBottomPositionY, FlagBottomPositionDuration))
            .Join(Tween.To(() => FlagKrastorGroup.Opacity, value => FlagKrastorGroup.Opacity = value, 0, KrastorFlagFadeDuration));
        var rising = new Sequence().AppendCall(() => FlagTovan.Object.Active = true).AppendInterval(RaiseTovanFlagDelay)
            .Append(Move(FlagTovan, SlightlyAboveFlagTopPositionYOffset, SlightlyAboveFlagTopPositionDuration))
            .Append(Move(FlagTovan, 0, EaseInTovanFlagToTopDuration));
        return Swinging(Raise().Append(sinking).Join(rising));

        static Tween Move(Element flag, float y, double seconds) =>
            Tween.To(() => flag.Rect.Position2.Y, flag.Rect.SetAnchoredYPosition, y, seconds);
    }

    public Tween AnimateFlagMastDownwards(double duration)
    {
        motion?.Kill();
        return Tween.To(() => Raised, value => Raised = value, 1, duration).With(Ease.InBack).WhenCompleted(Reset);
    }

    protected override void Enabled() => Reset();
    protected override void Disabled() => motion?.Kill();

    private void Reset()
    {
        motion?.Kill();
        (Raised, Rect.LocalRotation) = (1, Quaternion.Identity);
        ResetFlags();
    }

    private void ResetFlags()
    {
        (FlagKrastor.Object.Active, FlagTovan.Object.Active, FlagKrastorGroup.Opacity) = (true, false, 1);
        FlagKrastor.Rect.SetAnchoredYPosition(0);
        FlagTovan.Rect.SetAnchoredYPosition(FlagBottomPositionY);
    }

    private void SetTovanFlag(string sprite, FigureType figureType, OutfitValue outfit)
    {
        FlagTovan.Sprite = Packaged.Load<Sprite>(sprite);
        Figure.SetFigureSprite(outfit, figureType);
    }

    private Sequence ShowAtTop(string sprite, FigureType figureType, OutfitValue outfit)
    {
        SetTovanFlag(sprite, figureType, outfit);
        (FlagKrastor.Object.Active, FlagTovan.Object.Active) = (false, true);
        FlagTovan.Rect.SetAnchoredYPosition(0);
        return Swinging(Raise());
    }

    private Sequence Raise() => new Sequence()
        .Append(Tween.To(() => Raised, value => Raised = value, 0, AnimateFlagUpwardsDuration).With(Ease.OutBack))
        .AppendInterval(BeforeFlagActionDelay);

    private Sequence Swinging(Sequence sequence) => sequence.AppendCall(() =>
    {
        motion?.Kill();
        motion = Turn(Swing).On(this).WhenCompleted(() => motion = Turn(-Swing).Loop(-1, LoopKind.Yoyo).On(this));

        Tween Turn(float degrees) => Tween.Angles(() => Rect.LocalRotation, value => Rect.LocalRotation = value, new(0, 0, degrees),
            SwingDuration).With(Ease.InOutSine);
    });

    internal static LevelPlayFlag Put(SceneObject parent) => Lifecycle.Build(() =>
    {
        // The mast continues below the screen.
        var height = Device.IsTablet ? 760 : 400;
        var width = height * 280 / 740f;
        var root = new SceneObject("Flag", parent);
        root.Rect.Pin(new(0.5f, 0), default, new(width, height * 0.86f));
        (root.Rect.Pivot, root.Rect.Position2) = (new(0.5f, 1), default);
        PutPicture(root, "Mast", "flag-mast").Rect.Fill(0, -height * 0.14f);
        var (krastor, tovan) = (PutFlag("Krastor"), PutFlag("Tovan"));
        krastor.Sprite = Packaged.Load<Sprite>("flag-krastor");
        var figure = PutPicture(tovan.Object, "Figure", sprite: null);
        figure.Rect.Pin(new(0.5f, 1), new(0, -height * 0.16f), new(height * 0.205f));
        return root.Add<LevelPlayFlag>(flag =>
        {
            (flag.FlagKrastor, flag.FlagKrastorGroup) = (krastor, krastor.Object.Add<UiGroup>());
            (flag.FlagTovan, flag.Figure) = (tovan, figure.Object.Add<FigureImageSelector>());
        });

        Picture PutFlag(string name)
        {
            var flag = PutPicture(root, name, sprite: null);
            flag.Rect.Pin(new(0.5f, 1), default, new(width, width * 356 / 280));
            return flag;
        }

        static Picture PutPicture(SceneObject parent, string name, string? sprite) => parent.Put<Picture>(name, picture =>
        {
            (picture.KeepsAspect, picture.CatchesTouches) = (true, false);
            if (sprite is not null) picture.Sprite = Packaged.Load<Sprite>(sprite);
        });
    });
}
