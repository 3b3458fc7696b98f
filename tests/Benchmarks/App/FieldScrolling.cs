using System.Collections;
using App.Data;
using App.Field;
using App.UI.Navigation;
using Desktop;
using Engine.Injection;
using Engine.Objects;
using Engine.Time;

namespace Benchmarks.App;

/// <summary>The share of late frames while the home field glides from end to end with every set that there is, drawn by software.</summary>
internal sealed class FieldScrolling : IBenchmark
{
    private const double Seconds = 6;
    private int frames, late;
    private double latest, last;
    private bool isScrolling;

    public void Run()
    {
        var data = Directory.CreateTempSubdirectory("companion-");
        try
        {
            using var program = ProgramRun.Start(new() { Data = data.FullName, IsOffscreen = true })!;
            Loop.Every(Phase.Input, Count);
            Routine.Start(Scroll());
            program.Play();
        }
        finally { data.Delete(recursive: true); }
        Console.WriteLine($"  {(double)late / Math.Max(1, frames):P1} of {frames} frames came more than half a frame late, the latest by {latest:0.0} ms (at most 1 %)");
    }

    private void Count()
    {
        var lateBy = (Clock.Running - last - 1.0 / 60) * 1000;
        last = Clock.Running;
        if (!isScrolling) return;
        frames++;
        if (lateBy > 1000 / 120.0) late++;
        latest = Math.Max(latest, lateBy);
    }

    private IEnumerator Scroll()
    {
        yield return Wait.Until(() => Scenes.FindAny<NavigationView>() is { LoadingComplete: true });
        yield return Wait.RealSeconds(1);
        var sets = Services.Current!.Get<IDataManager>();
        foreach (var set in sets.GetMoskContentData().Values.Where(set => set is { IsHidden: false, IsIdentifierBaseSku: true }).ToList()) sets.AddToDigitalCollection(set.ContentIdentifier);
        NavigationEventBus.OnResetProgress.Publish(); // they stand there at once
        Services.Current.Get<INavigationController>().RequestChangeScreen(UiScreenType.FieldUi);
        yield return Wait.RealSeconds(3);
        var view = Scenes.FindAny<SkuContainerView>()!.ScrollRect;
        for (var end = Clock.RealNow + Seconds; Clock.RealNow < end;)
        {
            view.Position = new((float)(0.5 - 0.5 * Math.Cos(Clock.RealNow * 1.5)), 1);
            isScrolling = true;
            yield return null;
        }
        isScrolling = false;
        Loop.Quit();
    }
}
