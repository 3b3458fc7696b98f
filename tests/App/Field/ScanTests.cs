using App.Atlases;
using App.Data;
using App.Data.UserData;
using App.Field.Catalogue;
using App.Field.Scanning;
using App.Sets.Links;
using App.Tests.UI.Navigation;
using App.UI.Navigation;
using App.UI.Popups;
using App.Utility;
using App.Videos;
using Engine.Controls;
using Engine.Injection;
using Engine.Media;
using Engine.Pictures;
using Engine.Storage;
using Engine.Time;

namespace App.Tests.Field;

public sealed class ScanTests : IDisposable
{
    private readonly Frame frame = new(UiScreenType.FieldUi, UiScreenType.SetCatalogScreen, UiScreenType.ScanQrCode,
        UiScreenType.ScanQrCodeResult, UiScreenType.Popup);
    private readonly IDataManager data;
    private readonly NavigationScreenScanQrCode scanner;
    private int pictures;

    public ScanTests()
    {
        foreach (var type in (UiScreenType[])[UiScreenType.Intro, UiScreenType.PlayCenter, UiScreenType.Community])
            frame.Put(type, UiScreenDisplayLayer.Main);
        foreach (var type in (UiScreenType[])[UiScreenType.TrainingGroup, UiScreenType.DeviceRoster])
            frame.Put(type, UiScreenDisplayLayer.Overlay, screen => screen.ScreenOverlayLayerPriority = 2);
        frame.Open(more: [new AtlasManagementSystemInstaller(), new DownloadManagementSystemInstaller(), new SetRemovalInstaller(),
            new UrlParserInstaller(), new QrDecoderInstaller(), new DelayedInvocationInstaller()]);
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        data = Services.Current!.Get<IDataManager>();
        data.SetYesNoUserSetting(YesNoUserSettings.ShowQrHelpAutomatically, false);
        scanner = (NavigationScreenScanQrCode)frame.View.GetScreenFromType(UiScreenType.ScanQrCode);
        frame.Go(UiScreenType.FieldUi);
        frame.Go(UiScreenType.SetCatalogScreen);
    }

    public void Dispose() => frame.Dispose();

    private static string Link(string set, UrlContentType type = UrlContentType.BuildingInstructions) =>
        Services.Current!.Get<UrlParser>().MakeUrl(set, type);

    private void Hold(string text)
    {
        var file = Path.Combine(Folders.Passing, $"seen-{++pictures}.png");
        SafeFile.Write(file, QrPicture.Draw(text, 400).ToPng());
        CameraFeed.PictureFile = file;
    }

