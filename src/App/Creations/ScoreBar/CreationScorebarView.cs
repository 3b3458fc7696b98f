using System.Globalization;
using App.Atlases;
using App.UI.Decorations;
using App.Utility;
using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Foundation.Logging;

namespace App.Creations.ScoreBar;

/// <summary>Shows up to three round pictures at the left, and the portal and the coins at the right.</summary>
public sealed class CreationScorebarView : Component
{
    [field: Designed] public CreationScorebarHighlight HighlightRed { get; set; } = null!;
    [field: Designed] public CreationScorebarHighlight HighlightGreen { get; set; } = null!;
    [field: Designed] public CreationScorebarHighlight HighlightYellow { get; set; } = null!;
    [field: Designed] public CreationScorebarShowcase Showcase { get; set; } = null!;

    public void UpdateScorebarView(CreationScoreBarData data, int coinAmount, AtlasManagementSystem? atlasManagementSystem)
    {
        HighlightRed.UpdateScorebarHighlight(data.HighlightRed, atlasManagementSystem);
        HighlightGreen.UpdateScorebarHighlight(data.HighlightGreen, atlasManagementSystem);
        HighlightYellow.UpdateScorebarHighlight(data.HighlightYellow, atlasManagementSystem);
        Showcase.UpdateScorebarShowcase(coinAmount, data.PortalPosition, data.PortalColor);
    }
}

/// <summary>The picture of an event or of the game mode.</summary>
public sealed class CreationScorebarHighlight : Component
{
    private readonly IMoskLogger logger = new MoskLogger<CreationScorebarHighlight>();
    private AtlasManagementSystem? atlasManagementSystem;
    private string? spriteAddress;

    [field: Designed] public Shape Background { get; set; } = null!;
    [field: Designed] public Color OriginalBackgroundColor { get; set; }
    [field: Designed] public Picture Foreground { get; set; } = null!;
    [field: Designed] public Swirl Swirl { get; set; } = null!;

    public void InjectDependencies(AtlasManagementSystem atlasManagementSystem) => this.atlasManagementSystem = atlasManagementSystem;

    public void UpdateScorebarHighlight(CreationScorebarHighlightData data, AtlasManagementSystem? atlas)
    {
        atlasManagementSystem = atlas ?? atlasManagementSystem;
        Object.Active = !string.IsNullOrEmpty(data.SpriteAddress);
        UpdateForegroundSprite(data.SpriteAddress);
        if (data is { BackgroundColor: { } background, SwirlColor: { } swirl })
        {
            logger.Verbose($"Setting the highlight to match the game mode color: {background} {swirl}. Swirl enabled. ");
            Swirl.Object.Active = true;
            Background.Tint = background;
            Swirl.SetColors(swirl);
            return;
        }
        logger.Verbose($"Setting the highlight color to its original color: {OriginalBackgroundColor}");
        Background.Tint = OriginalBackgroundColor;
        Swirl.Object.Active = false;
    }

    private void UpdateForegroundSprite(string? address)
    {
        spriteAddress = address;
        if (!Object.Active) return;
        atlasManagementSystem?.GetRecapSprite(address!, sprite =>
        {
            if (this.Exists() && spriteAddress == address) Foreground.Sprite = sprite; // the bar may show another level by now
        });
    }
}

public sealed class CreationScorebarShowcase : Component
{
    [field: Designed] public Label CoinAmount { get; set; } = null!;
    [field: Designed] public Picture StraightPortal { get; set; } = null!;
    [field: Designed] public Picture AngularPortal { get; set; } = null!;

    public void UpdateScorebarShowcase(int coinAmount, PortalPosition portalPosition, PortalColor portalColor)
    {
        CoinAmount.Text = coinAmount.ToString(CultureInfo.InvariantCulture);
        StraightPortal.Object.Active = portalPosition == PortalPosition.Straight;
        AngularPortal.Object.Active = portalPosition == PortalPosition.Angular;
        StraightPortal.Sprite = AngularPortal.Sprite = Packaged.Load<Sprite>(portalColor switch
        {
            PortalColor.Green => "recap-portal-back",
            PortalColor.Yellow => "recap-portal-yellow-back",
            PortalColor.Black => "recap-portal-cannon-back",
            _ => throw new ArgumentOutOfRangeException(nameof(portalColor)),
        });
    }
}

public static class ScorebarBuilding
{
    /// <summary>Adds a score bar whose parts are all scaled to <paramref name="height"/>.</summary>
    public static CreationScorebarManager PutScorebar(this SceneObject parent, string name, float height) => Lifecycle.Build(() =>
    {
        var inset = height * 0.14f;
        var round = height - 2 * inset;
        var bar = parent.Put<Shape>(name, shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.AlmostWhite)).Object;
        bar.Rect.ExtraSize = new(0, height);
        bar.Add<Row>(row =>
        {
            row.Padding = new((int)inset, 0, (int)(height * 0.4f), 0);
            row.Spacing = height * 0.18f;
            row.Align = Align.Left;
        });
        var view = bar.Add<CreationScorebarView>(made => (made.HighlightRed, made.HighlightGreen, made.HighlightYellow) =
            (Highlight("Red", ColorLibrary.Red), Highlight("Green", ColorLibrary.Green), Highlight("Yellow", ColorLibrary.Yellow)));
        new SceneObject("Space", bar).Add<SizeHints>().FlexibleWidth = 1;
        view.Showcase = bar.Add<CreationScorebarShowcase>(made =>
        {
            (made.StraightPortal, made.AngularPortal) = (Portal("Portal", 0), Portal("Leaning portal", -18));
            Put("Coin", round).Sprite = Packaged.Load<Sprite>("pictures/coin");
            made.CoinAmount = bar.PutLabel("Coins", "0", height * 0.41f, 700);
            (made.CoinAmount.Wraps, made.CoinAmount.Stand, made.CoinAmount.Tint) = (false, TextStand.Capitals, ColorLibrary.AlmostBlack);
        });
        return bar.Add<CreationScorebarManager>(manager => manager.View = view);

        CreationScorebarHighlight Highlight(string color, Color ground)
        {
            var circle = bar.Put<Shape>(color, shape => (shape.Corners, shape.Tint) = (Corners.Pill, ground));
            circle.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (round, round));
            circle.Object.Add<Mask>();
            var swirl = circle.Object.PutSwirl(new(0.5f), round * 1.5f);
            swirl.Object.Active = false;
            var picture = circle.Object.Put<Picture>("Picture", shown => shown.KeepsAspect = true);
            picture.Rect.Fill(round * 0.14f, round * 0.14f, round * 0.14f, round * 0.14f);
            return circle.Object.Add<CreationScorebarHighlight>(made =>
            {
                made.Background = circle;
                made.OriginalBackgroundColor = ground;
                made.Foreground = picture;
                made.Swirl = swirl;
            });
        }

        Picture Portal(string name, float angle)
        {
            var picture = Put(name, round);
            picture.Rect.LocalRotation = Turn.FromAngles(0, 0, angle);
            picture.Object.Active = false;
            return picture;
        }

        Picture Put(string name, float size)
        {
            var picture = bar.Put<Picture>(name, shown => shown.KeepsAspect = true);
            picture.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (size, size));
            return picture;
        }
    });
}
