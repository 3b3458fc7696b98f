using System.Numerics;
using App.Atlases;
using App.Data.UserData;
using App.Sets;
using App.UI;
using App.UI.Decorations;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Home;

/// <summary>
/// A set on the home field: its box, or the built model after the set has been unboxed. An instance is reused for different
/// sets, even while the field is inactive, so all dependencies are passed to it.
/// </summary>
public sealed class Sku : Component, ITakesPresses
{
    private CollectionRoom collection = null!;
    private TrainingRoom training = null!;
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

    /// <summary>The part of the progress ring that stands for what is built.</summary>
    [field: Designed] public Picture ProgressDone { get; set; } = null!;

    public MoskContentData ContentData { get; private set; } = null!;

    /// <summary>The set's number, which is unique on the field.</summary>
    public string Identifier => ContentData.SkuNumber;
    public BiomeType BiomeType => ContentData.BiomeType;

    private float BoxScale => ScaleCalculator.CalculateSkuScale(ContentData, collection.IsUnboxed(Identifier));
    private static float Ground => SkuTemplate.Ground;

    /// <summary>From above the picture; a quarter of it, to which a set bounces back, is still in sight.</summary>
    private static float DropHeight => 600 * SkuScaler.Unit;

    public void Show(MoskContentData contentData, CollectionRoom collection, TrainingRoom training, Action<Sku> clicked)
    {
        (ContentData, this.collection, this.training) = (contentData, collection, training);
        Object.Name = contentData.ContentIdentifier;
        Get<Button>()!.SetClick(() => clicked(this));
        PrepareAssets();
        Stand();
    }

    public void PrepareAssets()
    {
        var isBuilt = collection.WasUnboxAnimationPlayed(Identifier);
        Plot.Object.Active = isBuilt;
        Shadow.Object.Active = !isBuilt;
        Shadow.Sprite = Packaged.Load<Sprite>(AtlasManagementSystem.ShadowOf(Identifier));
        var sprite = AtlasManagementSystem.PictureOf(Identifier + (isBuilt ? "_Model" : "_Box"));
        Image.Sprite = sprite;
        if (isBuilt)
        {
            SkuScaler.ScaleModelRender(sprite, BoxScale, ImageContainer);
            PutPlot();
        }
        else SkuScaler.ScaleBox(sprite, BoxScale, ImageContainer);
        UpdateProgress();
    }

    public void UpdateProgress()
    {
        var steps = ContentData.TrainingData.Lessons.SelectMany(lesson => lesson.Exercises)
            .Where(exercise => exercise.ExerciseType == ExerciseType.BuildingInstruction).Select(exercise => exercise.exerciseUid).ToList();
        var done = training.GetCompletedExercises().Select(exercise => exercise.UID).Distinct().Count(steps.Contains);
        var isInProgress = done > 0 && done < steps.Count;
        ProgressDone.Filled = steps.Count == 0 ? 0 : (float)done / steps.Count;
        ProgressIcon.Active = isInProgress;
        LabelIcon.Active = !isInProgress;
        var name = ContentData.MoskCatalogData.LocalizationTag;
        var canBeBuilt = steps.Count > 0 || ContentData.IsCollectibleBundle; // a costume, for example, has no instructions
        if (canBeBuilt && !collection.IsUnboxed(Identifier))
            LabelText.SetTerm(isInProgress ? "MOSK_BI/Continue Building" : "MOSK_BI/Build your set");
        else if (name.Length > 0) LabelText.SetTerm("MOSK_BI/" + name);
        else LabelText.Get<Label>()!.Text = "";
    }

    /// <summary>Lets the set fall into its place from above.</summary>
    /// <param name="landed">Called when the set touches the ground, for example to shake its surroundings.</param>
    public Tween PlayRevealAnimation(Action landed, double seconds = 1)
    {
        var lands = seconds / 2.75; // the bouncing ease first touches its end here
        (Label.Opacity, ImageContainer.Position2) = (0, new(0, Ground + DropHeight));
        return Play(new Sequence()
            .Append(ImageContainer.SlideTo(new(0, Ground), seconds).With(Ease.OutBounce))
            .InsertCall(lands, landed)
            .Insert(lands, ImageContainer.ScaleTo(new Vector3(1.07f, 0.88f, 1), 0.07).With(Ease.OutQuad))
            .Insert(lands + 0.07, ImageContainer.ScaleTo(1, 0.2).With(Ease.OutQuad))
            .Insert(seconds * 0.8, Tween.To(() => Label.Opacity, value => Label.Opacity = value, 1, MotionStyle.PopIn)));
    }

