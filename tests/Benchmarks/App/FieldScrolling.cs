using System.Collections;
using System.Diagnostics;
using System.Globalization;
using System.Text.RegularExpressions;
using App;
using App.Data;
using App.Field.Home;
using App.UI.Navigation;
using Engine.Injection;
using Engine.Objects;
using Engine.Time;

namespace Benchmarks.App;

/// <summary>The share of late frames while the home field glides from end to end with forty sets, drawn by software.</summary>
internal sealed partial class FieldScrolling : IBenchmark
{
    private const int Sets = 40;
    private const double Seconds = 6;
    private int frames, late, tiles;
    private TimeSpan work;
    private double latest, last;
    private bool isScrolling;

    public void Run()
    {
        WholeProgram.Play("sets", AddSets, Count, Scroll());
        Limits.Check(late <= 0.01 * frames,
            $"  {(double)late / Math.Max(1, frames):P1} of {frames} frames came more than half a frame late, " +
                $"the latest by {latest:0.0} ms (at most 1 %)");
        Console.WriteLine($"  {work.TotalMilliseconds / Math.Max(1, frames):0.0} ms of work a frame on all cores together, {tiles} sets");
    }

    /// <summary>Adds copies of the sets with new numbers and pictures of their own.</summary>
    private static void AddSets(string known, string all)
    {
        var copied = Directory.GetDirectories(known).Order(StringComparer.Ordinal)
            .Where(static set => File.ReadAllText(Path.Combine(set, "set.json")).Contains("\"Expansion\"", StringComparison.Ordinal))
            .ToList();
        for (var i = 0; i < Sets; i++)
        {
            var original = copied[i % copied.Count];
            var (old, number) = (Path.GetFileName(original), (82000 + i).ToString(CultureInfo.InvariantCulture));
            var copy = Directory.CreateDirectory(Path.Combine(all, number)).FullName;
            foreach (var file in Directory.EnumerateFiles(original, "*_*.svg"))
                File.Copy(file, Path.Combine(copy, Path.GetFileName(file).Replace(old, number)));
            var document = File.ReadAllText(Path.Combine(original, "set.json")).Replace(old, number);
            File.WriteAllText(Path.Combine(copy, "set.json"), Uid().Replace(document, $"\"uid\": {1000 + i}", 1));
        }
    }

    [GeneratedRegex("\"uid\": *[0-9]+")]
    private static partial Regex Uid();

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
        foreach (var set in sets.GetMoskContentData().Values.Where(set => set is { IsHidden: false, IsIdentifierBaseSku: true })
            .TakeLast(Sets).ToList()) sets.AddToDigitalCollection(set.ContentIdentifier);
        NavigationEventBus.OnResetProgress.Publish(); // shows the sets at once, without their animation
        var navigation = Services.Current.Get<INavigationController>();
        yield return Wait.Until(() => navigation.CurrentScreenType == UiScreenType.FieldUi
            || navigation.RequestChangeScreen(UiScreenType.FieldUi));
        yield return Wait.RealSeconds(3);
        var field = Scenes.FindAny<SkuContainerView>()!;
        var (view, before) = (field.ScrollRect, Process.GetCurrentProcess().TotalProcessorTime);
        for (var end = Clock.RealNow + Seconds; Clock.RealNow < end;)
        {
            view.Position = new((float)(0.5 - 0.5 * Math.Cos(Clock.RealNow * 1.5)), 1);
            isScrolling = true;
            yield return null;
        }
        isScrolling = false;
        (work, tiles) = (Process.GetCurrentProcess().TotalProcessorTime - before, field.Tiles.Count);
        Loop.Quit();
    }
}
