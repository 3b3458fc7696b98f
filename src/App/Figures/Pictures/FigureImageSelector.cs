using App.Toys;
using App.Utility;
using DeviceSdk.Figures;
using Engine.Content;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace App.Figures.Pictures;

/// <summary>Shows a figure in its current costume.</summary>
public sealed class FigureImageSelector : Component
{
    [Designed] public OutfitViewsContainer outfitViewsContainer = OutfitViewsContainer.All;

    private static readonly Color silhouetteColor = Color.Blend(ColorLibrary.White, ColorLibrary.Purple, 0.25f);
    private Picture? image;

    /// <summary>The shape behind the figure that takes the figure's pale colour, if there is one.</summary>
    [field: Designed] public Shape? Ground { get; set; }

    /// <summary>
    /// A figure of the given size with its shadow, <paramref name="above"/> points above the middle of the frame's lower edge.
    /// </summary>
    public static FigureImageSelector Put(Shape frame, string name, float size, float above) => Lifecycle.Build(() =>
    {
        var shadow = frame.Object.Put<Picture>(name + " shadow", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("pictures/shadow");
            picture.CatchesTouches = false;
        });
        shadow.Rect.Pin(new(0.5f, 0), new(0, above + size * 0.015f), new(size * 0.63f, size * 0.1f));
        var figure = frame.Object.Put<Picture>(name, picture => picture.CatchesTouches = false);
        figure.Rect.Pin(new(0.5f, 0), new(0, above), new(size));
        return figure.Object.Add<FigureImageSelector>();
    });

    public void SetFigureSprite(OutfitValue outfitValue, FigureType figureType)
    {
        image ??= Get<Picture>();
        if (image is not null)
        {
            image.Sprite = outfitViewsContainer.FindOutfitViewBasedOnFigure(outfitValue, figureType).sprite;
            image.Tint = Color.White;
        }
        Ground?.Tint = LevelPlayColorScheme.Of(figureType).Pale;
    }

    /// <summary>Shows the place of a figure that is not there.</summary>
    public void ShowSilhouette(FigureType figureType)
    {
        image ??= Get<Picture>();
        if (image is not null) (image.Sprite, image.Tint) = (Silhouette(figureType), silhouetteColor);
    }

    /// <param name="figureType"><see cref="FigureType.Unknown"/> gives a shape that is like none of the figures.</param>
    public static Sprite? Silhouette(FigureType figureType) => Packaged.Load<Sprite>(
        "pictures/silhouette-" + (figureType == FigureType.Unknown ? "friend" : figureType.ToString().ToLowerInvariant()));

    protected override void Created() => image ??= Get<Picture>();
}
