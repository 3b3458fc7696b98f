using App.Data;
using App.Data.UserData;
using App.Field.Catalogue;
using App.Sets;
using App.Tests.UI.Navigation;
using App.UI.Navigation;
using App.UI.Popups;
using App.Utility.Texts;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Localization;

namespace App.Tests.Field;

public sealed class CatalogueTests : IDisposable
{
    private readonly Frame frame = new(UiScreenType.FieldUi, UiScreenType.SetCatalogScreen, UiScreenType.Popup);
    private readonly NavigationScreenSetCatalog catalogue;

    public CatalogueTests()
    {
        LocalizationManagerFacade.Use(new(["en_GB", "de_DE"]));
        foreach (var type in (UiScreenType[])[UiScreenType.Intro, UiScreenType.PlayCenter, UiScreenType.Community])
            frame.Put(type, UiScreenDisplayLayer.Main);
        frame.Put(UiScreenType.ScanQrCode, UiScreenDisplayLayer.Overlay);
        frame.Open();
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        catalogue = frame.View.Object.FindBelow<NavigationScreenSetCatalog>(Inactive.Include)!;
        frame.Go(UiScreenType.FieldUi);
        frame.Go(UiScreenType.SetCatalogScreen);
    }

    private string Found => string.Join(" | ", catalogue.ContentPopulator.Skus.Select(row => string.Join(' ', row)));
    private SkuSearchField Field => catalogue.SkuSearchField;

    [Fact]
    public void Every_set_is_in_exactly_one_row_and_a_search_replaces_all_rows()
    {
        var (rows, all) = (Found, catalogue.ContentPopulator.Skus.SelectMany(row => row).ToList());
        Assert.Equal(all.Distinct(), all);
        Assert.Contains("81203", all);
        Assert.DoesNotContain("80065", all); // a tutorial

        Type("Hill mill", finds: "81301");
        Type("8120", finds: "81201 81202 81203");
        Type("８１２０", finds: "81201 81202 81203"); // full-width digits, as Japanese keyboards type them
        Type("qqqqqqqq", finds: "");
        Assert.True(catalogue.FeedbackLabel.Object.Active);

        LocalizationManagerFacade.ChangeLanguage(Locale.Parse("de_DE"));
        Field.SearchField.Text = "reef gate"; // English names are found in every language
        Assert.StartsWith("81302", Found);
        Field.SearchField.Select();
        Field.DeleteCurrentSearchButton.Click();
        HandClock.Advance(0.5);
        Assert.Equal(("", true, false, "Sets suchen"),
            (Found, Field.SearchField.IsSelected, catalogue.FeedbackLabel.Object.Active, Field.SearchField.Hint!.Get<Label>()!.Text));
        Field.SearchField.Deselect();
        HandClock.Advance(0.5);
        Assert.Equal(rows, Found);
    }

