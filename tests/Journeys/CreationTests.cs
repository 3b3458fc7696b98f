using App;
using App.AccountService;
using App.Creations.Own;
using App.Creations.Saving;
using App.Creations.Sharing;
using App.Data;
using App.Figures.Connecting;
using App.Play.Recap;
using App.Toys;
using App.UI.EllipsisMenu;
using App.UI.Navigation;
using Desktop.Bench;
using Engine.Controls;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using LocalServices.Hosting;
using LocalServices.Identity;
using SkiaSharp;

namespace Journeys;

/// <summary>A child photographs, saves and shares its creations.</summary>
public sealed class CreationTests
{
    private static IDataManager Data => Services.Current!.Get<IDataManager>();

    [Fact]
    public void The_shared_card_looks_like_the_saved_one_without_buttons_on_its_photo()
    {
        var services = Directory.CreateTempSubdirectory("companion-community-").FullName;
        try
        {
            using var journey = new Journey(services: services);
            journey.Find("Intro/Start");
            var accounts = journey.BackEnd.Find<IdentityService>().Accounts;
            foreach (var account in accounts.All) accounts.Save(account with { Consents = [Account.SharePhotos] });
            AccountTests.SignIn(journey);
            journey.Tap("Intro/Start");
            journey.WaitFor(UiScreenType.FieldUi);
            CameraScene.Clear();
            Services.Current!.Get<INavigationController>().RequestChangeScreen(UiScreenType.TakePhoto,
                new ScreenParameterTakePhoto { PlayLoopContext = new(UiScreenType.FieldUi) });
            journey.WaitFor(UiScreenType.TakePhoto);
            HandClock.Advance(1);
            journey.Tap("Capture");
            journey.WaitFor(UiScreenType.SaveCreation);
            journey.Tap("ShareToggle");
            HandClock.Advance(1);
            journey.Keep("creation-to-share");
            var (card, camera) = (journey.Find("SaveCreation/Place/Card").Rect, Hand.Middle(journey.Find("SaveCreation/Camera").Rect));
            var (low, size) = (Hand.Middle(card) - card.Size / 2, card.Size);
            journey.Tap("SaveCreation/Save");
            journey.WaitFor(UiScreenType.FieldUi);
            journey.WaitFor("it is shared", () => Data.GetUserCreations().Values.Single().ShareData is { Id.Length: > 0 });

            var file = Directory.GetFiles(services, Data.GetUserCreations().Values.Single().ShareData!.Id + "-medium.webp",
                SearchOption.AllDirectories).Single();
            using var shared = SKBitmap.Decode(file);
            File.WriteAllBytes(Path.Combine(AppContext.BaseDirectory, "creation-shared.png"),
                shared.Encode(SKEncodedImageFormat.Png, 100).ToArray());
            Assert.Equal(((int)size.X, (int)size.Y), (shared.Width, shared.Height));
            // the card's edges
            Assert.All((int[])[4, shared.Width - 4], x => Assert.InRange(shared.GetPixel(x, shared.Height / 2).Blue, 0xFA, 0xFF));
            var seen = shared.GetPixel((int)(camera.X - low.X), (int)(size.Y - (camera.Y - low.Y)));
            Assert.InRange(seen.Blue, 0x80, 0xA8); // the wooden table, and no white button
        }
        finally { Directory.Delete(services, recursive: true); }
    }

    [Fact]
    public void The_longest_title_can_be_read_on_a_phone()
    {
        using var journey = new Journey(DeviceModel.ByName("phone"));
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        var (navigation, uid) = (Services.Current!.Get<INavigationController>(), Data.SaveNewUserCreationCoinsOnly(3));
        Data.SetUserCreationTitle(uid, "Our pirate ship has 12 cannons");
        navigation.RequestChangeScreen(UiScreenType.LocalUserCreationContent,
            new ScreenParameterUserCreation { MoskInspirationContentData = new(Data.GetUserCreation(uid)!) });
        journey.WaitFor(UiScreenType.LocalUserCreationContent);
        var page = Scenes.FindAny<NavigationScreenLocalUserCreation>()!;
        var (title, menu) = (page.TitleLabel, page.EllipsisMenu.Menu.ButtonEllipsis.Rect);
        Assert.True(Hand.Middle(title.Rect).X + title.DrawnWidth / 2 < Hand.Middle(menu).X - menu.Width / 2, "The menu covers it.");

        navigation.RequestChangeScreen(UiScreenType.SaveCreation,
            new ScreenParameterSaveCreation { PlayLoopContext = new(UiScreenType.FieldUi, uid), IsEditable = true });
        journey.WaitFor(UiScreenType.SaveCreation);
        Assert.True(Scenes.FindAny<SaveCreationHeaderView>()!.CreationTitleInput.Label!.Fits, "The shared picture cuts it off.");
    }

