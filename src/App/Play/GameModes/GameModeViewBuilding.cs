using System.Numerics;
using App.UI.Decorations;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using static Engine.Motion.Condition;

namespace App.Play.GameModes;

/// <summary>Common parts for the views of all game modes.</summary>
internal static class GameModeViewBuilding
{
    private const float CoinsShown = 2.4f, CoinsMove = 0.25f;

    private static readonly StateTable coinTable = new StateTable()
        .State("Hidden", new Clip("Hidden", 0).Pose(static (popup, _) => ShowPopup(popup, 0)))
        .State("Shown", new Clip("Shown", CoinsShown)
            .Curve(new(new CurveKey(0, 0), new(CoinsMove, 1), new(CoinsShown - CoinsMove, 1), new(CoinsShown, 0)), ShowPopup))
        .Go("Hidden", "Shown", Trigger(GameModeView.ShowTrigger)).GoAtEnd("Shown", "Hidden");

    /// <summary>The height of the screen. The pictures are drawn for a height of 800.</summary>
    public static float Height => Device.Points.Y;
    public static float Scale => Height / 800;

    /// <summary>Creates a view with its background colour and swirl, which fill the screen.</summary>
    public static T New<T>(string name, float swirlAt, Action<SceneObject> fill, Action<T> design) where T : GameModeView, new()
    {
        var root = SceneObject.NewUi(name);
        root.Rect.Fill();
        var ground = root.Put<Shape>("Background");
        ground.Rect.Fill();
        var swirl = root.PutSwirl(new(swirlAt, 0.5f), Device.Points.X * 1.72f);
        fill(root);
        var (popup, score) = PutCoins(root);
        foreach (var element in root.AllBelow<Element>(Inactive.Include)) element.CatchesTouches = false;
        return root.Add<T>(view =>
        {
            view.Background = ground;
            view.Swirl = swirl;
            view.CoinPopup = popup;
            view.CoinScore = score;
            design(view);
        });
    }

    public static Picture PutSprite(this SceneObject parent, string name, string sprite) =>
        parent.Put<Picture>(name, picture => (picture.Sprite, picture.KeepsAspect) = (Packaged.Load<Sprite>(sprite), true));

    /// <summary>Adds a picture along the lower edge, as wide as the screen.</summary>
    public static Picture PutStrip(this SceneObject parent, string name, string sprite, float height)
    {
        var strip = parent.Put<Picture>(name, picture => picture.Sprite = Packaged.Load<Sprite>(sprite));
        strip.Rect.Pin(default, default, new(0, height * Scale));
        strip.Rect.AnchorHigh = Vector2.UnitX;
        return strip;
    }

    /// <summary>Places the lower centre of a picture at a point that is measured from the screen's lower edge.</summary>
    public static T StandAt<T>(this T thing, float x, float y, float width, float height) where T : Component
    {
        thing.Rect.Pin(new(x, 0), default, new Vector2(width, height) * Scale);
        (thing.Rect.Pivot, thing.Rect.Position2) = (new(0.5f, 0), new(0, y * Scale));
        return thing;
    }

    private static (StateAnimator Popup, Label Score) PutCoins(SceneObject root)
    {
        var (height, coin) = Device.IsTablet ? (96, 72) : (60, 44);
        var pill = root.Put<Shape>("Coins", shape => (shape.Corners, shape.Shadow) = (Corners.Pill, 8));
        pill.Rect.Pin(new(0.5f, 0.84f), default, new(200, height));
        pill.Rect.Pivot = new(0.5f);
        pill.Object.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (new(height / 8, 0, height / 3, 0), height / 6, Align.Middle));
        pill.Object.Add<FitContent>(fit => fit.Width = Fit.Preferred);
        pill.Object.PutSprite("Coin", "pictures/coin").Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (coin, coin));
        var score = pill.Object.PutLabel("Score", "0", height * 0.66f, 700);
        (score.Tint, score.Wraps, score.Stand) = (ColorLibrary.DarkBlue, false, TextStand.Capitals);
        pill.Object.Add<UiGroup>(group => group.Opacity = 0);
        return (pill.Object.Add<StateAnimator>(animator => animator.Table = coinTable), score);
    }

    private static void ShowPopup(SceneObject popup, float part)
    {
        popup.Get<UiGroup>()!.Opacity = part;
        popup.Rect.LocalScale = new(0.8f + 0.2f * part, 0.8f + 0.2f * part, 1);
    }
}
