/*
 * Draws the loading screen: a background, a product picture and a row of bricks for the progress.
 * Show resets the progress and activates the object; SetProgress turns a fraction into a number of
 * full bricks, and ShowBricks colours them and lets the last one blink. Hide releases what Show
 * has begun. The template builds the object tree and hands over the parts that this class changes,
 * and the flight methods move the picture and fade the groups.
 */
using System.Numerics;
using DesignSystem.Tokens;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Chrome.LoadingScreen;

/// <summary>Shows the progress as a row of bricks that fills from the left and never goes back; the last full one blinks.</summary>
public sealed partial class LoadingScreenPresentation : Presentation
{
    /// <summary>In seconds. Short loads come without blinking, which would have each frame drawn while the set needs the time.</summary>
    private const double BlinkDuration = 0.3, BeforeBlinking = 1;

    private Color full = Colors.Yellow200, empty = Color.Hex("C9DFF0");
    private Tween? blink;
    /// <summary>
    /// The handle for the high refresh rate, held from Show to Hide.
    /// </summary>
    private IDisposable? moving;
    private float progress;
    /// <summary>
    /// The number of full bricks that was last drawn; 0 means none since the last Show.
    /// </summary>
    private int filled;

    public event Action? BackKeyPressed;

    [field: Designed] internal UiGroup Whole { get; set; } = null!;
    [field: Designed] internal UiGroup Ground { get; set; } = null!;
    [field: Designed] internal Shape GroundColor { get; set; } = null!;
    [field: Designed] internal Picture GroundPicture { get; set; } = null!;
    [field: Designed] internal Picture Product { get; set; } = null!;
    [field: Designed] internal List<Picture> Bricks { get; set; } = [];

    public override void Show(Action? onComplete = null)
    {
        // Also restores the opacity and the picture's place, which an earlier fade or flight may
        // have changed.
        StopFlight();
        Object.Active = true;
        // A second Show without a Hide keeps the handle it has, so that a single Dispose releases
        // it.
        moving ??= BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        (progress, filled) = (0, 0);
        // The count of full bricks has just become 0 and the first brick is always full, so this
        // call redraws the row.
        SetProgress(0);
        base.Show(onComplete);
    }

    public override void Hide(Action? onComplete = null)
    {
        StopFlight();
        blink?.Kill();
        moving?.Dispose();
        (blink, moving) = (null, null);
        Object.Active = false;
        base.Hide(onComplete);
    }

    /// <summary>
    /// With 10 bricks, 0.35 gives 3 + 1 = 4 full ones, and 0.9 already fills all 10; at 1 the sum
    /// is 11 and is clamped. The small addition keeps a product just below a whole number, through
    /// rounding, from losing a brick.
    /// </summary>
    public void SetProgress(float progress)
    {
        if (progress < this.progress) return;
        this.progress = progress;
        // The first brick is always full.
        var now = Math.Clamp((int)(progress * Bricks.Count + 1e-3f) + 1, 1, Bricks.Count);
        // Leaves the blinking alone while the count stays the same; a redraw would restart it
        // together with its delay.
        if (now == filled) return;
        filled = now;
        ShowBricks();
    }

    public void SetLoadingBarColors(Color full, Color empty)
    {
        (this.full, this.empty) = (full, empty);
        // Repaints at once. Before the first Show no brick is full, so all get the empty colour
        // and none blinks.
        ShowBricks();
    }

    public void SetBackgroundColor(Color color) => GroundColor.Tint = color;

    public void SetBackgroundImage(Sprite? picture)
    {
        GroundPicture.Sprite = picture;
        // Without a picture the object is switched off, and the plain ground colour is seen.
        GroundPicture.Object.Active = picture is not null;
    }

    public void SetProductImage(Sprite? picture)
    {
        Product.Sprite = picture;
        Product.Object.Active = picture is not null;
    }

    /// <summary>Handles the escape key after all others, because a pop-up in front of this screen has priority.</summary>
    protected override void Late()
    {
        if (Keys.TakeStroke(Key.Escape)) BackKeyPressed?.Invoke();
    }

    private void ShowBricks()
    {
        // The old tween must stop before the colours are set, or it would go on tinting a brick
        // that should now be steadily full.
        blink?.Kill();
        for (var i = 0; i < Bricks.Count; i++) Bricks[i].Tint = i < filled ? full : empty;
        // Loops without end between the full and the empty colour until the next redraw or Hide
        // kills it.
        if (filled > 0) blink = Bricks[filled - 1].TintTo(empty, BlinkDuration).Loop(-1, LoopKind.Yoyo).After(BeforeBlinking);
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class LoadingScreenTemplate
{
    private const int BrickCount = 10;

    public static LoadingScreenPresentation Make()
    {
        var root = SceneObject.NewUi("LoadingScreen");
        root.Rect.Fill();
        // Stays inactive until Show; until then HideAfterFinished returns a completed task.
        root.Active = false;
        root.Add<Canvas>();
        // There are two groups: this one fades the whole screen at the end, and the one on the
        // ground fades only the background during a flight.
        var whole = root.Add<UiGroup>();
        var ground = root.Put<UiGroup>("Ground");
        ground.Rect.Fill();
        var color = ground.Object.Add<Shape>(static shape => shape.Tint = Color.Hex("8ABADA"));
        var picture = ground.Object.Put<Picture>("Picture");
        picture.Rect.Fill();
        // A child of the root and not of the ground, so the picture stays opaque while the
        // background fades.
        var product = root.Put<Picture>("Product", static product => product.KeepsAspect = true);
        (product.Rect.AnchorLow, product.Rect.AnchorHigh) = (new(0.15f, 0.31f), new(0.85f, 0.93f));
        product.Rect.ExtraSize = Vector2.Zero;
        picture.Object.Active = product.Object.Active = false;

        // The bricks must be direct children of this row, because SetFlight hides the row as the
        // parent of the first brick.
        var bar = root.Put<Row>("Bricks", static row => (row.SizesWidth, row.SizesHeight, row.Align) = (false, false, Align.Middle));
        // On a phone a brick measures 42 by 36 instead of 70 by 60, and the spacing shrinks with
        // it.
        var size = new Vector2(70, 60) * (Device.IsTablet ? 1 : 0.6f);
        bar.Spacing = size.X * 0.086f;
        (bar.Rect.AnchorLow, bar.Rect.AnchorHigh, bar.Rect.ExtraSize) = (new(0, 0.21f), new(1, 0.21f), new(0, size.Y));
        var bricks = new List<Picture>();
        for (var i = 0; i < BrickCount; i++)
        {
            var brick = bar.Object.Put<Picture>($"Brick {i + 1}",
                static brick => brick.Sprite = Packaged.Load<Sprite>("DesignSystem/Loading/Brick"));
            brick.Rect.ExtraSize = size;
            brick.Object.Put<Picture>("Shade",
                static shade => shade.Sprite = Packaged.Load<Sprite>("DesignSystem/Loading/BrickShade")).Rect.Fill();
            // The list must run from left to right, because SetProgress and ShowBricks fill it by
            // index.
            bricks.Add(brick);
        }
        return root.Add<LoadingScreenPresentation>(one =>
        {
            one.Whole = whole;
            one.Ground = ground;
            one.GroundColor = color;
            one.GroundPicture = picture;
            one.Product = product;
            one.Bricks = bricks;
        });
    }
}
