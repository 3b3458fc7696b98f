using App;
using App.Data;
using App.Field.Catalogue;
using App.Field.Home;
using Engine.Controls;
using Engine.Motion;
using Engine.Objects;

namespace Gallery.App;

public sealed class BundlePage : AppPage
{
    public override string Title => "What a bundle holds";
    public override double BestAfter => 9;

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Unbox the next", () => With(static card => Get<IDataManager>().UnboxSet(card.Sku))),
        new("Open the first", () => Scenes.FindAll<CatalogCardView>().FirstOrDefault()?.Get<Button>()!.Click()),
        new("Back", () => Controller.RequestChangeScreen(UiScreenType.FieldUi)), new("Open", Open),
    ];

    protected override void Begin()
    {
        Get<IDataManager>().AddToDigitalCollection("81401");
        Tween.Later(4, Open);
    }

    private static void Open() => Scenes.FindAll<Sku>().FirstOrDefault()?.Get<Button>()!.Click();

    private static void With(Action<CatalogCardView> action)
    {
        if (Scenes.FindAll<CatalogCardView>().FirstOrDefault(static card => !card.UnlockedMark.Active) is not { } next) return;
        action(next);
        next.RefreshIcons();
    }
}
