/*
 * Moves a flag up from below the lower edge of its parent, lets it swing there and takes it down
 * again. Put builds the parts, a show method picks the cloth and the figure, and Raise returns the
 * rising sequence to its caller, who owns it. Only the swinging that follows is held here. Switch
 * the object on before a show call, because Enabled puts the flag back down.
 */
using System.Numerics;
using App.Figures;
using App.UI.Figures;
using DeviceSdk.Figures;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.Navigation.Screens.LevelPlay;

/// <summary>Rises at the end of a level: with the figure that was first, or with a clock when the time was up.</summary>
public sealed class LevelPlayFlag : Component
{
    private const double AnimateFlagUpwardsDuration = 0.75, BeforeFlagActionDelay = 0.25, SwingDuration = 1;
    private const float Swing = 3;

    /// <summary>
    /// Holds the swinging alone, not the rise or the way down.
    /// </summary>
    private Tween? motion;

    [field: Designed] public Picture Cloth { get; set; } = null!;
    [field: Designed] public FigureImageSelector Figure { get; set; } = null!;

    /// <summary>Of its own height.</summary>
    private float Raised
    {
        // The pivot sits on the parent's lower edge, so the values run against the name: 1 is
        // wholly below the edge, 0 is fully up.
        get => Rect.Pivot.Y;
        set => Rect.Pivot = new(0.5f, value);
    }

    public Sequence ShowFinishedFlagTween(FigureType figureType, OutfitValue outfit)
    {
        Figure.Object.Active = true;
        Figure.SetFigureSprite(outfit, figureType);
        return Raise(LevelPlayColorScheme.Of(figureType).FlagSprite);
    }

    public Sequence ShowRaceFlagTween(FigureType figureType, OutfitValue outfit)
    {
        Figure.Object.Active = true;
        Figure.SetFigureSprite(outfit, figureType);
        return Raise("flag-race");
    }

    public Sequence ShowTimeFlagTween()
    {
        // The picture may still show the winner of an earlier level; the other two show methods
        // switch it on again.
        Figure.Object.Active = false;
        return Raise("flag-time");
    }

    public Tween AnimateFlagMastDownwards(double duration)
    {
        // The swinging would otherwise go on turning the flag while it sinks.
        motion?.Kill();
        return Tween.To(() => Raised, value => Raised = value, 1, duration).With(Ease.InBack);
    }

    protected override void Enabled()
    {
        motion?.Kill();
        (Raised, Rect.LocalRotation) = (1, Quaternion.Identity);
    }

    private Sequence Raise(string sprite)
    {
        Cloth.Sprite = Packaged.Load<Sprite>(sprite);
        // OutBack carries the pivot a little below 0 before it settles, so the flag overshoots
        // upwards.
        return new Sequence().Append(Tween.To(() => Raised, value => Raised = value, 0, AnimateFlagUpwardsDuration).With(Ease.OutBack))
            .AppendInterval(BeforeFlagActionDelay).AppendCall(StartSwinging);
    }

    private void StartSwinging()
    {
        motion?.Kill();
        motion = new Sequence().Append(Turn(Swing)).Append(Turn(-Swing)).Loop(-1).On(this);

        Tween Turn(float degrees) => Tween.Angles(() => Rect.LocalRotation, value => Rect.LocalRotation = value, new(0, 0, degrees), SwingDuration).With(Ease.InOutSine);
    }

    internal static LevelPlayFlag Put(SceneObject parent) => Lifecycle.Build(() =>
    {
        // It ends below the screen.
        var height = Device.IsTablet ? 760 : 400;
        var root = new SceneObject("Flag", parent);
        root.Rect.Pin(new(0.5f, 0), default, new(height * 280 / 740f, height * 0.86f));
        (root.Rect.Pivot, root.Rect.Position2) = (new(0.5f, 1), default);
        var cloth = root.Put<Picture>("Cloth", picture => (picture.KeepsAspect, picture.CatchesTouches) = (true, false));
        // The cloth reaches below its parent object, which keeps its foot out of sight during
        // overshoot and swing.
        cloth.Rect.Fill(0, -height * 0.14f);
        var figure = root.Put<Picture>("Figure", picture => (picture.KeepsAspect, picture.CatchesTouches) = (true, false));
        figure.Rect.Pin(new(0.5f, 1), new(0, -height * 0.16f), new(height * 0.205f));
        return root.Add<LevelPlayFlag>(flag => (flag.Cloth, flag.Figure) = (cloth, figure.Object.Add<FigureImageSelector>()));
    });
}
