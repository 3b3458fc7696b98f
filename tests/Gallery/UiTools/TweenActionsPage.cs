using System.Numerics;
using App.Audio;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Media;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using Gallery.Engine;
using UiTools.Layout;
using UiTools.TweenSequencer;
using UiTools.TweenSequencer.TweenActions;
using static UiTools.TweenSequencer.ABaseTweenSequencePart;

namespace Gallery.UiTools;

/// <summary>Every action from which animations are composed, each alone, playing forwards and back.</summary>
public sealed class TweenActionsPage : GalleryPage
{
    private const int Columns = 6, Rows = 3;

    private static readonly Sound tick = new("Tick",
        [.. Enumerable.Range(0, 4800).Select(i => (short)(MathF.Sin(i * 0.16f) * 5000 * MathF.Exp(-i / 600f)))], 1, 24_000);

    private SceneObject page = null!;
    private SceneObject? films;
    private TweenAnimationsPreviewer all = null!;

    public override string Title => "Every tween action";
    public override double BestAfter => 0.8;

    public override IEnumerable<PageState> States =>
    [
        new("Looks", () => Open(Looks)), new("Rectangles", () => Open(Rectangles)), new("Moves", () => Open(Moves)),
        new("Turns", () => Open(Turns)),
        new("Play", () => all.Play()), new("Pause", () => all.Pause()), new("Resume", () => all.Resume()),
        new("Kill and rewind", () => all.KillAndRewind()),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        _ = new TweenAudioView(Templates.Copy<AudioView>());
        all = root.Add<TweenAnimationsPreviewer>();
        page = new SceneObject("Page", root);
        page.Rect.Fill(24, 24, 24, 24);
        BricksPage.Sun();
        Open(Looks);
    }

    private void Open(Action group)
    {
        foreach (var old in page.Children) old.Destroy();
        films?.Destroy();
        films = new("Films");
        page.Get<Grid>()?.Destroy();
        page.Add<Grid>(grid =>
        {
            grid.Cell = (page.Rect.Size - new Vector2(Columns - 1, Rows - 1) * 16) / new Vector2(Columns, Rows);
            grid.Spacing = new(16);
            grid.Columns = Columns;
        });
        group();
        page.Rect.LayoutNow(); // actions in world space read their end values when they start
        all.FindAnimationsInChildren();
        all.Play();
    }

    private void Add(string name, Func<ActionStage, ATweenAction> make) => Add(name, LoopKind.Yoyo, stage => [make(stage)]);

    private void Add(string name, LoopKind loops, Func<ActionStage, ABaseTweenSequencePart[]> make)
    {
        var stage = new ActionStage(page, name, page.Get<Grid>()!.Cell, films!);
        var parts = make(stage);
        stage.Floor.Add<TweenAnimationController>(controller =>
        {
            (controller.OnEnable, controller.LoopType) = (TweenAnimationController.PlayAction.None, loops);
            controller.Parts = [new EmptyTweenAction { Duration = 0.4f }, .. parts, new EmptyTweenAction { Duration = 0.4f }];
        });
    }

    private static TweenSequencePart Join(ATweenAction action) => new() { Operation = AdditionOperation.Join, Action = action };

