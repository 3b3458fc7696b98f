using App.Utility;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>Turns the graphic beside it grey while the button cannot be used.</summary>
public sealed class ColorIfDisabled : InteractableObserver
{
    [Designed] private Color? normalColor;
    private Element? graphic;
    private bool? lastInteractableState;

    [field: Designed] public Color DisabledColor { get; set; } = ColorLibrary.Silver;

    /// <summary>The colour of the enabled state. Until it is set, the colour that the graphic was created with.</summary>
    public Color? NormalColor
    {
        get => normalColor;
        set
        {
            normalColor = value;
            if (graphic is not null && lastInteractableState == true) SetColor(true);
        }
    }

    /// <summary>Keeps the graphic's opacity.</summary>
    public void SetColor(bool isInteractable)
    {
        if (graphic is null || normalColor is not { } normal) return;
        graphic.Tint = (isInteractable ? normal : DisabledColor) with { A = graphic.Tint.A };
    }

    public void GetGraphics()
    {
        if (graphic is not null) return;
        graphic = Get<Element>();
        if (normalColor is null) NormalColor = graphic?.Tint;
        else SetColor(lastInteractableState ?? true);
    }

    protected override void OnInteractableChanged(bool value)
    {
        lastInteractableState = value;
        GetGraphics();
        SetColor(value);
    }
}