    private void Scan() => Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.ScanQrCode));

    private void WaitFor(UiScreenType screen) =>
        Assert.True(HandClock.AdvanceUntil(() => frame.Controller.CurrentScreenType == screen && !frame.Model.IsInTransition(), 10),
            $"{frame.Controller.CurrentScreenType} in place of {screen}");

    private void Choose(string term) =>
        Assert.IsType<ScreenParameterPopup>(frame.Model.CurrentParameters).ButtonsData.Single(button => button.TextTerm == term).Action!();

    [Fact]
    public void The_set_of_a_scanned_code_can_be_added_to_the_field()
    {
        Hold(Link("81202"));
        Scan();
        WaitFor(UiScreenType.ScanQrCodeResult);
        var card = frame.View.GetScreenFromType(UiScreenType.ScanQrCodeResult).Object.AllBelow<CatalogCardView>().Single();
        Assert.Equal("81202", card.Sku);
        card.Get<Button>()!.Click();
        WaitFor(UiScreenType.Popup);
        HandClock.Advance(0.1);
        Choose("MOSK_BI/Add");
        WaitFor(UiScreenType.FieldUi);
        Assert.True(data.IsInDigitalCollection("81202"));
    }

    [Fact]
    public void Scanning_continues_once_an_unplugged_camera_is_back()
    {
        CameraFeed.PictureFile = null;
        Scan();
        WaitFor(UiScreenType.ScanQrCode);
        Assert.True(scanner.View.NoCamera.Active);
        for (var time = 0; time < 2; time++)
        {
            using (var table = new Texture(1280, 720)) SafeFile.Write(Path.Combine(Folders.Passing, "table.png"), table.ToPng());
            CameraFeed.PictureFile = Path.Combine(Folders.Passing, "table.png");
            HandClock.Advance(3);
            Assert.False(scanner.View.NoCamera.Active);
            CameraFeed.PictureFile = null;
            HandClock.Advance(0.1);
            Assert.True(scanner.View.NoCamera.Active);
        }
        Hold(Link("81202"));
        WaitFor(UiScreenType.ScanQrCodeResult);
    }

    [Theory]
    [InlineData("https://example.org/go/371/81202/build")]
    [InlineData("0 12345 67890 5")]
    [InlineData("812")] // only the beginning of a set's number
    [InlineData("80146")] // a tutorial is no set
    public void Codes_that_lead_to_no_set_open_the_popup_for_wrong_codes(string text)
    {
        Hold(text.Length == 3 || text.StartsWith("80", StringComparison.Ordinal) ? Link(text) : text);
        Scan();
        WaitFor(UiScreenType.Popup);
        Assert.Equal(PopupIcon.PopupIconType.WrongQrCode, Assert.IsType<ScreenParameterPopup>(frame.Model.CurrentParameters).PopupIconType);

        // A valid code is accepted once the child has closed the popup.
        Hold(Link("81101", UrlContentType.FigureUpdate));
        HandClock.Advance(0.1);
        Choose("MOSK_UI/Got it");
        WaitFor(UiScreenType.DeviceRoster);
    }

    [Fact]
    public void Codes_are_accepted_only_while_the_scanner_is_active()
    {
        Hold("nothing of ours");
        Scan();
        Assert.True(HandClock.AdvanceUntil(() =>
            frame.Controller.CurrentScreenType == UiScreenType.ScanQrCode && !frame.Model.IsInTransition()));
        scanner.Return();
        HandClock.Advance(5);
        Assert.Equal(UiScreenType.SetCatalogScreen, frame.Controller.CurrentScreenType);

        // Once a code is found, the back key, the help and further codes are ignored.
        Hold(Link("81202"));
        Scan();
        Assert.True(HandClock.AdvanceUntil(() => scanner.IsDelayingScreenChange));
        Hold("nothing of ours");
        scanner.Return();
        scanner.PopupManager.OpenHelp();
        HandClock.Advance(1);
        Assert.Equal(UiScreenType.ScanQrCode, frame.Controller.CurrentScreenType);
        WaitFor(UiScreenType.ScanQrCodeResult);
    }

    /// <summary>The box is still in front of the camera when the child closes the result.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_closed_result_does_not_reopen_while_its_code_is_still_in_view(bool isSet)
    {
        Hold(isSet ? Link("81202") : "nothing of ours");
        Scan();
        WaitFor(isSet ? UiScreenType.ScanQrCodeResult : UiScreenType.Popup);
        Leave();
        WaitFor(UiScreenType.ScanQrCode);
        HandClock.Advance(5);
        Assert.Equal((UiScreenType.ScanQrCode, false), (frame.Controller.CurrentScreenType, scanner.IsDelayingScreenChange));
        Assert.Equal("MOSK_BI/Scan your QR code", scanner.ScanQrCodeNotification.NotificationText.Term);

        // The code is accepted again after it was out of view.
        Hold("81202 is no link");
        WaitFor(UiScreenType.Popup);
        Choose("MOSK_UI/Got it");
        WaitFor(UiScreenType.ScanQrCode);
        Hold(Link("81202"));
        WaitFor(UiScreenType.ScanQrCodeResult);
        Leave();
        WaitFor(UiScreenType.ScanQrCode);
        scanner.Return();
        WaitFor(UiScreenType.SetCatalogScreen);

        void Leave()
        {
            HandClock.Advance(0.1);
            if (frame.Controller.CurrentScreenType == UiScreenType.Popup) Choose("MOSK_UI/Got it");
            else frame.View.GetScreenFromType(UiScreenType.ScanQrCodeResult).Return();
        }
    }
}
