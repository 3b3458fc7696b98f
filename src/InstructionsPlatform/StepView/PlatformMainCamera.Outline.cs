using System.Numerics;
using Engine;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;
using ModelToolkit.Materials;
using ModelToolkit.Model;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.StepView;

// The outline around a step's new bricks. Its colour is one that the model does not contain.
public sealed partial class PlatformMainCamera
{
    // The mark that separates outlined bricks from each other has one byte; 0 means no outline.
    private const int Marks = 255;

    private const float UsualHue = 0.33f, GrayBelow = 0.1f, PulseSeconds = 4, Blinking = 0.6f;

    /// <summary>Half the largest thickness, in pixels of a screen with the reference height.</summary>
    private const float Thickness = 3, ReferenceHeight = 800;

    /// <summary>The same in real pixels: on a small screen, a thinner outline is not noticed.</summary>
    private const float LeastUsual = 2, Least = 1;

    /// <summary>Half the thickness in centimetres for bricks that are small on the screen: a tenth of the smallest width.</summary>
    private const float ThicknessOfSmall = 0.07f;

    /// <summary>The share of grey in the outline after it has stopped blinking.</summary>
    private const float InkGray = 0.22f;

    /// <summary>Its lightness: the usual one, and one for sets with bricks like it in the eyes of who cannot tell red from green.</summary>
    private static readonly float[] inkValues = [0.6f, 0.2f];

    private readonly List<SceneBrick> outlined = [];
    private Color outlineColor, outlineFadeColor;
    private double outlinedSince = double.NegativeInfinity;
    private int nextMark;

    /// <summary>Sets the intensity from 0 to 1 for tests; null for the usual animation.</summary>
    public float? ForcedOutlineIntensity { get; set; }

    /// <summary>
    /// Half the thickness in pixels. It is proportional to the height of the picture, as the model is, but never covers much of a
    /// brick that is far away.
    /// </summary>
    public override float GetOutlineThickness()
    {
        var usual = MathF.Max(Thickness * LocalCamera.PixelSize.Y / ReferenceHeight, LeastUsual);
        return Math.Clamp(ThicknessOfSmall * PixelsOfCentimetre(), Least, usual);
    }

    /// <summary>
    /// The outline blinks for some seconds to be noticed. Then its colour is constant, so that the picture need not be drawn
    /// again.
    /// </summary>
    public override Color GetOutlineColor()
    {
        if (ForcedOutlineIntensity is { } forced) return Color.Blend(outlineFadeColor, outlineColor, forced);
        var since = (float)(Clock.Now - outlinedSince);
        return since >= PulseSeconds
            ? outlineFadeColor
            : Color.Blend(outlineFadeColor, outlineColor, (1 - MathF.Cos(since * MathF.PI)) * Blinking / 2);
    }

    public override void PrepareOutline(IEnumerable<SceneBrick> sceneBricks)
    {
        Color[] colors = [.. sceneBricks.SelectMany(static brick => brick.Renderers).Select(static view => view.Material).Distinct()
            .Select(static material => material?.GetMainColor()).OfType<Color>().Distinct()];
        var hue = FindFreeHue([.. colors.Select(HueOf).OfType<float>().Order()]);
        outlineColor = Brighten(Shine(hue, 1));
        outlineFadeColor = inkValues.Select(value => Color.Blend(Shine(hue, value), new(value, value, value), InkGray))
            .MaxBy(ink => colors.Select(color => Difference(ink, color)).DefaultIfEmpty().Min());
    }

    public override void ApplyOutline(IEnumerable<SceneBrick> singleBricks, IEnumerable<SceneBrick> groupedBricks)
    {
        foreach (var brick in singleBricks) Outline(brick, NextMark());
        var shared = NextMark();
        foreach (var brick in groupedBricks) Outline(brick, shared);
        HasOutlinedElements = outlined.Count > 0;
        outlinedSince = Clock.Now;
    }

