using App;
using App.Settings.ChangeIcon;
using App.Toys;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;

namespace Gallery.App;

public sealed class ChangeIconPage : AppPage
{
    private readonly SampleFigure pelto = new(FigureType.Pelto, "Pelto Ab3x_c_b");

    public override string Title => "A figure gets a sign of its child's own";
    public override double BestAfter => 5;

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Moon", () => Press<NameSymbolButton>("d")), new("Drop", () => Press<NameSymbolButton>("a")),
        new("Sun", () => Press<NameSymbolButton>("h")), new("Yellow", () => Press<NameColorButton>("y")),
        new("Red", () => Press<NameColorButton>("r")),
        new("Done", () => Scenes.FindAny<NavigationScreenChangeDeviceIcon>()?.ConfirmSelectedDeviceIcon()), new("Again", Open),
    ];

    protected override void Begin()
    {
        Figures.Add(pelto);
        Controller.RequestChangeScreen(UiScreenType.PeltoAndSettings);
        Go(() => { Open(); return true; }).Unawaited();
    }

    private void Open() =>
        Controller.RequestChangeScreen(UiScreenType.ChangeDeviceIcon, new ScreenParameterChangeDeviceIcon(pelto.Device.DeviceID));
    private static void Press<T>(string key)
        where T : Component => Scenes.FindAll<T>().Find(button => button.Name == key)?.Get<Button>()!.Click();
}
