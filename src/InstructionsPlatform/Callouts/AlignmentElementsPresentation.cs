/*
 * Builds a card that shows a part at true scale, with its length, a numbered ruler and a badge for
 * the scale. ShowPart clears the card, takes the picture and lets Arrange work out one unit length
 * that part and ruler share, then puts in the pieces. If the panel was hidden, the pieces add
 * themselves to the entrance sequence in the order in which they are made; otherwise they appear
 * at once. EachFrame arranges the card again from the stored length and ratio when the real unit
 * changes. SetUp has to come first, as it brings the image service.
 */
using System.Globalization;
using System.Numerics;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Machine;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Themes;
using ModelToolkit.Model;

namespace InstructionsPlatform.Callouts;

/// <summary>
/// A card with a part in its real size and a ruler below it. If the screen is too small or its size is unknown, part and ruler
/// are scaled together and the card says so.
/// </summary>
public sealed class AlignmentElementsPresentation : Presentation
{
    /// <summary>
    /// A horizontal line with a short stroke at each end; the buttons in the parts panel use it
    /// too.
    /// </summary>
    internal const string Measure = "M3 24 H45 M3 16 V32 M45 16 V32";

    private const float UnitMillimetres = 8, MillimetresOfInch = 25.4f;
    /// <summary>
    /// The limit in pixels for each side of the part's picture.
    /// </summary>
    private const int LongestPicture = 2048;
    private const double FadeSeconds = 0.25, UnitSeconds = 0.1, FillSeconds = 0.5;

    private IImageService? images;
    /// <summary>
    /// Reused from part to part: each snapshot takes the last one and returns the one to keep. It
    /// is given back when the card hides.
    /// </summary>
    private RenderTarget? texture;
    /// <summary>
    /// What the card was last arranged with. The unit is the real one, not the reduced one, so that
    /// EachFrame can compare it.
    /// </summary>
    private (float Length, float Ratio, float Unit) shown;

    /// <summary>Brings in the pieces of the first card one after the other; null if all are shown at once.</summary>
    private Sequence? entrance;

    /// <summary>The culture for numbers on the ruler.</summary>
    internal CultureInfo Numbers => LocalizationService?.GetCurrentLocale() ?? CultureInfo.InvariantCulture;

    [field: Designed] internal UiGroup Panel { get; set; } = null!;
    [field: Designed] internal Picture Ground { get; set; } = null!;
    [field: Designed] internal Shape Card { get; set; } = null!;

    /// <summary>The real length of a building unit in points.</summary>
    internal static float RealUnit => UnitMillimetres / MillimetresOfInch * Window.GlassDpi / Device.Density;

    private static float Scale => Device.IsTablet ? 1 : 0.7f;

    public override bool IsShowing() => Panel.Object.Active;
    public override bool IsHidden() => !IsShowing();

    public void SetUp(IImageService? imageService, FranchiseData theme)
    {
        images = imageService;
        Ground.Sprite = theme.LoadBackgroundImage();
    }

    public void ShowPart(AlignmentBrick part, SceneBrick brick)
    {
        Clear();
        // Only a hidden panel gets an entrance. Paging from part to part swaps the pieces at once.
        if (!Panel.Object.Active)
        {
            (Panel.Object.Active, Panel.Opacity) = (true, 0);
            Fade(Panel, FadeSeconds);
            // Has to exist before Arrange, because the pieces append themselves to it while they
            // are made.
            entrance = new();
        }
        // The picture is taken before Arrange runs, so the texture is ready when the part is put
        // in.
        Arrange(part.ZekoLength, TakePicture(part, brick));
        // Without an entrance the whole chain is skipped, and no high refresh rate is requested
        // either.
        entrance?.On(this).WhenEnded(BeginHighRefreshRate(HighRefreshRateType.TwoDimensional).Dispose);
    }

    /// <summary>Updates the card when the window or the screen has changed its size.</summary>
    protected override void EachFrame()
    {
        base.EachFrame();
        if (!IsShowing() || shown.Unit == RealUnit) return;
        // This ends a running entrance too, so the new pieces are visible at once. The picture is
        // not taken again, just shown at the new size.
        Clear();
        Arrange(shown.Length, shown.Ratio);
    }

    public override void HideImmediate()
    {
        Clear();
        Panel.Object.Active = false;
        texture?.GiveBack();
    }

    /// <summary>The count of numbered units on the ruler: one more than the part's length, except for multiples of ten.</summary>
    internal static int GetNumberOfBricks(float length) => Math.Clamp((int)length + (length % 10 == 0 ? 0 : 1), 6, 32);

