using System.Numerics;
using Engine.Objects;

namespace UiTools.StatePresets.StatePresetRecords;

public sealed class RectTransformAnchorPosStatePresetRecord : AStatePresetRecord<UiRect, Vector2>
{
    protected override Vector2 Read(UiRect other) => other.Position2;
    protected override void Write(UiRect target, Vector2 value) => target.Position2 = value;
}

public sealed class RectTransformAnchorPosXStatePresetRecord : AStatePresetRecord<UiRect, float>
{
    protected override float Read(UiRect other) => other.Position2.X;
    protected override void Write(UiRect target, float value) => target.Position2 = target.Position2 with { X = value };
}

public sealed class RectTransformAnchorPosYStatePresetRecord : AStatePresetRecord<UiRect, float>
{
    protected override float Read(UiRect other) => other.Position2.Y;
    protected override void Write(UiRect target, float value) => target.Position2 = target.Position2 with { Y = value };
}

public sealed class RectTransformAnchorMinStatePresetRecord : AStatePresetRecord<UiRect>
{
    public Vector2 Value { get; set; }

    public override void Apply() => Target.AnchorLow = Value;
}

public sealed class RectTransformAnchorMaxStatePresetRecord : AStatePresetRecord<UiRect>
{
    public Vector2 Value { get; set; }

    public override void Apply() => Target.AnchorHigh = Value;
}

public sealed class RectTransformPivotStatePresetRecord : AStatePresetRecord<UiRect>
{
    public Vector2 Value { get; set; }

    public override void Apply() => Target.Pivot = Value;
}

public sealed class RectTransformPivotXStatePresetRecord : AStatePresetRecord<UiRect>
{
    public float Value { get; set; }

    public override void Apply() => Target.Pivot = Target.Pivot with { X = Value };
}

public sealed class RectTransformPivotYStatePresetRecord : AStatePresetRecord<UiRect>
{
    public float Value { get; set; }

    public override void Apply() => Target.Pivot = Target.Pivot with { Y = Value };
}

public sealed class RectTransformSizeDeltaStatePresetRecord : AStatePresetRecord<UiRect>
{
    public Vector2 Value { get; set; }

    public override void Apply()
    {
        Target.ExtraSize = Value;
        Target.MarkLayout();
    }
}

public sealed class RectTransformSizeDeltaXStatePresetRecord : AStatePresetRecord<UiRect>
{
    public float Value { get; set; }

    public override void Apply()
    {
        Target.ExtraSize = Target.ExtraSize with { X = Value };
        Target.MarkLayout();
    }
}

public sealed class RectTransformSizeDeltaYStatePresetRecord : AStatePresetRecord<UiRect>
{
    public float Value { get; set; }

    public override void Apply()
    {
        Target.ExtraSize = Target.ExtraSize with { Y = Value };
        Target.MarkLayout();
    }
}

public sealed class RectTransformScaleStatePresetRecord : AStatePresetRecord<UiRect, Vector3>
{
    protected override Vector3 Read(UiRect other) => other.LocalScale;
    protected override void Write(UiRect target, Vector3 value)
    {
        target.LocalScale = value;
        target.MarkLayout();
    }
}
