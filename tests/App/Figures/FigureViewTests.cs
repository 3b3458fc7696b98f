using App.Figures.Pictures;
using App.Toys;
using DeviceSdk.Figures;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;

namespace App.Tests.Figures;

public sealed class FigureViewTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    [Fact]
    public void Every_figure_has_a_picture_for_every_costume()
    {
        foreach (var type in (FigureType[])[FigureType.Pelto, FigureType.Varno, FigureType.Lirra])
            foreach (var outfit in Enum.GetValues<OutfitValue>())
                Assert.True(OutfitViewsContainer.All.FindOutfitViewBasedOnFigure(outfit, type).sprite is not null, $"{type} {outfit}");
    }

    [Fact]
    public void A_missing_costume_is_replaced_by_the_first_picture()
    {
        static OutfitView View(OutfitValue value) => new(value, new(static () => new Sprite(new Texture(1, 1))));
        var (bare, unknown, fox) = (View(OutfitValue.NoOutfit), View(OutfitValue.UnknownOutfit), View(OutfitValue.FoxOutfit));
        var views = new OutfitViewsContainer { peltoOutfitViews = [bare, unknown], varnoOutfitViews = [fox] };
        Assert.Same(bare, views.FindOutfitViewBasedOnFigure(OutfitValue.PondOutfit, FigureType.Pelto));
        Assert.Same(fox, views.FindOutfitViewBasedOnFigure(OutfitValue.NoOutfit, FigureType.Varno));
        Assert.Same(unknown, views.FindOutfitViewBasedOnFigure(OutfitValue.NoOutfit, FigureType.Unknown));
        Assert.Null(views.FindOutfitViewBasedOnFigure(OutfitValue.NoOutfit, FigureType.Lirra).sprite);
        Assert.Same(fox, views.FindOutfitViewForAnyFigure(OutfitValue.FoxOutfit));

        var selector = SceneObject.NewUi("figure")
            .Add<Picture>().Object.Add<FigureImageSelector>(selector => selector.outfitViewsContainer = views);
        selector.SetFigureSprite(OutfitValue.FoxOutfit, FigureType.Varno);
        Assert.Same(fox.sprite, selector.Get<Picture>()!.Sprite);
    }
}
