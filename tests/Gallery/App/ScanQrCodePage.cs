using App;
using App.Data;
using App.Data.UserData;
using Desktop.Bench;
using Engine.Media;

namespace Gallery.App;

public sealed class ScanQrCodePage : AppPage
{
    public override string Title => "A set's box before the camera, and what is found";
    public override double BestAfter => 5;

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Hold a box", () => CameraScene.Hold("81301")), new("Hold another code", CameraScene.HoldAnotherCode),
        new("Hold nothing", CameraScene.Clear),
        new("Pull the camera out", () => CameraFeed.PictureFile = null),
        new("Come from the catalogue", () => Open().ContinueWith(_ => { }, TaskScheduler.Default)),
    ];

    protected override void Begin()
    {
        Get<IDataManager>().SetYesNoUserSetting(YesNoUserSettings.ShowQrHelpAutomatically, false);
        CameraScene.Clear();
        Controller.RequestChangeScreen(UiScreenType.ScanQrCode);
    }

    private async Task Open()
    {
        Get<IDataManager>().SetYesNoUserSetting(YesNoUserSettings.ShowQrHelpAutomatically, true);
        await Go(() => Controller.RequestChangeScreen(UiScreenType.SetCatalogScreen));
        await Go(() => Controller.RequestChangeScreen(UiScreenType.ScanQrCode));
    }
}
