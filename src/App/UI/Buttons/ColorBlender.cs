using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>A button without a face: what stands there is darker while it is pressed.</summary>
public sealed class ColorBlender : Component
{
    private const byte Kept = 0xC8;
    private Color color;

    [field: Designed] public Element Icon { get; set; } = null!;
    [field: Designed] public Element Word { get; set; } = null!;

    public void SetColor(Color color) => Show(this.color = color);

    /// <summary>Each channel keeps only some of its bits.</summary>
    public static Color Blend(Color color)
    {
        return new(Darken(color.R), Darken(color.G), Darken(color.B), 1);

        static float Darken(float channel) => ((byte)MathF.Round(channel * 255) & Kept) / 255f;
    }

    protected override void Created()
    {
        var button = Get<Button>()!;
        button.Pressed += () => Show(Blend(color));
        button.Released += () => Show(color);
    }

    private void Show(Color shown) => Icon.Tint = Word.Tint = shown;
}
