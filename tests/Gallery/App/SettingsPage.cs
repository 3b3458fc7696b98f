using App.Figures;
using App.UI.Navigation;
using App.UI.Navigation.Screens.Settings;
using Engine.Objects;

namespace Gallery.App;

public sealed class SettingsPage : AppPage
{
    private readonly SampleFigure pelto = new(FigureType.Pelto, "Pelto Ab3x_a_b"), varno = new(FigureType.Varno, "Varno Cd4y_c_r");

    public override string Title => "What grown-ups look after, the languages, and the notice before the first start";

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Grown-ups", () => Controller.RequestChangeScreen(UiScreenType.SettingsForGrownUps)),
        new("Varno too", () => Figures.Add(varno)),
        new("Terms", () => Scenes.FindAny<NavigationScreenForGrownUps>()!.PolicyButtons[0].Click()),
        new("Cookies", () => Scenes.FindAny<NavigationScreenForGrownUps>()!.PolicyButtons[1].Click()),
        new("Privacy", () => Scenes.FindAny<NavigationScreenForGrownUps>()!.PolicyButtons[2].Click()),
        new("Restore", () => Scenes.FindAny<DeviceGrownUpsCardView>()!.RestoreDeviceButton.Click()),
        new("Reset", () => Scenes.FindAny<NavigationScreenForGrownUps>()!.ResetProgressButton.Click()),
        new("Languages", () => Controller.RequestChangeScreen(UiScreenType.SettingsLanguageSelection)),
        new("Notice", () => Controller.RequestChangeScreen(UiScreenType.AppStartPolicy)),
    ];

    protected override void Begin()
    {
        Figures.Add(pelto);
        Controller.RequestChangeScreen(UiScreenType.SettingsForGrownUps);
    }
}
