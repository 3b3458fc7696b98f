using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Gallery.Engine;
using UiTools.StatePresets;
using UiTools.StatePresets.StatePresetRecords;
using UiTools.TweenSequencer.TweenActions;

namespace Gallery.UiTools;

/// <summary>What each record of a state preset sets. The elements stay as built until the presets are applied.</summary>
public sealed class StatePresetsPage : GalleryPage
{
    private const int Columns = 6, Rows = 4;

    private SceneObject page = null!;
    private SceneObject? films;
    private Action shown = () => { };

    public override string Title => "Every record of a state preset";
    public override double BestAfter => 1;

    public override IEnumerable<PageState> States =>
    [
        new("Elements", () => Open(Elements)), new("Transforms", () => Open(Transforms)),
        new("As before", () => Open(shown, applies: false)), new("Apply", Apply),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        page = new SceneObject("Page", root);
        page.Rect.Fill(24, 24, 24, 24);
        BricksPage.Sun();
        Open(Elements);
    }

    private void Open(Action group) => Open(group, applies: true);

    private void Open(Action group, bool applies)
    {
        shown = group;
        foreach (var old in page.Children) old.Destroy();
        films?.Destroy();
        films = new("Films");
        page.Get<Grid>()?.Destroy();
        page.Add<Grid>(grid =>
        {
            grid.Cell = (page.Rect.Size - new Vector2(Columns - 1, Rows - 1) * 12) / new Vector2(Columns, Rows);
            grid.Spacing = new(12);
            grid.Columns = Columns;
        });
        group();
        page.Rect.LayoutNow();
        if (applies) Tween.Later(0.5, Apply).On(films);
    }

    private void Apply()
    {
        foreach (var preset in page.AllBelow<StatePresetBehaviour>()) preset.Apply();
    }

    private void Add(string name, Func<ActionStage, AStatePresetRecord> make)
    {
        var stage = new ActionStage(page, name, page.Get<Grid>()!.Cell, films!);
        stage.Floor.Add<StatePresetBehaviour>(preset => preset.StatePresetRecords = [make(stage)]);
    }

    private void Elements()
    {
        static Label Text(ActionStage s)
        {
            var label = s.Floor.PutLabel("Text", "Mika", 4 * s.Unit, 700);
            label.Rect.Fill();
            label.Align = TextAlign.Centre;
            return label;
        }

        static SizeHints Hints(ActionStage s)
        {
            s.Floor.Add<Row>(row => row.Align = Align.Middle);
            return s.Block().Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (3 * s.Unit, 3 * s.Unit));
        }

        static UiRect Stretched(ActionStage s)
        {
            var block = s.Block().Rect;
            (block.AnchorLow, block.AnchorHigh, block.ExtraSize) = (new(0.2f), new(0.8f), Vector2.Zero);
            return block;
        }