    private void Clear()
    {
        // Stopped before the pieces are destroyed, as its animations write to them.
        entrance?.Kill();
        entrance = null;
        while (Card.Object.ChildCount > 0) Card.Object.Children[0].DestroyNow();
    }

    private static Tween Fade(UiGroup group, double seconds) =>
        Tween.To(() => group.Opacity, value => group.Opacity = value, 1, seconds).On(group);

    /// <summary>Fades a piece in when all earlier ones are there.</summary>
    private void BringIn(SceneObject piece, double seconds)
    {
        // Without an entrance the piece keeps its full opacity and gets no group.
        if (entrance is null) return;
        var group = piece.Add<UiGroup>();
        group.Opacity = 0;
        entrance.Append(Fade(group, seconds));
    }

    /// <summary>Lets a piece grow from its middle when all earlier ones are there.</summary>
    private void GrowIn(Shape piece)
    {
        if (entrance is null) return;
        BringIn(piece.Object, FadeSeconds);
        var rect = piece.Rect;
        // Moves the position to the middle so that the piece stays in place when its pivot
        // changes. From pivot 0 at 20 with a width of 100 it goes to 70. It has to run before the
        // next line, as it needs the old pivot, and after the piece has its size.
        rect.Position2 += (new Vector2(0.5f) - rect.Pivot) * rect.ExtraSize;
        rect.Pivot = new(0.5f);
        piece.Place.LocalScale = new(0.1f);
        // Joined to the fade that BringIn has just appended, so both run together.
        entrance.Join(piece.Place.ScaleTo(1, FadeSeconds));
    }

    /// <summary>Takes the picture from the front and returns the part's height relative to its length.</summary>
    private float TakePicture(AlignmentBrick part, SceneBrick brick)
    {
        var made = images is null ? null
            : SceneBrickFactory.CreateBrick(brick.Draft, brick.Brick, null, part.DesignId, null, useFirstPart: true,
                useDefaultGeometry: true, buildCollisionVolumes: false);
        // A ratio of 0 tells Arrange that there is no picture; the ruler and the length are still
        // shown.
        if (made is null) return 0;
        // Turned before both snapshots, so that the measured ratio fits the final picture.
        made.Place.Rotation = part.Type == AlignmentBrick.BrickType.Axle ? Turn.FromAngles(0, 90, 0) : Quaternion.Identity;
        try
        {
            // The first picture only measures the height of the part. The second has twice the pixels that it covers, which
            // makes its edges smooth.
            (texture, var ratio) = images!.GetAlignmentElementSnapshot(made, texture, 1, (16, 16));
            // Length in points times density gives pixels, doubled and kept between 16 and 2048. A
            // length of 7 with a unit of 20 points and a density of 2 gives 560; a length of 32
            // would give 2560 and is cut to 2048. The height follows from the limited width.
            var wide = Math.Clamp(part.ZekoLength * RealUnit * Device.Density * 2, 16, LongestPicture);
            texture.Resize((int)wide, (int)Math.Clamp(wide * ratio, 16, LongestPicture));
            images.GetAlignmentElementSnapshot(made, texture, 1, null);
            return ratio;
        }
        finally { made.Object.DestroyNow(); }
    }

