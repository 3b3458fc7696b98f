using Engine.Controls;
using Engine.Layout;
using Engine.Maths;

namespace UiTools.StatePresets.StatePresetRecords;

public sealed class ImageFadeStatePresetRecord : AStatePresetRecord<Element>
{
    public float Value { get; set; }

    public override void Apply() => Target.Tint = Target.Tint.WithOpacity(Value);
}

public sealed class ImageColorStatePresetRecord : AStatePresetRecord<Element>
{
    public Color Color { get; set; }

    public override void Apply() => Target.Tint = Color;
}

public sealed class ImageFillAmountStatePresetRecord : AStatePresetRecord<Picture>
{
    public float Value { get; set; }

    public override void Apply() => Target.Filled = Value;
}

public sealed class TextFadeStatePresetRecord : AStatePresetRecord<Label>
{
    public float Value { get; set; }

    public override void Apply() => Target.Tint = Target.Tint.WithOpacity(Value);
}

public sealed class TextColorStatePresetRecord : AStatePresetRecord<Label>
{
    public Color Color { get; set; }

    public override void Apply() => Target.Tint = Color;
}