    private void Looks()
    {
        Add("Fade", s => new GraphicFadeTweenAction { Target = s.Block(wide: 5, high: 5), EndValue = 0.1f });
        Add("Colour", s => new GraphicColorTweenAction { Target = s.Block(wide: 5, high: 5), EndColor = ColorLibrary.Orange });
        Add("Blendable colours", LoopKind.Yoyo, s =>
        {
            var block = s.Block(wide: 5, high: 5);
            return [new GraphicBlendableColorTweenAction { Target = block, EndColor = ColorLibrary.Red },
                Join(new GraphicBlendableColorTweenAction { Target = block, EndColor = ColorLibrary.Green })];
        });
        Add("Gradient", s => new ImageGradientColorTweenAction
        {
            Target = s.Show("icons/star", size: 7),
            Gradient = new(new(0, ColorLibrary.Blue), new(0.5f, ColorLibrary.Red), new(1, ColorLibrary.Progress)),
            Duration = 2,
        });
        Add("Fill amount", s =>
        {
            var coin = s.Show("pictures/coin", size: 6);
            (coin.Style, coin.FillFrom) = (PictureStyle.Filled, FillFrom.RingClockwise);
            return new ImageFillAmountTweenAction { Target = coin, EndValue = 0 };
        });
        Add("Sprite", LoopKind.Restart, s =>
        {
            var picture = s.Show("figures/pelto", size: 8);
            return [.. new[] { "varno", "lirra", "pelto" }
                .Select(name => (ABaseTweenSequencePart)new ImageSpriteTweenAction
                {
                    Target = picture,
                    Sprite = Packaged.Load<Sprite>($"figures/{name}"),
                    Duration = 0.7f,
                })];
        });
        Add("Size from zero", LoopKind.Restart, s => [new LayoutPreferredSizeFromZeroTweenAction
        {
            Target = Hints(s), DurationToZero = 0.3f, ZeroToValueDelay = 0.3f, EndValue = new Vector2(4, 5) * s.Unit, Ease = Ease.OutBack,
        }]);
        Add("Wished width", s => new LayoutPreferredSizeWidthTweenAction { Target = Hints(s), EndValue = 4.5f * s.Unit });
        Add("Fitter across", s => new ContentSizeFitterSizeXTweenAction { Target = Fitter(s), EndValue = 0 });
        Add("Fitter along", s => new ContentSizeFitterSizeYTweenAction { Target = Fitter(s), EndValue = 0 });
        Add("Fitter", s => new ContentSizeFitterSizeTweenAction { Target = Fitter(s), EndValue = Vector2.Zero });
        Add("Object on and off", LoopKind.Restart, s =>
        {
            var coin = s.Show("pictures/coin", size: 6).Object;
            return [new SceneObjectSetEnabledTweenAction { Target = coin },
                new SceneObjectSetEnabledTweenAction { Target = coin, IsActive = true }];
        });
        Add("Component on and off", LoopKind.Restart, s =>
        {
            var block = s.Block(wide: 5, high: 5);
            return [new BehaviourSetEnabledTweenAction { Target = block },
                new BehaviourSetEnabledTweenAction { Target = block, IsEnabled = true }];
        });
        Add("Event", LoopKind.Restart, s =>
        {
            var count = s.Floor.PutLabel("Count", "0", 4 * s.Unit, 700);
            count.Rect.Fill();
            count.Align = TextAlign.Centre;
            return [new EventInvokeTweenAction { Target = () => count.Text = $"{int.Parse(count.Text) + 1}", Duration = 0.2f }];
        });
        Add("A gap between two", LoopKind.Yoyo, s =>
        {
            var coin = s.Show("pictures/coin", x: -3, size: 3);
            return [new RectTransformAnchorPosXTweenAction { Target = coin.Rect, Duration = 0.4f },
                new EmptyTweenAction { Duration = 0.5f },
                new RectTransformAnchorPosXTweenAction { Target = coin.Rect, EndValue = 3 * s.Unit, Duration = 0.4f }];
        });
        Add("Sound", LoopKind.Restart, s =>
        {
            var star = s.Show("icons/star", size: 6);
            star.Tint = ColorLibrary.Progress;
            return [new AudioTweenAction { Audio = new AudioConfig("Tick", tick) },
                Join(new TransformPunchScaleTweenAction { Target = star.Place, Punch = new(0.4f), Duration = 0.6f })];
        });
    }