    [Theory]
    [InlineData("tablet")]
    [InlineData("phone")]
    public void A_child_is_told_what_a_grown_up_has_answered(string device)
    {
        using var journey = new Journey(DeviceModel.ByName(device));
        AccountTests.SignIn(journey); // the child also asks a grown-up, who has not answered yet
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        var creation = Data.GetUserCreation(Data.SaveNewUserCreationCoinsOnly(3))!;
        var page = Open();
        HandClock.Advance(20);
        Assert.Equal("Waiting for a grown-up’s yes", page.StatusDescription.Get<Label>()!.Text);
        Answer(false);
        journey.WaitFor("the no is told", () => page.StatusDescription.Get<Label>()!.Text == "A grown-up said no to sharing photos");
        journey.Keep("sharing-refused-" + device);

        Services.Current!.Get<INavigationController>().RequestChangeScreen(UiScreenType.FieldUi);
        journey.WaitFor(UiScreenType.FieldUi);
        Answer(true);
        page = Open();
        journey.WaitFor("the creation can be shared", () => page.ShareIcon.ActiveInScene);

        LocalUserCreationSharingView Open()
        {
            Services.Current!.Get<INavigationController>().RequestChangeScreen(UiScreenType.LocalUserCreationContent,
                new ScreenParameterUserCreation { MoskInspirationContentData = new(creation) });
            journey.WaitFor(UiScreenType.LocalUserCreationContent);
            return Scenes.FindAny<NavigationScreenLocalUserCreation>()!.SharingView;
        }

        void Answer(bool isAllowed)
        {
            var accounts = journey.BackEnd.Find<IdentityService>().Accounts;
            accounts.Save(accounts.All.Single(static account => account.Nickname == "Mika") with { MaySharePhotos = isAllowed });
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_child_is_told_when_no_grown_up_can_be_asked(bool hasNetwork)
    {
        using var journey = new Journey();
        AccountTests.SignIn(journey);
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        var creation = Data.GetUserCreation(Data.SaveNewUserCreationCoinsOnly(3))!;
        Services.Current!.Get<INavigationController>().RequestChangeScreen(UiScreenType.LocalUserCreationContent,
            new ScreenParameterUserCreation { MoskInspirationContentData = new(creation) });
        journey.WaitFor(UiScreenType.LocalUserCreationContent);
        Device.HasNetwork = hasNetwork;
        if (hasNetwork) journey.BackEnd.Faults.On("identity", "/api/v1/onetimetoken", new Fault.Status(500));
        journey.Tap(Scenes.FindAny<NavigationScreenLocalUserCreation>()!.SharingView.ShareButton);
        journey.WaitFor(UiScreenType.Popup);
        HandClock.Advance(0.5);
        Assert.DoesNotContain(Scenes.FindAll<Label>(), IsWarning);
        Hand.Tap(Scenes.FindObject("BtnMOSK_UI/OKletsgo")!.Rect);
        journey.WaitFor("the child is told", () => Scenes.FindAll<Label>().Exists(IsWarning), seconds: 5);
        Assert.False(Dialog.IsOpen);

        bool IsWarning(Label label) => label.Text == (hasNetwork ? "That didn’t work" : "No internet connection");
    }

    [Theory]
    [InlineData("tablet")]
    [InlineData("phone")]
    public void Only_a_grown_up_deletes_what_a_sibling_has_made(string device)
    {
        using var journey = new Journey(DeviceModel.ByName(device));
        AccountTests.SignIn(journey, "Noor");
        var creation = Data.GetUserCreation(Data.SaveNewUserCreationCoinsOnly(3))!;
        var logout = Services.Current!.Get<ILoginUtility>().AttemptLogout();
        journey.WaitFor("Noor is logged out", () => logout.IsCompleted);
        AccountTests.SignIn(journey);
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        Services.Current!.Get<INavigationController>().RequestChangeScreen(UiScreenType.LocalUserCreationContent,
            new ScreenParameterUserCreation { MoskInspirationContentData = new(creation) });
        journey.WaitFor(UiScreenType.LocalUserCreationContent);

        Delete();
        journey.Tap("ParentalGate/Back");
        HandClock.Advance(1);
        Assert.Single(Data.GetUserCreations());
        Delete();
        journey.PassParentalGate();
        journey.WaitFor("it is deleted", static () => Data.GetUserCreations().Count == 0);

        void Delete()
        {
            journey.Tap("Ellipsis");
            HandClock.Advance(1);
            Hand.Tap(Scenes.FindAny<Menu>()!.Content.Children[^1].Rect);
            journey.WaitFor(UiScreenType.Popup);
            HandClock.Advance(0.5);
            journey.Keep("siblings-creation-" + device);
            Assert.Contains(Scenes.FindAll<Label>(), static label => label.Text == "Noor made it, so a grown-up has to say yes.");
            Hand.Tap(Scenes.FindObject("BtnMOSK_CREATIONS/DeleteConfirm")!.Rect);
            journey.Find("ParentalGate");
        }
    }

    [Theory]
    [InlineData("tablet", true)]
    [InlineData("phone", false)] // the program ends before the child has saved
    [InlineData("phone", false, true)]
    public void A_photo_taken_after_a_level_is_there_after_a_restart(string device, bool isSaved, bool isLinkOpened = false)
    {
        var home = Directory.CreateTempSubdirectory("companion-photographer-").FullName;
        try
        {
            using (var today = new Journey(DeviceModel.ByName(device), data: home))
            {
                today.Tap("Intro/Start");
                today.WaitFor(UiScreenType.FieldUi);
                Play(today);
                today.Tap("Next");
                today.WaitFor(UiScreenType.SaveCreation);
                today.Keep("creation-without-photo-" + device);
                CameraScene.Hold("81301");
                today.Tap("SaveCreation/Place/Card/Photo");
                today.WaitFor(UiScreenType.TakePhoto);
                HandClock.Advance(1);
                today.Keep("take-photo-" + device);
                today.Tap("Capture");
                today.WaitFor(UiScreenType.SaveCreation);
                if (isSaved)
                {
                    today.Tap("EditTitle");
                    Hand.Type("Mika\u2019s mill ★");
                    today.Keep("save-creation-" + device);
                    today.Tap("SaveCreation/Save");
                    today.WaitFor(UiScreenType.FieldUi);
                    today.WaitFor("the child is told", () => Scenes.FindAny<CreationHasBeenSavedNotification>() is not null, seconds: 5);
                    HandClock.Advance(1);
                    today.Keep("creation-saved-" + device);
                    Hand.Tap(Scenes.FindAny<CreationHasBeenSavedNotification>()!.Rect);
                    today.WaitFor(UiScreenType.LocalUserCreationContent);
                    var page = Scenes.FindAny<NavigationScreenLocalUserCreation>()!;
                    Assert.Equal("Mika's mill ", page.TitleLabel.Text);
                    today.Tap("LocalUserCreationContent/Place/Card/Photo");
                    today.WaitFor(UiScreenType.MyCreationPhotoFullScreen);
                    today.Tap("MyCreationPhotoFullScreen/Close");
                    today.WaitFor(UiScreenType.LocalUserCreationContent);
                    Assert.Equal((true, "Mika's mill "), (page.ContentImage.Object.Active, page.TitleLabel.Text));
                    HandClock.Advance(0.3); // this button stands where the last one was, and does not take the second tap of a double tap
                    today.Tap("LocalUserCreationContent/Back");
                    today.WaitFor(UiScreenType.FieldUi);
                }
                else
                {
                    today.Tap("EditTitle");
                    Hand.Type("Mika\u2019s mill ★");
                    HandClock.Advance(0.1);
                    if (isLinkOpened)
                    {
                        Services.Current!.Get<INavigationController>().GoToTrainingPage("81301", navigateToExerciseId: null);
                        today.WaitFor(UiScreenType.TrainingGroup);
                    }
                }
            }
            using var tomorrow = new Journey(DeviceModel.ByName(device), data: home);
            tomorrow.Find("Intro/Start");
            var creation = Assert.Single(Data.GetUserCreations()).Value;
            Assert.Equal(("Mika's mill ", 3), (creation.Title, creation.CoinCount));
            Assert.True(Data.LoadUserCreationPhoto($"{creation.GetUID()}", out var photo));
            using var picture = Texture.FromFile(photo.Bytes)!;
            Assert.Equal((1280, 720), (picture.Width, picture.Height));
        }
        finally { Directory.Delete(home, recursive: true); }
    }

    private static void Play(Journey journey)
    {
        var pelto = journey.Toys.Pelto;
        pelto.SwitchOn();
        Services.Current!.Get<IConnectionStateManager>().ConnectToNearestDevice(journey);
        journey.WaitFor("the figure is connected", () => Services.Current.Get<IFigureModelManager>().FigureModels.Count == 1, seconds: 60);
        pelto.StartLevel();
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        for (var i = 0; i < 3; i++)
        {
            pelto.CollectCoin();
            HandClock.Advance(1);
        }
        pelto.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap);
    }
}
