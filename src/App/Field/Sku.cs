using System.Numerics;
using App.Data;
using App.Sets;
using App.UI;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field;

/// <summary>
/// A set on the home field: its box, and once it was unboxed what was built from it. One is used for many sets in turn, also
/// while the field is switched off, so it is handed everything that it needs.
/// </summary>
public sealed class Sku : Component, ITakesPresses
{
    private const float DropHeight = 600;
    private IDataManager dataManager = null!;
    private Tween? motion;

    [field: Designed] public UiRect Content { get; set; } = null!;
    [field: Designed] public SizeHints Room { get; set; } = null!;
    [field: Designed] public UiRect ImageContainer { get; set; } = null!;
    [field: Designed] public Picture Image { get; set; } = null!;
    [field: Designed] public Picture Shadow { get; set; } = null!;
    [field: Designed] public Picture Plot { get; set; } = null!;
    [field: Designed] public UiGroup Label { get; set; } = null!;
    [field: Designed] public Localize LabelText { get; set; } = null!;
    [field: Designed] public SceneObject LabelIcon { get; set; } = null!;
    [field: Designed] public SceneObject ProgressIcon { get; set; } = null!;

    /// <summary>What is still to be built, over the ring of what is done.</summary>
    [field: Designed] public Picture ProgressLeft { get; set; } = null!;
    [field: Designed] public UiRect[] Clouds { get; set; } = [];

    public MoskContentData ContentData { get; private set; } = null!;

    /// <summary>The set's number: no two tiles have the same.</summary>
    public string Identifier => ContentData.SkuNumber;
    public BiomeType BiomeType => ContentData.BiomeType;

    private float BoxScale => ScaleCalculator.CalculateSkuScale(ContentData, dataManager.IsUnboxed(Identifier));
    private static float Ground => SkuTemplate.Ground;

    public void Show(MoskContentData contentData, IDataManager dataManager, Action<Sku> clicked)
    {
        (ContentData, this.dataManager) = (contentData, dataManager);
        Object.Name = contentData.ContentIdentifier;
        Get<Button>()!.SetClick(() => clicked(this));
        Stand();
        PrepareAssets();
    }

    public void PrepareAssets()
    {
        var isBuilt = dataManager.WasUnboxAnimationPlayed(Identifier);
        Plot.Object.Active = isBuilt;
        Shadow.Object.Active = !isBuilt;
        var sprite = Packaged.Load<Sprite>(Identifier + (isBuilt ? "_Model" : "_Box"));
        Image.Sprite = sprite;
        Image.Object.Active = sprite is not null;
        if (sprite is not null && isBuilt)
        {
            SkuScaler.ScaleModelRender(sprite, BoxScale, ImageContainer);
            PutPlot();
        }
        else if (sprite is not null) SkuScaler.ScaleBox(sprite, BoxScale, ImageContainer);
        UpdateProgress();
        Room.Width = FullWidth;
    }

    public void UpdateProgress()
    {
        var steps = ContentData.TrainingData.Lessons.SelectMany(lesson => lesson.Exercises)
            .Where(exercise => exercise.ExerciseType == ExerciseType.BuildingInstruction).Select(exercise => exercise.exerciseUid).ToList();
        var done = dataManager.GetCompletedExercises().Select(exercise => exercise.UID).Distinct().Count(steps.Contains);
        var isInProgress = done > 0 && done < steps.Count;
        ProgressLeft.Filled = steps.Count == 0 ? 1 : 1 - (float)done / steps.Count;
        ProgressIcon.Active = isInProgress;
        LabelIcon.Active = !isInProgress;
        var name = ContentData.MoskCatalogData.LocalizationTag;
        if (!dataManager.IsUnboxed(Identifier)) LabelText.SetTerm(isInProgress ? "MOSK_BI/Continue Building" : "MOSK_BI/Build your set");
        else if (name.Length > 0) LabelText.SetTerm("MOSK_BI/" + name);
        else LabelText.Get<Label>()!.Text = "";
    }

    /// <summary>Falls from above into its place.</summary>
    public Tween DropIn()
    {
        (Label.Opacity, ImageContainer.Position2) = (0, new(0, Ground + DropHeight));
        return Play(new Sequence()
            .Append(ImageContainer.SlideTo(new(0, Ground), 0.7).With(Ease.OutBounce))
            .Append(Tween.To(() => Label.Opacity, value => Label.Opacity = value, 1, MotionStyle.PopIn)));
    }