    private void Rectangles()
    {
        Add("Anchored position", s => new RectTransformAnchorPosTweenAction
        {
            Target = s.Show("pictures/coin", -3, -2, 4).Rect,
            EndValue = new Vector2(3, 2) * s.Unit,
        });
        Add("Anchored x",
            s => new RectTransformAnchorPosXTweenAction { Target = s.Show("pictures/coin", -3, 0, 4).Rect, EndValue = 3 * s.Unit });
        Add("Anchored y", s => new RectTransformAnchorPosYTweenAction
        {
            Target = s.Show("pictures/coin", 0, -2, 4).Rect,
            TargetType = PositionTargetType.Transform,
            TargetTransform = s.Goal(3, 2).Rect,
        });
        Add("Low anchor", s => new RectTransformAnchorMinTweenAction { Target = Stretched(s), EndValue = new(0.6f) });
        Add("High anchor", s => new RectTransformAnchorMaxTweenAction { Target = Stretched(s), EndValue = new(0.4f) });
        Add("Jump", s => new RectTransformJumpAnchorPosTweenAction
        {
            Target = s.Show("figures/pelto", -3, -2, 5).Rect,
            EndValue = new Vector2(3, -2) * s.Unit,
            JumpPower = 4 * s.Unit,
            NumJumps = 2,
        });
        Add("Pivot", s => new RectTransformPivotTweenAction { Target = s.Block().Rect, EndValue = Vector2.Zero });
        Add("Pivot x", s => new RectTransformPivotXTweenAction { Target = s.Block().Rect, EndValue = 0 });
        Add("Pivot y", s => new RectTransformPivotYTweenAction { Target = s.Block().Rect, EndValue = 0 });
        Add("Punch", LoopKind.Restart,
            s => [new RectTransformPunchAnchorPosTweenAction
            {
                Target = s.Show("figures/varno", 0, 0, 7).Rect,
                Punch = new(2 * s.Unit, 0, 0),
            }]);
        Add("Shake", LoopKind.Restart,
            s => [new RectTransformShakeAnchorPosTweenAction { Target = s.Show("figures/lirra", 0, 0, 7).Rect, Strength = new(s.Unit) }]);
        Add("Size", s => new RectTransformSizeDeltaTweenAction
        {
            Target = s.Block().Rect,
            EndValue = new Vector2(7, 7) * s.Unit,
            Ease = Ease.OutBack,
        });
        Add("Width", s => new RectTransformSizeDeltaXTweenAction { Target = s.Block().Rect, EndValue = 8 * s.Unit });
        Add("Height", s => new RectTransformSizeDeltaYTweenAction { Target = s.Block().Rect, EndValue = 8 * s.Unit });
        Add("Scale", s => new RectTransformScaleTweenAction { Target = s.Block().Rect, EndValue = new(2.2f) });
        Add("Turn around another", s => new RectTransformRotateAroundTweenAction
        {
            Target = s.Show("pictures/coin", 3, 0, 3).Rect,
            RotateAround = s.Goal(0, 0).Rect,
            RotateAngle = 270,
            Duration = 1.5f,
        });
    }

