using System.Numerics;
using App.Figures.Pictures;
using App.Toys;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Play.Levels;

/// <summary>The background behind a figure: moving stripes, or squares in a race.</summary>
public sealed class LevelPlayBackground : Component
{
    public const float Calm = 60, Hurried = 300;
    private const float RepeatSize = 128;

    private Tween? movement;

    [field: Designed] public Element Ground { get; set; } = null!;
    [field: Designed] public Picture Pattern { get; set; } = null!;

    public void SetFigure(IFigureModel? figure)
    {
        Object.Active = figure is not null;
        if (figure is null) return;
        var colors = LevelPlayColorScheme.Of(figure.FigureType);
        (Ground.Tint, Pattern.Tint) = (colors.BackgroundColor, colors.StripesColor);
    }

    /// <summary>A pattern that moves already goes on from where it is.</summary>
    /// <param name="speed">In points per second.</param>
    public void Move(bool isRace, float speed)
    {
        Pattern.Sprite = Packaged.Load<Sprite>(isRace ? "level-checkers" : "level-stripes");
        if (!Object.ActiveInScene) return;
        if (movement is not { IsActive: true }) movement = Slide();
        movement.Speed = speed / Calm;
    }

    protected override void Disabled() => movement?.Kill();

    private Tween Slide()
    {
        Pattern.Rect.SetAnchoredXPosition(-RepeatSize);
        return Tween.To(() => Pattern.Rect.Position2.X, Pattern.Rect.SetAnchoredXPosition, 0, RepeatSize / Calm).With(Ease.Linear).Loop(-1)
            .On(this);
    }

    internal static LevelPlayBackground Put(SceneObject parent, string name, string? shape) => Lifecycle.Build(() =>
    {
        var ground = shape is null
            ? parent.Put<Shape>(name)
            : (Element)parent.Put<Picture>(name, picture => picture.Sprite = Packaged.Load<Sprite>(shape));
        ground.Rect.Fill();
        ground.Object.Add<Mask>();
        var pattern = ground.Object.Put<Picture>("Pattern");
        (pattern.Rect.AnchorLow, pattern.Rect.AnchorHigh, pattern.Rect.Pivot) = (Vector2.Zero, new(0, 1), new(0, 0.5f));
        (pattern.Rect.ExtraSize, pattern.Rect.Position2) = (new(1536, 0), Vector2.Zero);
        (ground.CatchesTouches, pattern.CatchesTouches) = (false, false);
        return ground.Object.Add<LevelPlayBackground>(background => (background.Ground, background.Pattern) = (ground, pattern));
    });
}
