using System.Numerics;
using Engine.Objects;

namespace UiTools.StatePresets.StatePresetRecords;

public sealed class TransformPositionStatePresetRecord : AStatePresetRecord<Place, Vector3>
{
    protected override Vector3 Read(Place other) => other.Position;
    protected override void Write(Place target, Vector3 value) => target.Position = value;
}

public sealed class TransformPositionXStatePresetRecord : AStatePresetRecord<Place, float>
{
    protected override float Read(Place other) => other.Position.X;
    protected override void Write(Place target, float value) => target.Position = target.Position with { X = value };
}

public sealed class TransformPositionYStatePresetRecord : AStatePresetRecord<Place, float>
{
    protected override float Read(Place other) => other.Position.Y;
    protected override void Write(Place target, float value) => target.Position = target.Position with { Y = value };
}

public sealed class TransformPositionZStatePresetRecord : AStatePresetRecord<Place, float>
{
    protected override float Read(Place other) => other.Position.Z;
    protected override void Write(Place target, float value) => target.Position = target.Position with { Z = value };
}

public sealed class TransformLocalPositionStatePresetRecord : AStatePresetRecord<Place>
{
    public Vector3 Value { get; set; }

    public override void Apply() => Target.LocalPosition = Value;
}

public sealed class TransformLocalPositionXStatePresetRecord : AStatePresetRecord<Place>
{
    public float Value { get; set; }

    public override void Apply() => Target.LocalPosition = Target.LocalPosition with { X = Value };
}

public sealed class TransformLocalPositionYStatePresetRecord : AStatePresetRecord<Place>
{
    public float Value { get; set; }

    public override void Apply() => Target.LocalPosition = Target.LocalPosition with { Y = Value };
}

public sealed class TransformLocalPositionZStatePresetRecord : AStatePresetRecord<Place>
{
    public float Value { get; set; }

    public override void Apply() => Target.LocalPosition = Target.LocalPosition with { Z = Value };
}

public sealed class TransformScaleStatePresetRecord : AStatePresetRecord<Place>
{
    public Vector3 Value { get; set; }

    public override void Apply() => Target.LocalScale = Value;
}

public sealed class TransformScaleXStatePresetRecord : AStatePresetRecord<Place>
{
    public float Value { get; set; }

    public override void Apply() => Target.LocalScale = Target.LocalScale with { X = Value };
}

public sealed class TransformScaleYStatePresetRecord : AStatePresetRecord<Place>
{
    public float Value { get; set; }

    public override void Apply() => Target.LocalScale = Target.LocalScale with { Y = Value };
}

public sealed class TransformScaleZStatePresetRecord : AStatePresetRecord<Place>
{
    public float Value { get; set; }

    public override void Apply() => Target.LocalScale = Target.LocalScale with { Z = Value };
}

/// <summary>Degrees about the fixed world axes.</summary>
public sealed class TransformRotationStatePresetRecord : AStatePresetRecord<Place>
{
    public Vector3 Value { get; set; }

    public override void Apply() => Target.Angles = Value;
}

public sealed class TransformRotationXStatePresetRecord : AStatePresetRecord<Place>
{
    public float Value { get; set; }

    public override void Apply() => Target.Angles = Target.Angles with { X = Value };
}

public sealed class TransformRotationYStatePresetRecord : AStatePresetRecord<Place>
{
    public float Value { get; set; }

    public override void Apply() => Target.Angles = Target.Angles with { Y = Value };
}

public sealed class TransformRotationZStatePresetRecord : AStatePresetRecord<Place>
{
    public float Value { get; set; }

    public override void Apply() => Target.Angles = Target.Angles with { Z = Value };
}

/// <summary>Turns the object towards a position in the world.</summary>
public sealed class TransformLookAtStatePresetRecord : AStatePresetRecord<Place, Vector3>
{
    public Vector3 UpVector { get; set; } = Vector3.UnitY;

    protected override Vector3 Read(Place other) => other.Position;
    protected override void Write(Place target, Vector3 value) => target.LookAt(value, UpVector);
}