    private void Moves()
    {
        ATweenAction Towards<T>(ActionStage s, Func<Place, Place, T> make)
            where T : ATweenAction => make(s.Show("pictures/coin", -3, -2, 4).Place, s.Goal(3, 2).Place);
        const PositionTargetType other = PositionTargetType.Transform;
        Add("Move", s =>
            Towards(s, (coin, goal) => new TransformMoveTweenAction { Target = coin, TargetType = other, TargetTransform = goal }));
        Add("Move x",
            s => Towards(s, (coin, goal) => new TransformMoveXTweenAction { Target = coin, TargetType = other, TargetTransform = goal }));
        Add("Move y",
            s => Towards(s, (coin, goal) => new TransformMoveYTweenAction { Target = coin, TargetType = other, TargetTransform = goal }));
        Add("Move z", s => new TransformMoveZTweenAction { Target = s.Film().Brick.Place, EndValue = -2.5f });
        Add("Local move", s => new TransformLocalMoveTweenAction
        {
            Target = s.Show("pictures/coin", -3, -2, 4).Place,
            EndValue = new Vector3(3, 2, 0) * s.Unit,
        });
        Add("Local move x",
            s => new TransformLocalMoveXTweenAction { Target = s.Show("pictures/coin", -3, 0, 4).Place, EndValue = 3 * s.Unit });
        Add("Local move y",
            s => new TransformLocalMoveYTweenAction { Target = s.Show("pictures/coin", 0, -2, 4).Place, EndValue = 2 * s.Unit });
        Add("Local move z", s => new TransformLocalMoveZTweenAction { Target = s.Film().Brick.Place, EndValue = 3 });
        Add("Blendable moves", LoopKind.Yoyo, s =>
        {
            var coin = s.Show("pictures/coin", -3, -2, 4).Place;
            return [new TransformBlendableMoveByTweenAction { Target = coin, EndValue = new(6 * s.Unit, 0, 0), Ease = Ease.Linear },
                Join(new TransformBlendableMoveByTweenAction { Target = coin, EndValue = new(0, 4 * s.Unit, 0), Ease = Ease.OutBounce })];
        });
        Add("Blendable local moves", LoopKind.Yoyo, s =>
        {
            var coin = s.Show("pictures/coin", -3, -2, 4).Place;
            return [new TransformBlendableLocalMoveByTweenAction { Target = coin, EndValue = new(6 * s.Unit, 0, 0), Ease = Ease.Linear },
                Join(new TransformBlendableLocalMoveByTweenAction { Target = coin, EndValue = new(0, 4 * s.Unit, 0), Ease = Ease.InBack })];
        });
        Add("Path", s => new TransformLocalPathTweenAction
        {
            Target = s.Show("pictures/coin", -3.5f, -2, 3).Place,
            EndValue = Path(s),
            Duration = 2,
        });
        Add("Path, looking ahead", s => new TransformPathTweenAction
        {
            Target = s.Film().Brick.Place,
            EndValue = new([new(1, 0, 1), new(0, 0, 2), new(-1.5f, 0, 0.5f)]),
            PathMode = PathMode.Full3D,
            Duration = 2,
        });
        Add("Jump", s => new TransformJumpTweenAction { Target = s.Film().Brick.Place, EndValue = new(-0.5f, 0, 0.5f), JumpPower = 1.2f });
        Add("Local jump", s => new TransformLocalJumpTweenAction
        {
            Target = s.Show("figures/varno", -3, -2, 5).Place,
            EndValue = new Vector3(3, -2, 0) * s.Unit,
            JumpPower = 3 * s.Unit,
            NumJumps = 3,
            Duration = 1.5f,
        });
        Add("Punch", LoopKind.Restart,
            s => [new TransformPunchPositionTweenAction
            {
                Target = s.Show("figures/pelto", 0, 0, 7).Place,
                Punch = new(0, 2 * s.Unit, 0),
            }]);
        Add("Shake", LoopKind.Restart,
            s => [new TransformShakePositionTweenAction { Target = s.Show("figures/lirra", 0, 0, 7).Place, Strength = new(s.Unit) }]);
    }

