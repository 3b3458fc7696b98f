using App.Data;
using App.Tests.UI.Navigation;
using App.UI.Navigation;
using App.UI.Navigation.Screens.MainMap;
using App.UI.Popups;
using App.ZEKORootFacades;
using Engine.Controls;
using Engine.Injection;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Localization;

namespace App.Tests.Sets;

public sealed class CatalogueTests : IDisposable
{
    private readonly Frame frame = new();
    private readonly NavigationScreenSetCatalog catalogue;

    public CatalogueTests()
    {
        LocalizationManagerFacade.Use(new(["en_GB", "de_DE"]));
        foreach (var type in (UiScreenType[])[UiScreenType.Intro, UiScreenType.PlayCenter, UiScreenType.Community]) frame.Put(type, UiScreenDisplayLayer.Main);
        frame.Open();
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        catalogue = frame.View.Object.FindBelow<NavigationScreenSetCatalog>(Inactive.Include)!;
        frame.Go(UiScreenType.FieldUi);
        frame.Go(UiScreenType.SetCatalogScreen);
    }

    private string Found => string.Join(" | ", catalogue.Rows.Select(row => string.Join(' ', row)));

    [Fact]
    public void Every_set_stands_in_one_row_and_a_search_replaces_them_all()
    {
        var all = catalogue.Rows.SelectMany(row => row).ToList();
        Assert.Equal(all.Distinct(), all);
        Assert.Contains("81203", all);
        Assert.DoesNotContain("80065", all); // a tutorial

        catalogue.SearchField.Text = "  Hill   mill";
        HandClock.Advance(0.1);
        Assert.Equal(("Hill mill", "81301"), (catalogue.SearchField.Text, Found));
        catalogue.SearchField.Text = "8120";
        HandClock.Advance(0.1);
        Assert.Equal("81201 81202 81203", Found);
        catalogue.SearchField.Text = "qqqqqqqq";
        HandClock.Advance(0.1);
        Assert.Equal(("", true), (Found, catalogue.FeedbackLabel.Object.Active));
        catalogue.DeleteCurrentSearchButton.Click();
        HandClock.Advance(0.1);
        Assert.Equal(all, catalogue.Rows.SelectMany(row => row));

        LocalizationManagerFacade.ChangeLanguage(Locale.Parse("de_DE"));
        catalogue.SearchField.Text = "hill mill"; // English names are found in every language
        HandClock.Advance(0.1);
        Assert.StartsWith("81301", Found);
    }

    [Fact]
    public void A_set_is_added_once_however_often_it_is_tapped_and_leads_to_the_field()
    {
        var data = Services.Current!.Get<IDataManager>();
        var card = catalogue.Object.AllBelow<CatalogCardView>().Find(card => card.Sku == "81302")!;
        for (var i = 0; i < 3; i++) card.Get<Button>()!.Click();
        frame.Settle();
        var popup = (ScreenParameterPopup)frame.Model.CurrentParameters!;
        Assert.Equal("MOSK_BI/Add", popup.ButtonsData[0].TextTerm);
        frame.View.GetScreenFromType(UiScreenType.Popup).Object.AllBelow<Button>().Find(button => button.Object.FindBelow<Label>()?.Text == "Add")!.Click();
        Assert.True(HandClock.AdvanceUntil(() => frame.Controller.CurrentScreenType == UiScreenType.FieldUi, 5));
        Assert.True(data.IsInDigitalCollection("81302"));
    }

    public void Dispose() => frame.Dispose();
}
