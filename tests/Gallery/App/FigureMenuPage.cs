using App;
using App.Data;
using App.Settings.Account;
using App.Toys;
using App.UI.Navigation;
using DeviceSdk.Figures;
using Engine.Objects;

namespace Gallery.App;

public sealed class FigureMenuPage : AppPage
{
    private readonly SampleFigure pelto = new(FigureType.Pelto, "Pelto Ab3x_a_b", OutfitValue.NormalOutfit);
    private readonly SampleFigure lirra = new(FigureType.Lirra, "Lirra Cd4y", OutfitValue.FoxOutfit);

    public override string Title => "The figures that are connected, and what can be set";

    private static AccountPanel Account => Scenes.FindAny<AccountPanel>()!;

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Lirra comes", () => Figures.Add(lirra)), new("Pelto goes", () => Figures.Remove(pelto.Device.DeviceID)),
        new("Battery 15 %", () => pelto.ChangeBattery(15)), new("Battery 45 %", () => pelto.ChangeBattery(45)),
        new("Polar bear", () => pelto.PutOn(OutfitValue.PolarOutfit)), new("Another sign", () => pelto.SetName("Pelto Ab3x_d_y")),
        new("Loud", () => pelto.SetSpeakerVolume(100)), new("Signed in", () => Account.OnAuthenticationChanged(true)),
        new("Saved", () => Account.SetStateSyncView(new(SyncResult.Success, new DateTime(2026, 5, 9, 14, 30, 0)))),
        new("Not saved", () => Account.SetStateSyncView(new(SyncResult.Failure, default))),
        new("Saving", () => Account.SetStateSyncView(new(SyncResult.InProgress, default))),
    ];

    protected override void Begin()
    {
        Figures.Add(pelto);
        pelto.ChangeBattery(82);
        Controller.RequestChangeScreen(UiScreenType.PeltoAndSettings, TransitionConfigType.None, TransitionConfigType.PeltoMenuOverviewIn);
    }
}
