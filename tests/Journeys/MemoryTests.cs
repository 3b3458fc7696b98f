using System.Runtime.CompilerServices;
using App;
using App.Figures.Connecting;
using App.Toys;
using Engine.Injection;

namespace Journeys;

public sealed class MemoryTests
{
    /// <summary>Static fields and events that are not cleared would keep the whole program in memory.</summary>
    [Fact]
    public void A_program_that_has_ended_leaves_nothing_in_memory()
    {
        var left = PlayWithAFigure();
        for (var pass = 0; pass < 3; pass++)
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
        Assert.Empty(left.Where(static part => part.Reference.IsAlive).Select(static part => part.Name));
    }

    /// <summary>A method of its own, because variables of the calling one would keep what they refer to.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private static (string Name, WeakReference Reference)[] PlayWithAFigure()
    {
        using var journey = new Journey();
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        journey.Toys.Pelto.SwitchOn();
        Services.Current!.Get<IConnectionStateManager>().ConnectToNearestDevice(journey);
        var figures = Services.Current!.Get<IFigureModelManager>();
        journey.WaitFor("the figure is connected", () => figures.FigureModels.Count == 1, seconds: 60);
        return
        [
            ("the bench", new(journey.Toys)), ("the app's services", new(Services.Current)), ("the figure", new(figures.FigureModels[0])),
        ];
    }
}
