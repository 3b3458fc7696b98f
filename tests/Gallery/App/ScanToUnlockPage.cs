using App;
using App.Data;
using App.Toys;
using App.UI.Navigation.Screens;
using Engine.Time;

namespace Gallery.App;

public sealed class ScanToUnlockPage : AppPage
{
    public override string Title => "A figure scans a set's tag, and the set leaves its box";

    protected override IEnumerable<PageState> OwnStates =>
        [new("Varno comes", () => Figures.Add(new SampleFigure(FigureType.Varno, "Varno")))];

    protected override void Begin() => Go(() => Controller.RequestChangeScreen(UiScreenType.ScanTagToUnlock,
        new ScreenParameterTrainingGroup { ContentId = new ContentIdDeepLink("81301", null), ReturnScreenType = UiScreenType.FieldUi }))
        .Unawaited();
}
