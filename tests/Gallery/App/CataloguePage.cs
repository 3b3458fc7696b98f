using System.Numerics;
using App;
using App.Data;
using App.Field.Catalogue;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Objects;

namespace Gallery.App;

public sealed class CataloguePage : AppPage
{
    public override string Title => "Every set, and a search that forgives";
    public override double BestAfter => 5;

    private static NavigationScreenSetCatalog Screen => Scenes.FindAll<NavigationScreenSetCatalog>()[0];

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Drag the sets up", () =>
        {
            Hand.Press(Device.Pixels / 2);
            Hand.Move(Device.Pixels * new Vector2(0.5f, 0.9f));
        }),
        new("Let go", () => Hand.Release(Device.Pixels * new Vector2(0.5f, 0.9f))),
        new("Tap the field", () => Screen.SkuSearchField.SearchField.Select()),
        new("Leave the field", () => Screen.SkuSearchField.SearchField.Deselect()),
        new("Search mil", () => Screen.SkuSearchField.SearchField.Text = "mil"),
        new("Misspelt", () => Screen.SkuSearchField.SearchField.Text = "ref gaet"),
        new("Nothing found", () => Screen.SkuSearchField.SearchField.Text = "zzzzz"),
        new("Tap the first", () => Scenes.FindAll<CatalogCardView>().FirstOrDefault()?.Get<Button>()!.Click()),
    ];

    protected override void Begin()
    {
        Get<IDataManager>().AddToDigitalCollection("81301");
        Controller.RequestChangeScreen(UiScreenType.SetCatalogScreen);
    }
}