    /// <summary>The others make room before it falls.</summary>
    public Tween GrowIn()
    {
        var width = Room.Width;
        Room.Width = 0;
        (Label.Opacity, ImageContainer.Position2) = (0, new(0, Ground + DropHeight));
        return Play(new Sequence()
            .Append(Tween.To(() => Room.Width, value => Room.Width = value, width, MotionStyle.Slide).With(MotionStyle.SlideEase))
            .Append(ImageContainer.SlideTo(new(0, Ground), 0.7).With(Ease.OutBounce))
            .Append(Tween.To(() => Label.Opacity, value => Label.Opacity = value, 1, MotionStyle.PopIn)));
    }

    /// <summary>Sinks into the ground; then the others close the gap.</summary>
    public Tween Leave() => Play(new Sequence()
        .Append(Tween.To(() => Label.Opacity, value => Label.Opacity = value, 0, MotionStyle.PopOut))
        .Append(Content.ScaleTo(0, MotionStyle.Slide).With(Ease.InBack))
        .Append(Tween.To(() => Room.Width, value => Room.Width = value, 0, MotionStyle.Slide).With(Ease.InOutQuad)));

    public Tween Shake() => Play(new Sequence().Append(
        Tween.Punch(() => Content.LocalPosition, value => Content.LocalPosition = value, new(0, 14 * SkuScaler.Unit, 0), 0.5, 8)));

    /// <summary>Clouds hide the box; when they go, what was built from it stands there.</summary>
    public Tween PlayUnboxAnimation(Action whileHidden)
    {
        var sequence = new Sequence();
        for (var i = 0; i < Clouds.Length; i++)
        {
            var cloud = Clouds[i];
            cloud.Object.Active = true;
            cloud.LocalScale = Vector3.Zero;
            sequence.Insert(i * 0.05, cloud.ScaleTo(1, 0.4).With(MotionStyle.PopInEase));
        }
        sequence.AppendInterval(0.3).AppendCall(whileHidden);
        var open = sequence.LoopLength;
        for (var i = 0; i < Clouds.Length; i++) sequence.Insert(open + i * 0.05, Clouds[i].ScaleTo(0, 0.35).With(Ease.InQuad));
        return Play(sequence);
    }

    /// <summary>Ends whatever moves.</summary>
    public void Stand()
    {
        motion?.Kill();
        motion = null;
        Content.Object.Active = true; // it may have waited for its biome
        Content.LocalScale = Vector3.One;
        Content.Position2 = Vector2.Zero;
        ImageContainer.Position2 = new(0, Ground);
        Label.Opacity = 1;
        foreach (var cloud in Clouds) cloud.Object.Active = false;
    }

    void ITakesPresses.Pressed(Pointer pointer)
    {
        Content.ScaleTo(0.9f, 0.1).With(Ease.InOutSine);
        pointer.PassOn(); // the field stops gliding
    }

    void ITakesPresses.Released(Pointer pointer)
    {
        Content.ScaleTo(1, 0.1).With(Ease.InOutSine);
        pointer.PassOn();
    }

    /// <summary>Long words are never narrower than what they stand below.</summary>
    private float FullWidth => Math.Max(SkuScaler.WidthOf(BoxScale), ((UiRect)Label.Place).PreferredWidth + 12);

    private Tween Play(Sequence sequence)
    {
        motion?.Kill();
        return motion = sequence.On(this);
    }

    /// <summary>The model is drawn from above at a slant: its base is twice as wide as high, and the plot lies around the base's middle.</summary>
    private void PutPlot()
    {
        var width = ImageContainer.ExtraSize.X;
        Plot.Rect.Position2 = new(0, width / 4);
        Plot.Rect.ExtraSize = new Vector2(1, 102 / 196f) * (width * 1.2f);
        Plot.Sprite = Packaged.Load<Sprite>("Plot-" + BiomeType);
    }
}

[Template]
internal static class SkuTemplate
{
    /// <summary>How high above the screen's lower edge sets stand.</summary>
    public static float Ground => Device.IsTablet ? 268 : 172;

