using System.Globalization;
using System.Numerics;
using App.Play.Centre;
using App.Toys.Levels;
using App.UI.Decorations;
using App.Utility;
using App.Utility.Texts;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using ServiceSdk.Localization;

namespace App.Play.Recap;

/// <summary>A card with an event of a level and the coins that it gave.</summary>
internal sealed class RecapElement : Component
{
    private const float LargeCardMargin = 16;
    private const double ShowSeconds = 0.4, PushSeconds = 0.2, ExitSeconds = 0.35;

    private static readonly (string Prefix, Color Ground)[] grounds =
    [
        ("Platform", Color.Hex("D8EEFA")), ("Enemy", Color.Hex("FFF0D1")), ("HiddenGem", Color.Hex("EDE4FB")),
        ("Friend", Color.Hex("FBE3EC")), (nameof(GameEvent.GestureFriendshipMoment), Color.Hex("FFF0D1")),
        ("Gesture", Color.Hex("DDF2E2")), ("Color", Color.Hex("F5F5F5")), ("RaceLap", Color.Hex("DDF2E2")),
        ("RaceItemBox", Color.Hex("EDE4FB")),
        ("RaceObstacle", Color.Hex("FFE3CC")), ("RaceStart", Color.Hex("E4E9EE")), ("RaceFinish", Color.Hex("D8EEFA")),
        ("Race", Color.Hex("FFF0D1")),
    ];

    private static readonly Color behindCard = Color.Hex("D5E4EF"), friendshipMoment = Color.Hex("FBC7D8");

    /// <summary>The card's width plus the gap behind it.</summary>
    public float Pitch { get; private set; }
    public bool HasExitedRight { get; private set; }

    public void Show(bool isRace) => Grow(isRace ? Ease.OutQuad : Ease.OutBack);

    /// <summary>Shows the last card, with an elastic motion.</summary>
    public void ShowFinalCard() => Grow(Ease.OutElastic);

    /// <summary>Reacts to a new card beside this one.</summary>
    public void Push() =>
        Tween.Punch(() => Rect.LocalScale, value => Rect.LocalScale = value, new(-0.06f, 0.04f, 0), PushSeconds, vibrato: 2).On(this);

    public void ExitRight()
    {
        HasExitedRight = true;
        Tween.To(() => Rect.Position2, value => Rect.Position2 = value, new Vector2(Device.Points.X * 1.5f, 0), ExitSeconds)
            .With(Ease.InQuad).On(this);
    }

    /// <summary>Hides the card and puts it at the start of its row, before it appears.</summary>
    public RecapElement Hide()
    {
        (Rect.AnchorLow, Rect.AnchorHigh, Rect.Pivot) = (new(0, 0.5f), new(0, 0.5f), new(0, 0.5f));
        Object.Get<UiGroup>()!.Opacity = 0;
        return this;
    }

    private void Grow(Ease ease)
    {
        HasExitedRight = false;
        Object.Get<UiGroup>()!.Opacity = 1;
        Rect.LocalScale = new(0.6f, 0.6f, 1);
        Tween.To(() => Rect.LocalScale, value => Rect.LocalScale = value, Vector3.One, ShowSeconds).With(ease).On(this);
    }

    /// <param name="gameMode">The game mode that was active; its coins are shown in its colours.</param>
    /// <param name="scale">1 on a tablet.</param>
    public static RecapElement Put(SceneObject parent, RecapGameEvent told, GameModeViewData? gameMode, float width, float height,
        float scale)
    {
        var look = told.GameEvent == GameEvent.AppGameModeCoins ? gameMode : null;
        var (inset, radius, below) = (12 * scale, 24 * scale, height * 0.24f);
        var isFriendshipMoment = told.GameEvent == GameEvent.GestureFriendshipMoment;
        var card = PutCard(parent, told.GameEvent.ToString(), width, height, scale, look?.BackgroundColor ?? ColorLibrary.White,
            told.IsStacked ? isFriendshipMoment ? friendshipMoment : behindCard : null);
        var frame = card.Put<Shape>("Frame", shape =>
        {
            shape.Corners = 16 * scale;
            shape.Tint = look?.BackgroundColor ?? GroundOf(told);
        }).Object;
        frame.Rect.Fill(inset, below, inset, inset);
        frame.Add<Mask>();
        if (look is not null)
        {
            frame.PutSwirl(new(0.5f), height * 1.6f).SetColors(look.SwirlArmsColor);
            var icon = frame.PutModePicture();
            icon.Object.Add<Atlases.AtlasPicture>(atlas => atlas.SpriteName = look.SpriteAddressActive);
        }
        else
        {
            if (told.GameEvent is >= GameEvent.RaceStart and <= GameEvent.RaceObstacle) PutSquares(frame, scale);
            if (isFriendshipMoment) PutEllipse(frame);
            PutPicture(frame, Packaged.Load<Sprite>(told.GameEvent.ToString()) ?? Packaged.Load<Sprite>("pictures/coin"), inset);
        }

        if (told.GameEvent is GameEvent.ItemsCustomizableBlock1 or GameEvent.ItemsCustomizableBlock2) PutCustomizableIcon(frame, scale);

        var details = PutDetails(card, below, scale);
        if (SecondsOf(told.CustomBlockSetting) is { } seconds) PutText($"+{LocalizationManagerFacade.CurrentLocale.WriteSeconds(seconds)}");
        else
        {
            var side = below * 0.52f;
            details.Put<Picture>("Coin", coin =>
            {
                coin.Sprite = Packaged.Load<Sprite>(SignOf(told.CustomBlockSetting) ?? "pictures/coin");
                coin.KeepsAspect = true;
            })
                .Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (side, side));
            if (told.Coins > 1) PutText(string.Create(CultureInfo.InvariantCulture, $"x{told.Coins}"));
        }
        return Finish(card, scale);