    public override void ResetOutline()
    {
        foreach (var brick in outlined)
        {
            if (!brick.Exists()) continue;
            brick.RestoreMaterials();
            brick.SetVisibility(brick.Visibility, force: true); // back to the layers for its present visibility
        }
        outlined.Clear();
        HasOutlinedElements = false;
        nextMark = 0;
    }

    /// <summary>Returns the size of a centimetre on the screen, at the farthest outlined brick.</summary>
    private float PixelsOfCentimetre()
    {
        var (eye, farthest) = (Place, LocalCamera.Near);
        foreach (var brick in outlined)
            if (brick.Exists() && brick.Renderers is [var view, ..])
                farthest = MathF.Max(farthest, Vector3.Dot(view.WorldBounds.Center - eye.Position, eye.Forward));
        var projection = LocalCamera.Projection;
        return projection.M22 * LocalCamera.PixelSize.Y / 2 / (projection.M44 - farthest * projection.M34);
    }

    private void Outline(SceneBrick brick, float mark)
    {
        if (!outlined.Contains(brick))
        {
            outlined.Add(brick);
            brick.ToggleSelectionMark(true, mark);
        }
        if (!brick.IsVisible) return; // the layers would make the brick visible
        if (brick.IsStickerBrick)
            brick.SetLayers(RenderConstants.STICKER_OPAQUE_SELECTION_LAYER, RenderConstants.TRANSPARENT_SELECTION_LAYER);
        else brick.SetLayers(RenderConstants.OPAQUE_SELECTION_LAYER, RenderConstants.TRANSPARENT_SELECTION_LAYER);
    }

    private float NextMark() => (nextMark++ % (Marks - 1) + 1f) / Marks;

    private void Pulse()
    {
        if (outlined.Count > 0 && Clock.Now - outlinedSince < PulseSeconds + 0.1) Redraw.Ask();
    }

    /// <summary>Returns the middle of the largest gap between the hues on the colour circle.</summary>
    private static float FindFreeHue(List<float> hues)
    {
        if (hues.Count == 0) return UsualHue;
        var (widest, free) = (float.NegativeInfinity, UsualHue);
        for (var i = 0; i < hues.Count; i++)
        {
            var gap = i + 1 < hues.Count ? hues[i + 1] - hues[i] : hues[0] + 1 - hues[i];
            if (gap > widest) (widest, free) = (gap, (hues[i] + gap / 2) % 1);
        }
        return free;
    }

    /// <summary>Returns the hue from 0 to 1, or null for greys.</summary>
    private static float? HueOf(Color color)
    {
        var (most, least) = (MathF.Max(color.R, MathF.Max(color.G, color.B)), MathF.Min(color.R, MathF.Min(color.G, color.B)));
        var range = most - least;
        if (range <= GrayBelow * most) return null;
        var sixth = most == color.R ? (color.G - color.B) / range
            : most == color.G ? 2 + (color.B - color.R) / range
            : 4 + (color.R - color.G) / range;
        return (sixth / 6 + 1) % 1;
    }

    /// <summary>How much a line stands out from a brick, in light and in shade, for who cannot tell red from green.</summary>
    private static float Difference(Color ink, Color brick)
    {
        return MathF.Min(Vector2.Distance(Seen(ink, 1), Seen(brick, 1)), Vector2.Distance(Seen(ink, 1), Seen(brick, 0.75f)));

        static Vector2 Seen(Color color, float light) => light * new Vector2(LumaOf(color), (color.B - LumaOf(color)) / 2);
    }

    private static float LumaOf(Color color) => 0.21f * color.R + 0.72f * color.G + 0.07f * color.B;

    private static Color Shine(float hue, float value)
    {
        return new(Channel(0), Channel(2 / 3f), Channel(1 / 3f));

        float Channel(float shift) => value * Math.Clamp(MathF.Abs((hue + shift) % 1 * 6 - 3) - 1, 0, 1);
    }

    /// <summary>Scales the colour to the luminance of pure green.</summary>
    private static Color Brighten(Color color)
    {
        var (luma, wanted) = (LumaOf(color), 0.72f);
        return luma >= wanted ? color : Color.Blend(color, Color.White, (wanted - luma) / (1 - luma));
    }
}