    /// <summary>Lets the set sink into the ground.</summary>
    public Tween PlayDropAnimation() => Play(new Sequence()
        .Append(Tween.To(() => Label.Opacity, value => Label.Opacity = value, 0, MotionStyle.PopOut))
        .Append(Content.ScaleTo(0, MotionStyle.Slide).With(Ease.InBack)));

    /// <summary>Adjusts the width that the set takes in its row.</summary>
    public Tween MakeRoom()
    {
        var (from, to) = (0f, 0f);
        return Tween.Over(0.45, () =>
        {
            from = Room.Width;
            to = FullWidth;
        }, part => Room.Width = float.Lerp(from, to, part)).With(Ease.InOutQuad);
    }

    public Tween PlayShakeAnimation() => Play(new Sequence().Append(
        Tween.Punch(() => Content.LocalPosition, value => Content.LocalPosition = value, new(0, 14 * SkuScaler.Unit, 0), 0.5, 8)));

    /// <summary>Ends all animations.</summary>
    public void Stand()
    {
        motion?.Kill();
        motion = null;
        Room.Width = FullWidth;
        Content.Object.Active = true; // it may have been hidden until its biome appeared
        Content.LocalScale = Vector3.One;
        Content.Position2 = Vector2.Zero;
        ImageContainer.Position2 = new(0, Ground);
        ImageContainer.LocalScale = Vector3.One;
        ImageContainer.LocalRotation = Quaternion.Identity;
        (Label.Opacity, Label.Place.LocalScale) = (1, Vector3.One);
    }

    void ITakesPresses.Pressed(Pointer pointer) => Content.ScaleTo(0.9f, 0.1).With(Ease.InOutSine);
    void ITakesPresses.Released(Pointer pointer) => Content.ScaleTo(1, 0.1).With(Ease.InOutSine);

    /// <summary>The width of the set or of its label, whichever is larger.</summary>
    private float FullWidth => Math.Max(SkuScaler.WidthOf(BoxScale), ((UiRect)Label.Place).PreferredWidth + 12);

    private Tween Play(Sequence sequence)
    {
        motion?.Kill();
        return motion = sequence.On(this);
    }

    /// <summary>
    /// Places the building plot below the model. The model is drawn at an angle from above: its base is twice as wide as
    /// high, and the plot is centred on it.
    /// </summary>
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
    /// <summary>The distance between the sets and the screen's lower edge.</summary>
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
        var shadow = container.PutBoxShadow();
        var image = container.Put<Picture>("Image");
        image.Rect.Fill();
        var (label, text, brick, ring, done) = PutLabel(content);
        root.Add<Button>();
        return root.Add<Sku>(sku =>
        {
            sku.Content = content.Rect;
            sku.Room = room;
            sku.ImageContainer = container.Rect;
            sku.Image = image;
            sku.Shadow = shadow;
            sku.Plot = plot;
            sku.Label = label;
            sku.LabelText = text;
            sku.LabelIcon = brick;
            sku.ProgressIcon = ring;
            sku.ProgressDone = done;
        });
    }

    /// <summary>Creates the label below a set or a construction site.</summary>
    internal static SceneObject PutPill(SceneObject parent)
    {
        var pill = parent.Put<Shape>("Label", shape => (shape.Corners, shape.Shadow) = (Corners.Pill, 4)).Object;
        pill.Add<Row>(row =>
        {
            row.Padding = Device.IsTablet ? new(12, 0, 20, 0) : new(10, 0, 14, 0);
            row.Spacing = 8;
            row.Align = Align.Middle;
        });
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

    private static (UiGroup, Localize, SceneObject Brick, SceneObject Ring, Picture Done) PutLabel(SceneObject content)
    {
        var pill = PutPill(content);
        var side = Device.IsTablet ? 32 : 26;
        var brick = pill.Put<Picture>("Brick", picture => picture.Sprite = Packaged.Load<Sprite>("pictures/brick")).Object;
        var ring = pill.Put<Picture>("Progress", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("pictures/small-progress-ring");
            picture.Tint = ColorLibrary.Silver;
        }).Object;
        foreach (var icon in new[] { brick, ring }) icon.Add<SizeHints>(hints => (hints.Width, hints.Height) = (side, side));
        var done = ring.Put<Picture>("Done", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("pictures/small-progress-ring");
            picture.Tint = ColorLibrary.Progress;
            picture.Style = PictureStyle.Filled;
            picture.FillFrom = FillFrom.RingClockwise;
        });
        done.Rect.Fill();
        var text = PutWords(pill, "");
        return (pill.Add<UiGroup>(), text.Get<Localize>()!, brick, ring, done);
    }
}