    internal static Sku Make()
    {
        var root = SceneObject.NewUi("Sku");
        var room = root.Add<SizeHints>();
        var content = new SceneObject("Content", root);
        content.Rect.Fill();
        var container = new SceneObject("ImageContainer", content);
        container.Rect.Pin(new(0.5f, 0), new(0, Ground), new(100));
        var plot = container.Put<Picture>("Plot", picture => picture.CatchesTouches = false);
        (plot.Rect.AnchorLow, plot.Rect.AnchorHigh, plot.Rect.Pivot) = (new(0.5f, 0), new(0.5f, 0), new(0.5f, 62 / 102f));
        var shadow = container.Put<Picture>("Shadow", picture => (picture.Sprite, picture.CatchesTouches) = (Packaged.Load<Sprite>("Box_Shadow"), false));
        // Drawn for a box of 220 × 168, and larger than that to the right and below.
        (shadow.Rect.AnchorLow, shadow.Rect.AnchorHigh, shadow.Rect.ExtraSize) = (new(0, -8 / 168f), new(232 / 220f, 1), Vector2.Zero);
        shadow.Rect.Position2 = Vector2.Zero;
        var image = container.Put<Picture>("Image");
        image.Rect.Fill();
        var clouds = PutClouds(container);
        var (label, text, brick, ring, left) = PutLabel(content);
        root.Add<Button>();
        return root.Add<Sku>(sku =>
        {
            (sku.Content, sku.Room, sku.ImageContainer, sku.Image, sku.Shadow, sku.Plot, sku.Clouds) = (content.Rect, room, container.Rect, image, shadow, plot, clouds);
            (sku.Label, sku.LabelText, sku.LabelIcon, sku.ProgressIcon, sku.ProgressLeft) = (label, text, brick, ring, left);
        });
    }

    /// <summary>The words below a set or a building site.</summary>
    internal static SceneObject PutPill(SceneObject parent)
    {
        var pill = parent.Put<Shape>("Label", shape => (shape.Corners, shape.Shadow) = (Corners.Pill, 4)).Object;
        pill.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (Device.IsTablet ? new(12, 0, 20, 0) : new(10, 0, 14, 0), 8, Align.Middle));
        pill.Add<FitContent>(fit => fit.Width = Fit.Preferred);
        pill.Rect.Pin(new(0.5f, 0), new(0, Device.IsTablet ? 184 : 114), new(100, Device.IsTablet ? 48 : 40));
        return pill;
    }

    internal static Label PutWords(SceneObject pill, string term)
    {
        var text = pill.PutText("Text", term, Device.IsTablet ? 20 : 16, 700);
        (text.Wraps, text.Stand) = (false, TextStand.Capitals);
        return text;
    }

    private static (UiGroup, Localize, SceneObject Brick, SceneObject Ring, Picture Left) PutLabel(SceneObject content)
    {
        var pill = PutPill(content);
        var side = Device.IsTablet ? 32 : 26;
        var brick = pill.Put<Picture>("Brick", picture => picture.Sprite = Packaged.Load<Sprite>("pictures/brick")).Object;
        var ring = pill.Put<Picture>("Done", picture => (picture.Sprite, picture.Tint) = (Packaged.Load<Sprite>("pictures/progress-ring"), ColorLibrary.Progress)).Object;
        foreach (var icon in new[] { brick, ring }) icon.Add<SizeHints>(hints => (hints.Width, hints.Height) = (side, side));
        var left = ring.Put<Picture>("Left", picture => (picture.Sprite, picture.Tint, picture.Style, picture.FillFrom) =
            (Packaged.Load<Sprite>("pictures/progress-ring"), ColorLibrary.Silver, PictureStyle.Filled, FillFrom.RingCounterclockwise));
        left.Rect.Fill();
        var text = PutWords(pill, "");
        return (pill.Add<UiGroup>(), text.Get<Localize>()!, brick, ring, left);
    }

    private static UiRect[] PutClouds(SceneObject container)
    {
        (float X, float Y, float Size)[] clouds = [(0.5f, 0.55f, 0.75f), (0.15f, 0.3f, 0.6f), (0.85f, 0.32f, 0.62f), (0.25f, 0.8f, 0.55f), (0.75f, 0.82f, 0.55f), (0.5f, 0.15f, 0.6f)];
        return [.. clouds.Select(cloud =>
        {
            var puff = container.Put<Shape>("Cloud", shape => (shape.Corners, shape.Tint, shape.CatchesTouches) = (Corners.Pill, Color.White, false));
            puff.Rect.Pin(new(cloud.X, cloud.Y), Vector2.Zero, new(cloud.Size * 230 * SkuScaler.Unit));
            puff.Rect.Pivot = new(0.5f);
            puff.Object.Active = false;
            return puff.Rect;
        })];
    }
}
