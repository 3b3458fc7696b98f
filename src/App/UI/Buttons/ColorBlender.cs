using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>For a button without a background: darkens its content while it is pressed.</summary>
public sealed class ColorBlender : Component
{
    private const byte Kept = 0xC8;
    private Color color;

    [field: Designed] public Element Icon { get; set; } = null!;
    [field: Designed] public Element Word { get; set; } = null!;

    public void SetColor(Color color) => Show(this.color = color);

    /// <summary>Darkens a colour by masking bits of each channel.</summary>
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
