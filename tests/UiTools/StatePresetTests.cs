using System.Numerics;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using UiTools.StatePresets;
using UiTools.StatePresets.StatePresetRecords;
using UiTools.TweenSequencer.TweenActions;

namespace UiTools.Tests;

public sealed class StatePresetTests : IDisposable
{
    private static readonly Color red = new(1, 0, 0);

    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject thing = SceneObject.NewUi("thing");

    public void Dispose() => run.Dispose();

    /// <summary>What each record sets, and what it must leave alone.</summary>
    public static TheoryData<Func<SceneObject, AStatePresetRecord>, Func<SceneObject, object>, object> Records => new()
    {
        {
            o => new ImageFadeStatePresetRecord { Target = o.Get<Picture>()!, Value = 0.5f },
            o => o.Get<Picture>()!.Tint,
            red.WithOpacity(0.5f)
        },
        { o => new ImageFillAmountStatePresetRecord { Target = o.Get<Picture>()!, Value = 0.5f }, o => o.Get<Picture>()!.Filled, 0.5f },
        {
            o => new RectTransformAnchorPosXStatePresetRecord { Target = o.Rect, Value = 7 },
            o => o.Rect.AnchoredPosition,
            new Vector3(7, 2, 3)
        },
        {
            o => new RectTransformAnchorPosYStatePresetRecord { Target = o.Rect, Value = 7 },
            o => o.Rect.AnchoredPosition,
            new Vector3(1, 7, 3)
        },
        { o => new RectTransformPivotXStatePresetRecord { Target = o.Rect, Value = 1 }, o => o.Rect.Pivot, new Vector2(1, 0.5f) },
        { o => new RectTransformPivotYStatePresetRecord { Target = o.Rect, Value = 1 }, o => o.Rect.Pivot, new Vector2(0.5f, 1) },
        { o => new RectTransformSizeDeltaXStatePresetRecord { Target = o.Rect, Value = 7 }, o => o.Rect.ExtraSize, new Vector2(7, 100) },
        { o => new RectTransformSizeDeltaYStatePresetRecord { Target = o.Rect, Value = 7 }, o => o.Rect.ExtraSize, new Vector2(100, 7) },
        { o => new TransformPositionZStatePresetRecord { Target = o.Place, Value = 7 }, o => o.Place.Position, new Vector3(1, 2, 7) },
        {
            o => new TransformLocalPositionYStatePresetRecord { Target = o.Place, Value = 7 },
            o => o.Place.LocalPosition,
            new Vector3(1, 7, 3)
        },
        { o => new TransformScaleXStatePresetRecord { Target = o.Place, Value = 7 }, o => o.Place.LocalScale, new Vector3(7, 1, 1) },
        {
            o => new LayoutPreferredSizeHeightStatePresetRecords { Target = o.Get<SizeHints>()!, Value = 7 },
            o => (o.Get<SizeHints>()!.Width, o.Get<SizeHints>()!.Height),
            (-1f, 7f)
        },
        { o => new BehaviourEnabledStatePresetRecords { Target = o.Get<Picture>()! }, o => o.Get<Picture>()!.On, false },
        { o => new SceneObjectActiveStatePresetRecord { Target = o }, o => o.Active, false },
    };

    [Theory]
    [MemberData(nameof(Records))]
    public void A_record_sets_one_property(Func<SceneObject, AStatePresetRecord> make, Func<SceneObject, object> read, object expected)
    {
        thing.Add<Picture>(picture => picture.Tint = red);
        thing.Add<SizeHints>();
        thing.Rect.AnchoredPosition = new(1, 2, 3);
        thing.Add<StatePresetBehaviour>(preset => preset.StatePresetRecords = [make(thing)]).Apply();
        Assert.Equal(expected, read(thing));
    }

    [Fact]
    public void Later_records_win_and_values_can_come_from_another_object()
    {
        var other = SceneObject.NewUi("other");
        other.Place.Position = new(40, 50, 0);
        thing.Place.LocalAngles = new(0, 0, 30);
        var calls = 0;
        var preset = thing.Add<StatePresetBehaviour>(preset => preset.StatePresetRecords =
        [
            new TransformPositionStatePresetRecord { Target = thing.Place, Value = new(9) },
            new EventInvokeStatePresetRecords { Target = () => calls += thing.Place.Position.X == 9 ? 1 : 100 },
            new TransformPositionStatePresetRecord
            {
                Target = thing.Place,
                TargetType = PositionTargetType.Transform,
                TargetTransform = other.Place,
            },
            new TransformRotationZStatePresetRecord { Target = thing.Place, Value = 90 },
        ]);
        preset.Apply();
        other.Place.Position = default;
        Assert.Equal((new(40, 50, 0), 1), (thing.Place.Position, calls));
        Assert.True(Near.Equal(Turn.FromAngles(0, 0, 90), thing.Place.Rotation));
    }
}