    /// <summary>
    /// Works out all sizes in points, measured from the card's lower left corner, and then makes
    /// the pieces. A ratio of 0 means that there is no picture.
    /// </summary>
    private void Arrange(float length, float ratio)
    {
        shown = (length, ratio, RealUnit);
        var edge = 24 * Scale;
        var panel = 136 * Scale;
        var mark = 96 * Scale;
        var bar = Device.IsTablet ? 120 : 104;
        // The room left of the ruler for the length panel and right of it for the sign, margins
        // included. At full scale that is 208 and 192.
        var (before, after) = (edge + panel + 2 * edge, mark + 4 * edge);
        // The most room that part and ruler can get, without the navigation bar at the bottom and
        // the margins.
        var most = new Vector2(Device.Points.X - 2 * edge - before - after, Device.Points.Y - bar - 5 * edge);
        var (strip, gap, text) = (28 * Scale, 24 * Scale, 20 * Scale);

        // Units beyond the part's end are shown only if there is room.
        var units = GetNumberOfBricks(length);
        while (units > length && units - 1 >= length && units * RealUnit > most.X) units--;
        // Length 7 starts with 8 units and falls to 7 if eight do not fit, while 5.5 keeps 6,
        // since 5 would not cover it. A length of 40 has 32 units, so here the part is the longer
        // one.
        var longest = MathF.Max(units, length);
        var below = gap + strip + text * 1.8f;
        // The smallest of three: the real unit, the one that fits the width and, with a picture,
        // the one that fits the height. With a real unit of 20, 8 units and 120 points of room, it
        // becomes 15 for both part and ruler.
        var unit = MathF.Min(RealUnit, MathF.Min(most.X / longest, ratio > 0 ? (most.Y - 2 * edge - below) / (length * ratio) : RealUnit));
        // The small tolerance keeps rounding from marking a real size as reduced.
        var (picture, isReal) = (new Vector2(length, length * ratio) * unit, unit > RealUnit * 0.999f);

        var size = new Vector2(MathF.Max(760 * Scale, before + longest * unit + after),
            MathF.Min(MathF.Max(372 * Scale, picture.Y + below + 4 * edge), most.Y + edge));
        // Centred in the space above the bar: with a screen height of 800, a bar of 120 and a card
        // of 400, its lower edge is at 260, which leaves 140 above and below.
        Card.Rect.Pin(new(0.5f, 0), new(0, bar + (Device.Points.Y - bar - size.Y) / 2), size);
        // Width that the ruler does not need is shared equally between its two sides.
        var left = before + (size.X - before - after - longest * unit) / 2;
        var top = (size.Y + picture.Y + below) / 2; // of the part, from the card's lower edge

        // The order of these calls is also the order of the entrance. The part is not animated
        // itself and comes in with the panel.
        PutLength(length, new(edge), new(panel, size.Y - 2 * edge));
        if (ratio > 0)
        {
            var shown = Card.Object.Put<TexturePicture>("Part", one => (one.Texture, one.CatchesTouches) = (texture, false));
            shown.Rect.Pin(Vector2.Zero, new(left, top - picture.Y), picture);
        }
        PutRuler(length, units, unit, new(left, top - picture.Y - gap - strip), strip, text);
        PutSign("Right", Colors.Green900, LineIcon.Check, new(size.X - 2 * edge - mark / 2, size.Y / 2), mark);
        PutBadge(isReal, Window.IsGlassMeasured);
    }

    private void PutLength(float length, Vector2 at, Vector2 size)
    {
        var ground = Card.Object.Put<Shape>("Length", static shape =>
        {
            shape.Tint = Colors.Gray50;
            shape.Corners = 24;
            shape.CatchesTouches = false;
        });
        ground.Rect.Pin(Vector2.Zero, at, size);
        var number = ground.Object.PutLabel("Text", length.ToString(Numbers), 64 * Scale, 700);
        number.Tint = Colors.OffBlack;
        number.Align = TextAlign.Centre;
        number.Stand = TextStand.Middle;
        number.Wraps = false;
        number.CatchesTouches = false;
        number.Rect.Pin(new(0.5f), new(0, 18 * Scale), new(size.X, 80 * Scale));
        GrowIn(ground);
        ground.Object.Put<LineIcon>("Line", static icon =>
        {
            icon.Path = Measure;
            icon.Tint = Colors.OffBlack;
            icon.Size = 84 * Scale;
            icon.Width = 3;
            icon.CatchesTouches = false;
        })
            .Rect.Pin(new(0.5f), new(0, -36 * Scale), new(84 * Scale));
    }