        Add("Fade", s => new ImageFadeStatePresetRecord { Target = s.Block(), Value = 0.3f });
        Add("Colour", s => new ImageColorStatePresetRecord { Target = s.Block(), Color = ColorLibrary.Orange });
        Add("Fill amount", s =>
        {
            var coin = s.Show("pictures/coin");
            (coin.Style, coin.FillFrom) = (PictureStyle.Filled, FillFrom.RingClockwise);
            return new ImageFillAmountStatePresetRecord { Target = coin, Value = 0.6f };
        });
        Add("Text fade", s => new TextFadeStatePresetRecord { Target = Text(s), Value = 0.3f });
        Add("Text colour", s => new TextColorStatePresetRecord { Target = Text(s), Color = ColorLibrary.Red });
        Add("Anchored position", s => new RectTransformAnchorPosStatePresetRecord
        {
            Target = s.Show("pictures/coin", -2, 0, 4).Rect,
            TargetType = PositionTargetType.Transform,
            TargetTransform = s.Goal(3, 2).Rect,
        });
        Add("Anchored x",
            s => new RectTransformAnchorPosXStatePresetRecord { Target = s.Show("pictures/coin", -2, 0, 4).Rect, Value = 3 * s.Unit });
        Add("Anchored y",
            s => new RectTransformAnchorPosYStatePresetRecord { Target = s.Show("pictures/coin", -2, 0, 4).Rect, Value = 2 * s.Unit });
        Add("Low anchor", s => new RectTransformAnchorMinStatePresetRecord { Target = Stretched(s), Value = new(0.5f) });
        Add("High anchor", s => new RectTransformAnchorMaxStatePresetRecord { Target = Stretched(s), Value = new(0.5f) });
        Add("Pivot", s => new RectTransformPivotStatePresetRecord { Target = s.Block().Rect, Value = Vector2.Zero });
        Add("Pivot x", s => new RectTransformPivotXStatePresetRecord { Target = s.Block().Rect, Value = 0 });
        Add("Pivot y", s => new RectTransformPivotYStatePresetRecord { Target = s.Block().Rect, Value = 0 });
        Add("Size", s => new RectTransformSizeDeltaStatePresetRecord { Target = s.Block().Rect, Value = new Vector2(7, 7) * s.Unit });
        Add("Width", s => new RectTransformSizeDeltaXStatePresetRecord { Target = s.Block().Rect, Value = 7 * s.Unit });
        Add("Height", s => new RectTransformSizeDeltaYStatePresetRecord { Target = s.Block().Rect, Value = 7 * s.Unit });
        Add("Scale", s => new RectTransformScaleStatePresetRecord { Target = s.Block().Rect, Value = new(2) });
        Add("Wished width", s => new LayoutPreferredSizeWidthStatePresetRecords { Target = Hints(s), Value = 7 * s.Unit });
        Add("Wished height", s => new LayoutPreferredSizeHeightStatePresetRecords { Target = Hints(s), Value = 7 * s.Unit });
        Add("Object on or off", s =>
        {
            var shown = s.Show("figures/pelto", size: 7).Object;
            shown.Active = false;
            return new SceneObjectActiveStatePresetRecord { Target = shown, Active = true };
        });
        Add("Component on or off", s =>
        {
            var shown = s.Show("figures/varno", size: 7);
            shown.On = false;
            return new BehaviourEnabledStatePresetRecords { Target = shown, Enabled = true };
        });
        Add("Event", s =>
        {
            var text = Text(s);
            text.Text = "";
            return new EventInvokeStatePresetRecords { Target = () => text.Text = "Hello!" };
        });
    }

    private void Transforms()
    {
        static Place Coin(ActionStage s) => s.Show("pictures/coin", -2, 0, 4).Place;
        static Place Brick(ActionStage s) => s.Film().Brick.Place;

        Add("Position", s => new TransformPositionStatePresetRecord
        {
            Target = Coin(s),
            TargetType = PositionTargetType.Transform,
            TargetTransform = s.Goal(3, 2).Place,
        });
        Add("Position x", s => new TransformPositionXStatePresetRecord { Target = Brick(s), Value = 1.2f });
        Add("Position y", s => new TransformPositionYStatePresetRecord { Target = Brick(s), Value = 1.2f });
        Add("Position z", s => new TransformPositionZStatePresetRecord { Target = Brick(s), Value = -2 });
        Add("Local position", s => new TransformLocalPositionStatePresetRecord { Target = Coin(s), Value = new Vector3(3, 2, 0) * s.Unit });
        Add("Local position x", s => new TransformLocalPositionXStatePresetRecord { Target = Coin(s), Value = 3 * s.Unit });
        Add("Local position y", s => new TransformLocalPositionYStatePresetRecord { Target = Coin(s), Value = 2 * s.Unit });
        Add("Local position z", s => new TransformLocalPositionZStatePresetRecord { Target = Brick(s), Value = 2 });
        Add("Scale", s => new TransformScaleStatePresetRecord { Target = s.Show("figures/lirra").Place, Value = new(1.6f) });
        Add("Scale x", s => new TransformScaleXStatePresetRecord { Target = s.Block().Place, Value = 2 });
        Add("Scale y", s => new TransformScaleYStatePresetRecord { Target = s.Block().Place, Value = 2 });
        Add("Scale z", s => new TransformScaleZStatePresetRecord { Target = Brick(s), Value = 2 });
        Add("Rotation", s => new TransformRotationStatePresetRecord { Target = Brick(s), Value = new(30, 60, 0) });
        Add("Rotation x", s => new TransformRotationXStatePresetRecord { Target = Brick(s), Value = 40 });
        Add("Rotation y", s => new TransformRotationYStatePresetRecord { Target = Brick(s), Value = 60 });
        Add("Rotation z", s => new TransformRotationZStatePresetRecord { Target = s.Show("pictures/coin", size: 6).Place, Value = 120 });
        Add("Look at", s => new TransformLookAtStatePresetRecord { Target = Brick(s), Value = new(3, -1, -1) });
    }
}
