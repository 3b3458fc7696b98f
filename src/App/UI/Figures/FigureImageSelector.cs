using App.Figures;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Objects;

namespace App.UI.Figures;

/// <summary>Shows a figure in what it wears.</summary>
public sealed class FigureImageSelector : Component
{
    [Designed] public OutfitViewsContainer outfitViewsContainer = OutfitViewsContainer.All;

    private Picture? image;

    public void SetFigureSprite(OutfitValue outfitValue, FigureType figureType)
    {
        image ??= Get<Picture>();
        if (image is not null) image.Sprite = outfitViewsContainer.FindOutfitViewBasedOnFigure(outfitValue, figureType).sprite;
    }

    protected override void Created() => image ??= Get<Picture>();
}