    /// <summary>Draws the numbered units, and over them a green bar as long as the part.</summary>
    private void PutRuler(float length, int units, float unit, Vector2 at, float height, float text)
    {
        const float Between = 2;
        for (var i = 0; i < units; i++)
        {
            var mark = PutBar("Unit", Colors.Gray100, at + new Vector2(i * unit, 0), new(unit - Between, height));
            var number = mark.Object.PutLabel("Number", string.Create(CultureInfo.InvariantCulture, $"{i + 1}"),
                MathF.Min(text, unit * 0.6f), 700);
            // Numbers up to the part's end are darker. With a length of 5.5 this includes the 6,
            // as the part reaches into that unit.
            number.Tint = i < length ? Colors.OffBlack : Colors.Gray900;
            number.Align = TextAlign.Centre;
            number.Stand = TextStand.Middle;
            number.Wraps = false;
            number.CatchesTouches = false;
            // Hangs below the bar, from 1.7 to 0.3 text sizes under it, which fits into the 1.8
            // that Arrange reserves.
            number.Rect.Pin(Vector2.Zero, new(0, text * -1.7f), new(unit, text * 1.4f));
            BringIn(mark.Object, UnitSeconds);
        }
        // Made after the units, so it lies over them. The gap is taken off so that it ends with
        // the last covered unit: with length 7 and unit 20 both end at 138.
        var covered = PutBar("Covered", Colors.Green900, at, new(length * unit - Between, height));
        // Cuts off the lines inside while the bar is still narrower than its final width.
        covered.Object.Add<Mask>();
        // Each line lies over a gap between two units, for a unit of 20 first from 18 to 20, so
        // the bar can still be counted.
        for (var i = 1; i < length; i++)
            covered.Object.Put<Shape>("Line", static line => (line.Tint, line.CatchesTouches) = (Color.White.WithOpacity(0.6f), false))
                .Rect.Pin(new(0, 0.5f), new(i * unit - Between, 0), new(Between, height / 2));
        if (entrance is null) return;
        var (rect, width) = (covered.Rect, covered.Rect.ExtraSize.X);
        // The full width was read just before, as the target of the growth. The bar fills after
        // all units have come in, because it is appended after them.
        rect.SetWidth(0);
        entrance.Append(Tween.To(() => rect.ExtraSize.X, rect.SetWidth, width, FillSeconds).On(covered));

        Shape PutBar(string name, Color color, Vector2 low, Vector2 size)
        {
            var made = Card.Object.Put<Shape>(name, shape =>
            {
                shape.Tint = color;
                shape.Corners = MathF.Min(4, unit / 6);
                shape.CatchesTouches = false;
            });
            made.Rect.Pin(Vector2.Zero, low, size);
            return made;
        }
    }

    private void PutSign(string name, Color color, string path, Vector2 middle, float side)
    {
        var sign = Card.Object.Put<Shape>(name, shape => (shape.Tint, shape.Corners, shape.CatchesTouches) = (color, Corners.Pill, false));
        sign.Rect.Pin(Vector2.Zero, middle - new Vector2(side / 2), new(side));
        sign.Object.Put<LineIcon>("Sign", icon =>
        {
            icon.Path = path;
            icon.Tint = Color.White;
            icon.Size = side * 0.7f;
            icon.Width = 6;
            icon.CatchesTouches = false;
        })
            .Rect.Pin(new(0.5f), Vector2.Zero, new(side * 0.7f));
        GrowIn(sign);
    }

    /// <summary>
    /// A reduced size shows "1:1" crossed out. A real size shows plain "1:1" if the screen's
    /// measure is sure, and with "≈" if it is not.
    /// </summary>
    private void PutBadge(bool isReal, bool isSure)
    {
        var pill = Card.Object.Put<Shape>(!isReal ? "NotRealSize" : isSure ? "RealSize" : "AboutRealSize", static shape =>
        {
            shape.Tint = Color.Hex("222222");
            shape.Corners = Corners.Pill;
            shape.CatchesTouches = false;
        });
        // The pill is 56 high and starts 28 below the card, so it straddles the card's lower edge.
        pill.Rect.Pin(new(0.5f, 0), new(0, -28 * Scale), new Vector2(112, 56) * Scale);
        var text = pill.Object.PutLabel("Text", isReal && !isSure ? "≈ 1:1" : "1:1", 24 * Scale, 700);
        text.Tint = Color.White;
        text.Align = TextAlign.Centre;
        text.Stand = TextStand.Middle;
        text.CatchesTouches = false;
        text.Rect.Fill();
        GrowIn(pill);
        if (!isReal)
            pill.Object.Put<LineIcon>("Crossed", static icon =>
            {
                icon.Path = "M3 36 L45 12";
                icon.Tint = Colors.Red900;
                icon.Size = 64 * Scale;
                icon.Width = 4;
                icon.CatchesTouches = false;
            })
                .Rect.Pin(new(0.5f), Vector2.Zero, new(64 * Scale));
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class AlignmentElementsTemplate
{
    /// <summary>
    /// Makes the panel, its background and an empty card, whose pieces Arrange puts in. The panel
    /// starts out active; the control hides it when it is constructed.
    /// </summary>
    public static AlignmentElementsPresentation Make()
    {
        var root = SceneObject.NewUi("AlignmentElements");
        root.Rect.Fill();
        root.Add<Canvas>();
        var panel = root.Put<UiGroup>("Panel");
        panel.Rect.Fill();
        var ground = panel.Object.Put<Picture>("Ground");
        ground.Rect.Fill();
        var card = panel.Object.Put<Shape>("Card", static shape => (shape.Tint, shape.Corners, shape.Shadow) = (Color.White, 40, 8));
        return root.Add<AlignmentElementsPresentation>(one => (one.Panel, one.Ground, one.Card) = (panel, ground, card));
    }
}
