using App;
using App.Figures.Connecting;
using App.Figures.Updating;
using App.Figures.Updating.Screens;
using App.Toys;
using DeviceSdk.Devices;
using Engine.Time;

namespace Gallery.App;

public sealed class FigureUpdatePage : AppPage
{
    private static readonly FigureType[] types = [FigureType.Pelto, FigureType.Varno, FigureType.Lirra];
    private int chosen;
    private Promise flashing = new();

    public override string Title => "A figure's update, from the question to its end";

    private static SampleConnections Connections => (SampleConnections)Get<IConnectionStateManager>();

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Next figure", () => { chosen++; Require(); }),
        new("Restoration", () => Require(isRestoration: true)),
        new("Start",
            () => Controller.RequestChangeScreen(UiScreenType.DeviceFlashing, new ScreenParameterDeviceFlashing(UiScreenType.FieldUi))),
        new("Half of it", () => flashing.ReportProgress(0.6f)),
        new("It restarts", () => flashing.Resolve()),
        new("It is back", () => Connections.Connected(Get<IDeviceFlashManager>().Update!.Figure)),
        new("Done", () =>
        {
            Figures.Add(Figure());
            Controller.RequestChangeScreen(UiScreenType.DeviceFlashFinish, new ScreenParameterDeviceFlashFinish(UiScreenType.FieldUi));
        }),
        new("Refused", () => flashing.Reject(new FlashingException(FlashErrorCode.TransferFailed, "It does not want it"))),
        new("Lost", () => flashing.Reject(new FlashingException(FlashErrorCode.DisconnectedDuringDownload, "It has gone"))),
        new("Connect again",
            () => Controller.RequestChangeScreen(UiScreenType.ConnectAgain, new ScreenParameterDeviceConnectAgain(types[chosen % 3]))),
    ];

    protected override void Begin()
    {
        Require();
        Controller.RequestChangeScreen(UiScreenType.DeviceFlashBegin,
            new ScreenParameterDeviceFlashBegin(UiScreenType.FieldUi, previousScreen: null, shouldDisconnectDeviceOnCancel: true));
    }

    private SampleFigure Figure() => new(types[chosen % 3], $"{types[chosen % 3]} Ab3x_a_b");

    private void Require(bool isRestoration = false)
    {
        var figure = Figure();
        figure.InitiateFlashingProcess(isRestoration);
        figure.DeviceFlashingProcess.AddPayload(new(PayloadType.AssetPack, []));
        figure.DeviceFlashingProcess.AddPayload(new(PayloadType.Firmware, []));
        Connections.RequireFlashing(new(figure, new(), AssetPackNeedsUpdateAfterFirmware: false, HasWrongBackupFirmware: false,
            () => Connections.StartFlashing(flashing = new()), static _ => { }));
    }
}
