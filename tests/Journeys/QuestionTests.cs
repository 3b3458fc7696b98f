using App;
using App.AccountService;
using App.Creations.Own;
using App.Creations.SocialContent;
using App.Data;
using App.Data.UserCreations;
using App.Play.Recap;
using App.UI.EllipsisMenu;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using LocalServices.Hosting;
using LocalServices.Identity;

namespace Journeys;

/// <summary>Somebody else signs in, or leaves, before a question is answered.</summary>
public sealed class QuestionTests : IDisposable
{
    private readonly Journey journey = new();

    public void Dispose() => journey.Dispose();

    private static T Get<T>() where T : class => Services.Current!.Get<T>();
    private static UiScreenType Screen => Get<INavigationController>().CurrentScreenType;

    private void Open(UiScreenType screen)
    {
        Get<INavigationController>().RequestChangeScreen(screen);
        journey.WaitFor(screen);
    }

    private void Answer(string term)
    {
        journey.WaitFor(UiScreenType.Popup);
        HandClock.Advance(0.5);
        Hand.Tap(Scenes.FindObject("Btn" + term.Replace(" ", ""))!.Rect);
    }

    private static bool IsSaid(string text) => Scenes.FindAll<Label>().Exists(label => label.Text.Contains(text, StringComparison.Ordinal));

    /// <summary>Behind whatever is open.</summary>
    private void Become(string child)
    {
        var logout = Get<ILoginUtility>().AttemptLogout();
        journey.WaitFor("nobody is logged in", () => logout.IsCompleted);
        AccountTests.SignInHere(journey, child);
        HandClock.Advance(1);
    }

