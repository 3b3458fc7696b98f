using System.Numerics;
using Engine.Layout;
using Engine.Objects;

namespace UiTools.Effects;

/// <summary>Changes the colours of the element beside it.</summary>
public sealed class HSBEffect : Component
{
    private const string ValuesName = "_HSBC", BlendName = "_Blend";

    [Designed] private float hue, saturation = 1, brightness = 1, colorizeAmount, blendAmount = 1;
    private Element? graphic;
    private UiMaterial? material;

    static HSBEffect() => UiMaterial.Register(HSBShader.Name, HSBShader.Draw);

    /// <summary>
    /// Sets how much the hue is turned (0 to 1 is a full circle), and the factors for saturation and brightness (1 changes
    /// nothing).
    /// </summary>
    public void SetHSB(float hue, float saturation, float brightness)
    {
        (this.hue, this.saturation, this.brightness) = (hue, saturation, brightness);
        WriteValues();
    }

    /// <summary>Sets how far all colours take on the one hue, from 0 to 1.</summary>
    public void SetColorizeAmount(float amount)
    {
        colorizeAmount = amount;
        WriteValues();
    }

    /// <summary>Sets the strength of the whole effect, from 0 to 1.</summary>
    public void SetBlendAmount(float amount)
    {
        blendAmount = amount;
        WriteValues();
    }

    protected override void Created()
    {
        graphic = Get<Element>();
        if (graphic is null) return;
        graphic.Material = material = new(HSBShader.Name);
        WriteValues();
    }

    protected override void Destroyed()
    {
        if (graphic is not null && graphic.Material == material) graphic.Material = null;
    }

    private void WriteValues()
    {
        // The element's material may have been replaced by a copy since.
        if (graphic?.Material is not { } shown) return;
        shown.Set(ValuesName, new Vector4(hue, saturation, brightness, colorizeAmount));
        shown.Set(BlendName, blendAmount);
    }
}