    private void Turns()
    {
        Add("Rotate", s => new TransformRotateTweenAction
        {
            Target = s.Show("pictures/coin", size: 6).Place,
            EndValue = new(0, 0, 450),
            RotateMode = TurnKind.WholeWay,
        });
        Add("Local rotate", s => new TransformLocalRotateTweenAction { Target = s.Film().Brick.Place, EndValue = new(0, 90, 0) });
        Add("Rotate to",
            s => new TransformRotateQuaternionTweenAction { Target = s.Film().Brick.Place, EndValue = Turn.FromAngles(0, 60, 40) });
        Add("Local rotate to", s => new TransformLocalRotateQuaternionTweenAction
        {
            Target = s.Show("pictures/coin", size: 6).Place,
            EndValue = Turn.FromAngles(0, 0, -120),
        });
        Add("Blendable turns", LoopKind.Yoyo, s =>
        {
            var model = s.Film().Brick.Place;
            return [new TransformBlendableRotateByTweenAction { Target = model, ByValue = new(0, 120, 0) },
                Join(new TransformBlendableRotateByTweenAction { Target = model, ByValue = new(40, 0, 0), Ease = Ease.OutBack })];
        });
        Add("Blendable local turn", s =>
            new TransformBlendableLocalRotateByTweenAction { Target = s.Show("pictures/coin", size: 6).Place, ByValue = new(0, 0, 90) });
        Add("Look at", s => new TransformLookAtTweenAction { Target = s.Film().Brick.Place, Towards = new(3, 0, -1) });
        Add("Punch the turn", LoopKind.Restart,
            s => [new TransformPunchRotationTweenAction { Target = s.Show("figures/varno", size: 8).Place, Punch = new(0, 0, 20) }]);
        Add("Shake the turn", LoopKind.Restart,
            s => [new TransformShakeRotationTweenAction { Target = s.Show("figures/pelto", size: 8).Place, Strength = new(0, 0, 15) }]);
        Add("Scale", s => new TransformScaleTweenAction
        {
            Target = s.Show("figures/lirra").Place,
            EndValue = new(1.7f),
            Ease = Ease.OutElastic,
            Duration = 1.4f,
        });
        Add("Scale x", s => new TransformScaleXTweenAction { Target = s.Block().Place, EndValue = 2.5f });
        Add("Scale y", s => new TransformScaleYTweenAction { Target = s.Block().Place, EndValue = 2.5f });
        Add("Scale z", s => new TransformScaleZTweenAction { Target = s.Film().Brick.Place, EndValue = 2 });
        Add("Blendable scale", s => new TransformBlendableScaleByTweenAction { Target = s.Block().Place, EndValue = new(1, 0.4f, 0) });
        Add("Punch the scale", LoopKind.Restart,
            s => [new TransformPunchScaleTweenAction { Target = s.Show("figures/lirra", size: 7).Place, Punch = new(0.2f, -0.2f, 0) }]);
        Add("Shake the scale", LoopKind.Restart,
            s => [new TransformShakeScaleTweenAction { Target = s.Block(wide: 5, high: 5).Place, Strength = new(0.3f) }]);
        Add("Shake the camera", LoopKind.Restart,
            s => [new CameraShakePositionTweenAction { Target = s.Film().Camera, Strength = new(0.4f) }]);
        Add("Shake the camera's turn", LoopKind.Restart,
            s => [new CameraShakeRotationTweenAction { Target = s.Film().Camera, Strength = new(3) }]);
    }

    private static MotionPath Path(ActionStage s) =>
        new([new Vector3(-1.5f, 2.5f, 0) * s.Unit, new Vector3(1.5f, -2.5f, 0) * s.Unit, new Vector3(3.5f, 2, 0) * s.Unit]);

    private static UiRect Stretched(ActionStage s)
    {
        var block = s.Block().Rect;
        (block.AnchorLow, block.AnchorHigh, block.ExtraSize) = (new(0.2f), new(0.8f), Vector2.Zero);
        return block;
    }

    /// <summary>A block between two others, which make room for it.</summary>
    private static SizeHints Hints(ActionStage s)
    {
        s.Floor.Add<Row>(row => (row.Spacing, row.Align) = (0.5f * s.Unit, Align.Middle));
        var hints = ((Shape[])[s.Block(), s.Block(), s.Block()]).Select((block, i) =>
        {
            if (i == 1) block.Tint = ColorLibrary.Orange;
            return block.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (2 * s.Unit, 5 * s.Unit));
        }).ToArray();
        return hints[1];
    }

    /// <summary>A panel around three blocks.</summary>
    private static ContentSizeFitterTweenable Fitter(ActionStage s)
    {
        var panel = s.Block();
        panel.Object.Add<Mask>();
        panel.Object.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = ((int)s.Unit, 0.5f * s.Unit, Align.Middle));
        for (var i = 0; i < 3; i++)
            panel.Object.Put<Shape>("Dot", dot =>
            {
                dot.Corners = Corners.Pill;
                dot.Tint = ColorLibrary.Yellow;
            }).Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (1.5f * s.Unit, 3 * s.Unit));
        return panel.Object.Add<ContentSizeFitterTweenable>(fitter =>
        {
            fitter.HorizontalFit = ContentSizeFitterTweenable.FitMode.PreferredSize;
            fitter.VerticalFit = ContentSizeFitterTweenable.FitMode.PreferredSize;
            (fitter.BaseWidth, fitter.BaseHeight) = (2 * s.Unit, 2 * s.Unit);
        });
    }
}
