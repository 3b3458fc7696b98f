using App.Toys;
using DeviceSdk.Figures;
using Engine.Pictures;

namespace App.Figures.Pictures;

/// <summary>A figure in one costume. The picture is drawn on first use.</summary>
public sealed class OutfitView(OutfitValue outfitValue, Lazy<Sprite?> picture)
{
    public static readonly OutfitView Empty = new(OutfitValue.NoOutfit, new((Sprite?)null));

    public OutfitValue outfitValue { get; } = outfitValue;
    public Sprite? sprite => picture.Value;
}

/// <summary>All costumes of each figure. The first picture of a list is used for costumes that the figure does not have.</summary>
public sealed class OutfitViewsContainer
{
    /// <summary>The app's costumes; their pictures are shared.</summary>
    public static readonly OutfitViewsContainer All = new()
    {
        peltoOutfitViews = WardrobeOf(FigureType.Pelto, "normal"),
        varnoOutfitViews = WardrobeOf(FigureType.Varno, "varno"),
        lirraOutfitViews = WardrobeOf(FigureType.Lirra, "lirra"),
    };

    public IReadOnlyList<OutfitView> peltoOutfitViews { get; init; } = [];
    public IReadOnlyList<OutfitView> varnoOutfitViews { get; init; } = [];
    public IReadOnlyList<OutfitView> lirraOutfitViews { get; init; } = [];

    public OutfitView FindOutfitViewBasedOnFigure(OutfitValue outfitValue, FigureType figureType) => figureType switch
    {
        FigureType.Pelto => FindOutfitView(peltoOutfitViews, outfitValue),
        FigureType.Varno => FindOutfitView(varnoOutfitViews, outfitValue),
        FigureType.Lirra => FindOutfitView(lirraOutfitViews, outfitValue),
        _ => FindOutfitView(peltoOutfitViews, OutfitValue.UnknownOutfit),
    };

    public OutfitView FindOutfitView(IReadOnlyList<OutfitView> views, OutfitValue outfitValue) =>
        views.FirstOrDefault(view => view.outfitValue == outfitValue) ?? views.FirstOrDefault(OutfitView.Empty);

    public OutfitView FindOutfitViewForAnyFigure(OutfitValue outfitValue) =>
        peltoOutfitViews.Concat(varnoOutfitViews).Concat(lirraOutfitViews).FirstOrDefault(view => view.outfitValue == outfitValue,
            OutfitView.Empty);

    private static OutfitView[] WardrobeOf(FigureType figure, string everyday)
    {
        return
        [
            Wears(OutfitValue.NoOutfit, null),
            Wears(OutfitValue.NormalOutfit, everyday),
            Wears(figure == FigureType.Lirra ? OutfitValue.LirraOutfit : OutfitValue.VarnoOutfit, everyday),
            Wears(OutfitValue.RotorOutfit, "rotor"),
            Wears(OutfitValue.FoxOutfit, "fox"),
            Wears(OutfitValue.LirraFoxOutfit, "fox"),
            Wears(OutfitValue.EmberOutfit, "ember"),
            Wears(OutfitValue.BuilderOutfit, "builder"),
            Wears(OutfitValue.PolarOutfit, "polar"),
            Wears(OutfitValue.QuovalOutfit, "quoval"),
            Wears(OutfitValue.HoneyOutfit, "honey"),
            Wears(OutfitValue.PondOutfit, "pond"),
            Wears(OutfitValue.CleanerOutfit, "cleaner"),
            Wears(OutfitValue.FrostOutfit, "frost"),
        ];

        OutfitView Wears(OutfitValue value, string? clothes) => new(value, new(() => DressedFigure.Draw(figure, clothes)));
    }
}