    [Fact]
    public void The_catalogue_comes_in_with_its_pictures()
    {
        Type("qqqqqqqq", finds: ""); // returns all cards, which lose their pictures
        frame.Go(UiScreenType.FieldUi);
        Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.SetCatalogScreen));
        Assert.True(HandClock.AdvanceUntil(() => catalogue.Object.Active));
        var cards = catalogue.Object.AllBelow<CatalogCardView>();
        Assert.True(cards.Count() >= 9);
        Assert.All(cards, static card => Assert.True(card.IsReady));
    }

    [Fact]
    public void Filters_keep_the_given_order()
    {
        var contents = Services.Current!.Get<ContentIndex>();
        var sets = contents.All.Values.ToList();
        string[] names = [.. sets.Select(static set => set.ContentIdentifier).OrderDescending(), "unknown"];
        Assert.Equal(names, new AllSkusFilter().Filter(names));
        Assert.Equal(names.Where(name => sets.Exists(set => set.ContentIdentifier == name && set.ContentType == ContentType.StarterCourse)),
            new StarterSkusFilter(contents).Filter(names));
        Assert.NotEmpty(new StarterSkusFilter(contents).Filter(names));
        Assert.Equal(names.Where(name => sets.Exists(set => set.ContentIdentifier == name && set.ReleaseDate.Year == 2025)),
            new SkusByReleaseYearFilter(contents, 2025).Filter(names));
    }

    [Theory]
    [InlineData(2015)]
    [InlineData(2022)]
    public void All_sets_are_listed_while_the_clock_is_wrong(int year)
    {
        var rows = Found;
        HandClock.Turn(new DateTime(year, 1, 1) - Clock.LocalNow);
        frame.Go(UiScreenType.FieldUi);
        frame.Go(UiScreenType.SetCatalogScreen);
        Assert.Equal(rows, Found);
    }

    [Fact]
    public void Leading_and_repeated_blanks_start_no_search()
    {
        List<string> heard = [];
        Field.OnInputChanged += heard.Add;
        foreach (var text in (string[])[" ", "h", "h ", "h  ", "h m"]) Field.SearchField.Text = text;
        Assert.Equal(["h", "h ", "h m"], heard);
    }

    [Fact]
    public void What_is_left_of_a_text_is_searched()
    {
        Type("qqqqqqqq mill", finds: "");
        Field.SearchField.Text = " mill"; // without its first word
        Assert.Equal("mill", Field.SearchField.Text);
        Assert.StartsWith("81301", Found);
        Assert.False(catalogue.FeedbackLabel.Object.Active);
    }

    [Fact]
    public void The_search_field_widens_while_typing_and_its_scanner_button_can_still_be_pressed()
    {
        var narrow = Field.Rect.Width;
        Tap(Field);
        Assert.Equal((true, ""), (Field.Rect.Width > narrow, Found));
        Hand.Type("mill");
        HandClock.Advance(0.5);
        Assert.StartsWith("81301", Found);
        Tap(Field.DeleteCurrentSearchButton);
        Assert.Equal((true, ""), (Field.SearchField.IsSelected, Found));
        Tap(Field.QrScanButton, forSeconds: 0.4);
        Assert.Contains("ScanQrCode", frame.History); // the scanner's help popup may already cover it
        Assert.Equal(narrow, Field.Rect.Width);

        static void Tap(Component target, double forSeconds = 0.05)
        {
            var middle = Hand.Middle(target.Rect);
            Hand.Press(middle);
            HandClock.Advance(forSeconds);
            Hand.Release(middle);
            HandClock.Advance(1);
        }
    }

    [Fact]
    public void Only_sets_near_the_visible_part_have_a_card()
    {
        var (first, last) = (catalogue.ContentPopulator.Skus.First()[0], catalogue.ContentPopulator.Skus.Last()[^1]);
        Assert.Equal((true, false), (HasCard(first), HasCard(last)));
        catalogue.ContentPopulator.ScrollRect.Position = default;
        HandClock.Advance(0.1);
        Assert.Equal((false, true), (HasCard(first), HasCard(last)));

        bool HasCard(string sku) => catalogue.Object.AllBelow<CatalogCardView>().Exists(card => card.Sku == sku);
    }

    [Fact]
    public void Cards_show_what_is_owned_after_sets_were_added_and_removed_elsewhere()
    {
        var data = Services.Current!.Get<IDataManager>();
        Assert.Equal("", Owned());
        data.AddToDigitalCollection("81302");
        data.AddToDigitalCollection("81303");
        Reopen();
        Assert.Equal("81302 81303", Owned());
        data.RemoveFromDigitalCollection("81302");
        Reopen();
        Assert.Equal("81303", Owned());

        // A sync changes the collection while the catalogue is open.
        Services.Current!.Get<CollectionRoom>().UpdateDigitalCollection(new("81301", Clock.UtcNow, null, null, null));
        NavigationEventBus.OnSyncSucceeded.Publish();
        Assert.Equal("81301 81303", Owned());

        // Another child signs in.
        HandClock.Advance(0.1);
        foreach (var sku in (string[])["81301", "81303"]) Services.Current!.Get<CollectionRoom>().RemoveFromDigitalCollection(sku);
        NavigationEventBus.OnOwnerChanged.Publish();
        Assert.Equal("", Owned());

        string Owned() => string.Join(' ', catalogue.Object.AllBelow<CatalogCardView>().Where(card => card.UnlockedMark.Active)
            .Select(card => card.Sku).Order());

        void Reopen()
        {
            frame.Go(UiScreenType.FieldUi);
            frame.Go(UiScreenType.SetCatalogScreen);
        }
    }

    [Fact]
    public void A_set_is_added_once_despite_repeated_taps_and_leads_to_the_field()
    {
        var data = Services.Current!.Get<IDataManager>();
        var card = catalogue.Object.AllBelow<CatalogCardView>().Find(card => card.Sku == "81302")!;
        for (var i = 0; i < 3; i++) card.Get<Button>()!.Click();
        frame.Settle();
        var popup = (ScreenParameterPopup)frame.Model.CurrentParameters!;
        Assert.Equal("MOSK_BI/Add", popup.ButtonsData[0].TextTerm);
        frame.View.GetScreenFromType(UiScreenType.Popup).Object.AllBelow<Button>()
            .Find(button => button.Object.FindBelow<Label>()?.Text == "Add")!.Click();
        Assert.True(HandClock.AdvanceUntil(() => frame.Controller.CurrentScreenType == UiScreenType.FieldUi, 5));
        Assert.True(data.IsInDigitalCollection("81302"));
    }

    [Fact]
    public void A_question_about_another_set_stays_open_until_it_is_answered()
    {
        var data = Services.Current!.Get<IDataManager>();
        Ask("81302");
        Assert.True(HandClock.AdvanceUntil(() => frame.Model.IsPopupActive() && !frame.Model.IsInTransition(), 5));
        Add();
        Assert.True(HandClock.AdvanceUntil(() => !frame.Model.IsPopupActive() && !frame.Model.IsInTransition(), 5));
        Ask("81303"); // before the first answer leads to the field
        HandClock.Advance(3);
        Assert.Equal(UiScreenType.Popup, frame.Controller.CurrentScreenType);
        Add();
        Assert.True(HandClock.AdvanceUntil(() => frame.Controller.CurrentScreenType == UiScreenType.FieldUi, 5));
        Assert.Equal((true, true), (data.IsInDigitalCollection("81302"), data.IsInDigitalCollection("81303")));

        void Ask(string sku) => catalogue.Object.AllBelow<CatalogCardView>().Find(card => card.Sku == sku)!.Get<Button>()!.Click();
        void Add() => frame.View.GetScreenFromType(UiScreenType.Popup).Object.AllBelow<Button>()
            .Find(static button => button.Object.FindBelow<Label>()?.Text == "Add")!.Click();
    }

    public void Dispose() => frame.Dispose();

    private void Type(string text, string finds)
    {
        Field.SearchField.Text = text;
        HandClock.Advance(0.1);
        Assert.Equal(finds, Found);
    }
}
