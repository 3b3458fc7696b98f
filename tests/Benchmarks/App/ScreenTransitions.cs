using System.Collections;
using App;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using Engine.Injection;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace Benchmarks.App;

/// <summary>The share of late frames while screens change, in the whole program on a tablet, drawn by software.</summary>
internal sealed class ScreenTransitions : IBenchmark
{
    private const int Rounds = 5;

    private readonly Dictionary<string, (int Frames, int Late, double Latest)> seen = [];
    private string? running;
    private double last;

    public void Run()
    {
        WholeProgram.Play(new(), _ =>
        {
            Templates.Add("Overlay", MakeOverlay, NavigationView.ScreenTemplateLabel);
            Loop.Every(Phase.Input, Count);
            return Change();
        });

        foreach (var (what, (frames, late, latest)) in seen)
            Console.WriteLine(
                $"  {what,-28} {(double)late / frames,6:P1} of {frames} frames came more than half a frame late, " +
                    $"the latest by {latest:0.0} ms");
        var all = seen.Values.ToArray();
        var share = (double)all.Sum(one => one.Late) / all.Sum(one => one.Frames);
        Limits.Check(share <= 0.01, $"  {"all",-28} {share,6:P1} (at most 1 %)");
    }

    private static NavigationScreenBase MakeOverlay()
    {
        var root = ScreenBuilding.New("Overlay", "hills");
        root.PutTitle("MOSK_UI/Tab Play");
        for (var i = 0; i < 4; i++)
            root.PutPictureCard("Card", "tiptoe", 272 / 422f, AspectKind.ByWidth, "MOSK_PLAYCHALLENGES/Gnarlok").Rect.Pin(new(0, 1),
                new(24 + i * 312, -134), new(296, 506));
        return root.Add<Overlay>(screen =>
        {
            screen.ScreenType = UiScreenType.GameModeDetails;
            screen.ScreenDisplayLayer = UiScreenDisplayLayer.Overlay;
        });
    }

    private void Count()
    {
        var late = (Clock.Running - last - 1.0 / 60) * 1000;
        last = Clock.Running;
        if (running is null) return;
        var (frames, lateOnes, latest) = seen.GetValueOrDefault(running);
        seen[running] = (frames + 1, lateOnes + (late > 1000 / 120.0 ? 1 : 0), Math.Max(latest, late));
    }

    private IEnumerator Change()
    {
        yield return Wait.Until(() => Scenes.IsLoaded("EntryScene"));
        running = "loading bar";
        yield return Wait.Until(() => Scenes.FindAny<NavigationView>() is { LoadingComplete: true });
        running = null;
        var (controller, model) = (Services.Current!.Get<INavigationController>(), Services.Current.Get<INavigationModel>());
        yield return Wait.RealSeconds(1);
        yield return Go("start", UiScreenType.FieldUi);
        foreach (var tab in (UiScreenType[])[UiScreenType.PlayCenter, UiScreenType.Community]) yield return Go($"first time {tab}", tab);
        for (var round = 0; round < Rounds; round++)
            foreach (var tab in (UiScreenType[])[UiScreenType.FieldUi, UiScreenType.PlayCenter, UiScreenType.Community,
                UiScreenType.FieldUi, UiScreenType.Community, UiScreenType.PlayCenter])
                yield return Go($"{controller.CurrentScreenType} to {tab}", tab);
        foreach (var type in Enum.GetValues<TransitionConfigType>().Where(type => type > 0))
            for (var round = 0; round < 2; round++)
            {
                yield return Go($"{type}", UiScreenType.GameModeDetails, TransitionConfigType.None, type);
                yield return Go($"{type}", UiScreenType.PlayCenter, type, TransitionConfigType.None);
            }
        Loop.Quit();

        IEnumerator Go(string what, UiScreenType to, TransitionConfigType @out = TransitionConfigType.Default,
            TransitionConfigType @in = TransitionConfigType.Default)
        {
            running = what;
            controller.RequestChangeScreen(to, @out, @in, false);
            yield return Wait.While(model.IsInTransition);
            running = null;
            yield return Wait.RealSeconds(0.1);
        }
    }

    private sealed class Overlay : NavigationScreenBase;
}