    [Fact]
    public void A_reset_asks_again_when_somebody_has_signed_in_behind_the_question()
    {
        AccountTests.SignIn(journey);
        var data = Get<IDataManager>();
        data.AddToDigitalCollection("81201");
        HandClock.Advance(2);
        var logout = Get<ILoginUtility>().AttemptLogout();
        journey.WaitFor("Mika is logged out", () => logout.IsCompleted);
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        Open(UiScreenType.SettingsForGrownUps);
        journey.Tap("Reset");
        journey.WaitFor(UiScreenType.Popup);
        Assert.True(IsSaid("What belongs to an account stays"));

        AccountTests.SignInHere(journey);
        Answer("MOSK_SETTINGS/Reset popup button");
        journey.WaitFor(UiScreenType.Popup);
        Hand.Tap(journey.Find("BtnMOSK_SETTINGS/Resetpopupbutton").Rect); // a double tap, on a question that nobody can have read yet
        HandClock.Advance(3);
        Assert.True(data.IsInDigitalCollection("81201"));
        Assert.True(IsSaid("in your account and on all your devices"));
        Answer("MOSK_SETTINGS/Reset popup button");
        journey.Find("NotificationResetSuccessful(Clone)");
        Assert.False(data.IsInDigitalCollection("81201"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_question_whether_to_remove_a_set_is_put_to_a_sibling_only_if_that_one_has_it_too(bool hasItToo)
    {
        AccountTests.SignIn(journey, "Noor");
        var data = Get<IDataManager>();
        if (hasItToo) data.AddToDigitalCollection("81302");
        Become("Mika");
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        Get<INavigationController>().GoToTrainingPage("81302", navigateToExerciseId: null);
        journey.WaitFor(UiScreenType.TrainingGroup);
        journey.Tap("Manage");
        HandClock.Advance(1);
        journey.Tap("Set/Action");
        journey.WaitFor(UiScreenType.Popup);
        Become("Noor");
        Answer("MOSK_TRAINING/Remove");
        HandClock.Advance(2);
        Assert.Equal((hasItToo, hasItToo ? UiScreenType.Popup : UiScreenType.TrainingGroup), (data.IsInDigitalCollection("81302"), Screen));
        if (hasItToo)
        {
            Answer("MOSK_TRAINING/Remove");
            journey.WaitFor(UiScreenType.FieldUi);
            Assert.False(data.IsInDigitalCollection("81302"));
        }
        Become("Mika");
        Assert.True(data.IsInDigitalCollection("81302"));
    }

    [Theory]
    [InlineData(UiScreenType.LocalUserCreationContent)]
    [InlineData(UiScreenType.SaveCreation)]
    public void A_child_does_not_delete_a_creation_with_the_answer_to_its_makers_question(UiScreenType page)
    {
        AccountTests.SignIn(journey);
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        var data = Get<IDataManager>();
        var uid = data.SaveNewUserCreationCoinsOnly(3);
        Get<INavigationController>().RequestChangeScreen<ScreenParameter>(page, page == UiScreenType.SaveCreation
            ? new ScreenParameterSaveCreation { PlayLoopContext = new(UiScreenType.FieldUi, uid), IsEditable = true }
            : new ScreenParameterUserCreation { MoskInspirationContentData = new(data.GetUserCreation(uid)!) });
        journey.WaitFor(page);
        if (page == UiScreenType.SaveCreation) Hand.Strike((int)Key.Escape);
        else
        {
            journey.Tap("Ellipsis");
            HandClock.Advance(1);
            Hand.Tap(Scenes.FindAny<Menu>()!.Content.Children[^1].Rect);
        }
        journey.WaitFor(UiScreenType.Popup);
        Become("Noor");
        Answer("MOSK_CREATIONS/Delete Confirm");
        HandClock.Advance(2);
        Assert.NotNull(data.GetUserCreation(uid));
        Assert.True(IsSaid("Mika made it, so a grown-up has to say yes."));
        Answer("MOSK_CREATIONS/Delete Confirm");
        journey.PassParentalGate();
        journey.WaitFor("it is deleted", () => data.GetUserCreation(uid) is null);
        journey.WaitFor("its page is left", () => Screen != page && !Journey.IsChangingScreen);
    }

    [Fact]
    public void A_sibling_neither_shares_what_the_last_child_wanted_to_share_nor_sees_whom_it_has_blocked()
    {
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        var accounts = journey.BackEnd.Find<IdentityService>().Accounts;
        foreach (var account in accounts.All) accounts.Save(account with { Consents = [Account.SharePhotos] });
        var data = Get<IDataManager>();
        using var photo = new Texture(4, 4);
        UserGeneratedPhoto picture = new(photo.ToPng());
        var uid = data.SaveNewUserCreationWithPhoto(picture, picture);
        AccountTests.SignInHere(journey);
        Get<INavigationController>().RequestChangeScreen(UiScreenType.SaveCreation,
            new ScreenParameterSaveCreation { PlayLoopContext = new(UiScreenType.FieldUi, uid), IsEditable = true });
        journey.WaitFor(UiScreenType.SaveCreation);
        journey.Tap("ShareToggle");
        Become("Noor");
        Assert.False(journey.Find("ShareToggle").Get<Toggle>()!.IsOn);
        journey.Tap("SaveCreation/Save");
        journey.WaitFor(UiScreenType.FieldUi);
        HandClock.Advance(3);
        Assert.Null(data.GetUserCreation(uid)!.ShareData);

        var blocking = Get<IBlockingUserUtility>().BlockUser(accounts.All.Single(static one => one.Nickname == "Mika").Id, "Mika");
        journey.WaitFor("Mika is blocked", () => blocking.IsCompleted);
        Open(UiScreenType.SettingsForGrownUps);
        journey.Tap("BlockedAccounts");
        journey.Find("Unblock");
        Become("Mika");
        journey.Find("Nobody", seconds: 5);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_way_to_the_account_page_ends_when_the_grown_up_leaves_the_settings(bool isSlow)
    {
        AccountTests.SignIn(journey);
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        Open(UiScreenType.SettingsForGrownUps);
        var pages = 0;
        Engine.Machine.Host.Browser = _ => pages++;
        using var slow = isSlow ? journey.BackEnd.Faults.On("configuration", "", new Fault.Slow(1.5)) : null;
        journey.Tap("AccountCard/Account");
        if (isSlow)
        {
            HandClock.Advance(0.3);
            journey.Tap("SettingsForGrownUps/Back");
        }
        else
        {
            journey.WaitFor("the page is open", () => pages == 1 && Dialog.IsOpen);
            Get<INavigationController>().GoToTrainingPage("81301", navigateToExerciseId: null);
            journey.WaitFor(UiScreenType.TrainingGroup);
        }
        for (var second = 0; second < 30; second++)
        {
            Assert.False(Dialog.IsOpen);
            HandClock.Advance(1);
        }
        Assert.Equal(isSlow ? 0 : 1, pages);
    }
}
