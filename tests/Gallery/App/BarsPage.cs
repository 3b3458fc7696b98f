using App;
using App.Play.Portal;
using App.Toys;
using App.UI.Navigation;
using DeviceSdk.Figures;
using Engine.Objects;

namespace Gallery.App;

public sealed class BarsPage : AppPage
{
    private readonly SampleFigure pelto = new(FigureType.Pelto, "Pelto Ab3x_a_b", OutfitValue.PolarOutfit);
    private readonly SampleFigure varno = new(FigureType.Varno, "Varno Cd4y_c_r", OutfitValue.NoOutfit);
    private readonly SampleFigure lirra = new(FigureType.Lirra, "Lirra Ef5z_e_g", OutfitValue.NoOutfit);

    public override string Title => "The bars of the main screens";

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Connect Pelto", () => Figures.Add(pelto)),
        new("Connect Varno", () => Figures.Add(varno)),
        new("Connect Lirra", () => Figures.Add(lirra)),
        new("Dress Pelto", () => pelto.PutOn(OutfitValue.FoxOutfit)),
        new("Pelto leaves", () => Figures.Remove(pelto.Device.DeviceID)),
        new("Play", () => Controller.RequestChangeScreen(UiScreenType.PlayCenter)),
        new("Community", () => Controller.RequestChangeScreen(UiScreenType.Community)),
        new("Play portal", ShowPlayPortal),
    ];

    protected override void Begin()
    {
        Figures.Add(pelto);
        Figures.Add(varno);
    }

    /// <summary>Shows the bar of screens without tabs, here above the tabs.</summary>
    private static void ShowPlayPortal()
    {
        var bar = Templates.Copy<NavigationBarPlay>(Scenes.FindAny<NavigationView>()!.Object);
        bar.Rect.Position2 = new(0, 100);
        bar.OnTransitionInStart();
    }
}