        void PutText(string text) =>
            PutCount(details, text, below, look is null ? ColorLibrary.AlmostBlack : ColorLibrary.InkOn(look.BackgroundColor));
    }

    /// <summary>A card with one of the level's rules, shown before its events.</summary>
    public static RecapElement PutRule(SceneObject parent, RuleCard rule, float width, float height, float scale)
    {
        var (inset, below) = (12 * scale, rule.Text.Length > 0 ? height * 0.24f : 12 * scale);
        var card = PutCard(parent, "Rule", width, height, scale, ColorLibrary.Yellow, behind: null);
        var frame = card.Put<Shape>("Frame", shape => shape.Corners = 16 * scale).Object;
        frame.Rect.Fill(inset, below, inset, inset);
        PutPicture(frame, Packaged.Load<Sprite>(rule.Sprite), 2 * inset);
        if (rule.Text.Length > 0) PutCount(PutDetails(card, below, scale), rule.Text, below, ColorLibrary.AlmostBlack);
        return Finish(card, scale);
    }

    /// <param name="behind">The colour of a second card behind this one; null for a single card.</param>
    private static SceneObject PutCard(SceneObject parent, string name, float width, float height, float scale, Color ground, Color? behind)
    {
        var radius = 24 * scale;
        var card = new SceneObject(name, parent);
        card.Add<SizeHints>(hints => (hints.Width, hints.Height) = (width, height));
        card.Rect.ExtraSize = new(width, height);
        if (behind is { } tint)
        {
            var stacked = card.Put<Shape>("Stacked", shape =>
            {
                shape.Corners = radius;
                shape.Tint = tint;
                shape.Shadow = 4 * scale;
            });
            stacked.Rect.Fill(14 * scale, -10 * scale, 14 * scale, 14 * scale);
        }
        card.Put<Shape>("Ground", shape => (shape.Corners, shape.Tint, shape.Shadow) = (radius, ground, 4 * scale)).Rect.Fill();
        return card;
    }

    private static void PutPicture(SceneObject frame, Sprite? sprite, float inset) =>
        frame.Put<Picture>("Picture", shown => (shown.Sprite, shown.KeepsAspect) = (sprite, true)).Rect.Fill(inset, inset, inset, inset);

    /// <summary>A wide ellipse below the picture, on which two friends could stand.</summary>
    private static void PutEllipse(SceneObject frame)
    {
        var ellipse = frame.Put<Shape>("Ellipse", static shape => (shape.Corners, shape.Tint) = (Corners.Pill, friendshipMoment));
        (ellipse.Rect.AnchorLow, ellipse.Rect.AnchorHigh, ellipse.Rect.ExtraSize) = (new(-0.15f, -0.45f), new(1.15f, 0.5f), default);
    }

    /// <summary>Shows that the child has chosen what the block does.</summary>
    private static void PutCustomizableIcon(SceneObject frame, float scale)
    {
        var circle = frame.Put<Shape>("Customizable", static shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Blue));
        circle.Rect.Pin(new(1), new(-8 * scale), new(44 * scale));
        PutPicture(circle.Object, Packaged.Load<Sprite>("icons/gear"), 8 * scale);
    }

    /// <summary>A checkered pattern, like the markings of a race course.</summary>
    private static void PutSquares(SceneObject frame, float scale)
    {
        var squares = frame.Put<Picture>("Squares", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("level-checkers");
            picture.Style = PictureStyle.Tiled;
            picture.Tint = ColorLibrary.Night.WithOpacity(0.06f);
        });
        squares.Rect.Fill();
        squares.PixelsPerUnitFactor = 4 / scale;
    }

    private static SceneObject PutDetails(SceneObject card, float below, float scale)
    {
        var details = new SceneObject("Details", card);
        details.Rect.Fill();
        (details.Rect.AnchorHigh, details.Rect.ExtraSize, details.Rect.Position2) = (new(1, 0), new(0, below), new(0, below / 2));
        details.Add<Row>(row => (row.Spacing, row.Align) = (8 * scale, Align.Middle));
        return details;
    }

    private static void PutCount(SceneObject details, string text, float below, Color ink)
    {
        var label = details.PutLabel("Count", text, MathF.Max(below * 0.36f, Device.IsTablet ? 22 : 14), 700);
        (label.Tint, label.Wraps, label.Stand) = (ink, false, TextStand.Capitals);
    }

    private static RecapElement Finish(SceneObject card, float scale)
    {
        card.Add<UiGroup>(group => group.CatchesTouches = false);
        return card.Add<RecapElement>(element => element.Pitch = card.Rect.Width + LargeCardMargin * scale);
    }

    private static Color GroundOf(RecapGameEvent told) =>
        Array.Find(grounds,
            ground => told.GameEvent.ToString().StartsWith(ground.Prefix, StringComparison.Ordinal)) is { Prefix: not null } known
            ? known.Ground
            : Color.Hex("FFF0D1");

    private static int? SecondsOf(CustomBlockSetting setting) => setting switch
    {
        CustomBlockSetting.Add10Seconds => 10,
        CustomBlockSetting.Add15Seconds => 15,
        CustomBlockSetting.Add30Seconds => 30,
        _ => null,
    };

    /// <summary>The icon for the setting of a choice block; null if the block gives coins.</summary>
    private static string? SignOf(CustomBlockSetting setting) => setting switch
    {
        CustomBlockSetting.StarBonus => "block-star",
        CustomBlockSetting.ZedevuZareruze => "block-shield",
        CustomBlockSetting.Rivovedo => "block-heart",
        CustomBlockSetting.EnterHurryUpMode => "block-hurry",
        _ => null,
    };
}
