using System.Numerics;
using App.Figures.Pictures;
using App.Toys;
using App.Utility;
using DeviceSdk.Figures;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Play.Levels;

/// <summary>The large round picture of a playing figure, with its crown.</summary>
public sealed class LevelPlayFigureCircle : Component
{
    private const float TopPeakPositionYOffset = 30, SizePercentageIncrease = 1.1077f;
    private const double TopPeakMovementDuration = 0.3, FallDownDuration = 1.25, FadeOutDuration = 0.3, FadeOutDelay = 0.4,
        FadeInDuration = 0.5,
        ResizeDuration = 0.2, SecondsUntilNextPulse = 0.375;

    private Tween? heartbeat;

    [field: Designed] public FigureImageSelector FigureImageSelector { get; set; } = null!;
    [field: Designed] public UiGroup FigureCircleCanvasGroup { get; set; } = null!;
    [field: Designed] public Shape Shadow { get; set; } = null!;
    [field: Designed] public Shape Ground { get; set; } = null!;
    [field: Designed] public SceneObject CrownObject { get; set; } = null!;
    [field: Designed] public SceneObject FirstObject { get; set; } = null!;

    public IFigureModel? FigureModel { get; private set; }

    public void SetFigure(IFigureModel? figure, bool fadein)
    {
        StopPulsatingTween();
        Rect.Position2 = Vector2.Zero;
        FigureModel = figure;
        Object.Active = figure is not null;
        (CrownObject.Active, FirstObject.Active) = (false, false);
        if (figure is null) return;
        var colors = LevelPlayColorScheme.Of(figure.FigureType);
        (Shadow.Tint, Ground.Tint) = (colors.Shadow, colors.Pale);
        SetCostume(figure.TryGet<OutfitValue>(out var outfit) ? outfit : OutfitValue.UnknownOutfit);
        FigureCircleCanvasGroup.Opacity = fadein ? 0 : 1;
        if (fadein) Tween.To(() => FigureCircleCanvasGroup.Opacity, value => FigureCircleCanvasGroup.Opacity = value, 1,
            FadeInDuration).On(this);
    }

    public void SetCostume(OutfitValue outfit)
    {
        if (FigureModel is not null) FigureImageSelector.SetFigureSprite(outfit, FigureModel.FigureType);
    }

    public bool IsAssignedFigure(string? deviceId) => FigureModel?.DeviceID == deviceId;

    /// <param name="x">As a fraction of the screen's width.</param>
    public void StandAt(float x) => Rect.AnchorLow = Rect.AnchorHigh = new(x, 0.5f);

    public void SetCrownState(string deviceId, OnCrownChangedValue state)
    {
        if (IsAssignedFigure(deviceId)) CrownObject.Active = state == OnCrownChangedValue.HasCrown;
    }

    public void SetFirst(string? deviceId)
    {
        if (FigureModel is not null && IsAssignedFigure(deviceId)) FirstObject.Active = true;
    }

    public void TweenPulsate()
    {
        StopPulsatingTween();
        if (FigureModel is null) return;
        heartbeat = new Sequence().Append(Resize(SizePercentageIncrease)).AppendInterval(SecondsUntilNextPulse).Append(Resize(1))
            .AppendInterval(SecondsUntilNextPulse)
            .Loop(-1).WhenEnded(() => Rect.LocalScale = Vector3.One).On(this);

        Tween Resize(float size) =>
            Tween.To(() => Rect.LocalScale, value => Rect.LocalScale = value, new Vector3(size, size, 1), ResizeDuration);
    }

    public void StopPulsatingTween() => heartbeat?.Kill();

    public Sequence CreateTweenMoveDownOutOfScreen()
    {
        StopPulsatingTween();
        return FigureModel is null ? new() : MoveDownOutOfScreen(FigureCircleCanvasGroup);
    }

    /// <summary>Moves what a level has shown up a little, and then down out of the screen.</summary>
    internal static Sequence MoveDownOutOfScreen(UiGroup shown)
    {
        var rect = shown.Rect;
        return new Sequence().Append(MoveTo(rect.Position2.Y + TopPeakPositionYOffset, TopPeakMovementDuration))
            .Append(MoveTo(-Device.Points.Y, FallDownDuration).With(Ease.InOutQuad))
            .Insert(FadeOutDelay, Tween.To(() => shown.Opacity, value => shown.Opacity = value, 0, FadeOutDuration));

        Tween MoveTo(float y, double seconds) => Tween.To(() => rect.Position2.Y, rect.SetAnchoredYPosition, y, seconds);
    }

    internal static LevelPlayFigureCircle Put(SceneObject parent, string name) => Lifecycle.Build(() =>
    {
        float size = Device.IsTablet ? 448 : 232, ring = size / 28;
        var root = new SceneObject(name, parent);
        root.Rect.Pin(new(0.5f), default, new(size));
        root.Rect.Pivot = new(0.5f);
        var shadow = Disc(root, "Shadow", Color.White);
        shadow.Rect.Fill(0, -ring, 0, ring);
        Disc(root, "Ring", ColorLibrary.White).Rect.Fill();
        var ground = Disc(root, "Ground", Color.White);
        ground.Rect.Fill(ring, ring, ring, ring);
        var foot = root.Put<Picture>("Foot", picture => picture.Sprite = Packaged.Load<Sprite>("pictures/shadow"));
        foot.Rect.Pin(new(0.5f, 0), new(0, size * 0.08f), new(size / 2, size * 0.07f));
        var figure = root.Put<Picture>("Figure", picture => picture.KeepsAspect = true);
        figure.Rect.Fill(-size * 0.015f, size * 0.05f, -size * 0.015f, -size * 0.08f);
        var crown = root.Put<Picture>("Crown", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("level-crown");
            picture.KeepsAspect = true;
        });
        crown.Rect.Pin(new(0.5f, 1), new(0, size * 0.11f), new(size * 0.3f, size * 0.24f));
        var first = root.Put<Shape>("First", shape => (shape.Corners, shape.Tint, shape.Shadow) = (Corners.Pill, ColorLibrary.Yellow, 4));
        first.Rect.Pin(new(0.9f, 0.12f), default, new(size / 5));
        var one = first.Object.PutLabel("One", "1", size / 9, 700);
        (one.Align, one.Stand) = (TextAlign.Centre, TextStand.Capitals);
        one.Rect.Fill();
        foreach (var element in root.AllBelow<Element>(Inactive.Include)) element.CatchesTouches = false;
        return root.Add<LevelPlayFigureCircle>(circle =>
        {
            (circle.FigureImageSelector, circle.FigureCircleCanvasGroup) = (figure.Object.Add<FigureImageSelector>(), root.Add<UiGroup>());
            circle.Shadow = shadow;
            circle.Ground = ground;
            circle.CrownObject = crown.Object;
            circle.FirstObject = first.Object;
        });

        static Shape Disc(SceneObject parent, string name, Color color) => parent.Put<Shape>(name, shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = color;
        });
    });
}
