using System.Collections;
using App;
using App.Field.Catalogue;
using App.UI.Navigation;
using Engine.Injection;
using Engine.Objects;
using Engine.Time;
using Newtonsoft.Json.Linq;

namespace Benchmarks.App;

/// <summary>
/// How fast the catalogue opens, reacts to a key and scrolls with 500 more sets, in the whole program, drawn by software.
/// </summary>
internal sealed class Catalogue : IBenchmark
{
    private const int Sets = 500;
    private const double Seconds = 6;

    /// <summary>The speed of a flick of the finger.</summary>
    private const float PointsPerSecond = 2500;
    private static readonly string[] firsts = ["Hill", "Reef", "Moon", "Pond", "Snow", "Cloud", "Garden", "Canal", "Castle", "Harbour"];
    private static readonly string[] seconds = ["Mill", "Gate", "Manor", "House", "Cabin", "Lift", "Town", "Tower", "Bridge", "Market"];

    private readonly List<double> work = [];
    private double last;

    public void Run() => WholeProgram.Play("sets", AddSets, Count, Play());

    /// <summary>Adds many sets, each with a picture and a name of its own.</summary>
    private static void AddSets(string known, string all)
    {
        var boxes = Directory.GetDirectories(known).SelectMany(static set => Directory.GetFiles(set, "*_Box.svg")).ToArray();
        for (var i = 0; i < Sets; i++)
        {
            var (number, name) = (82000 + i, $"{firsts[i % 10]} {seconds[i / 10 % 10]} {i / 100}");
            var set = Directory.CreateDirectory(Path.Combine(all, $"{number}")).FullName;
            Directory.CreateDirectory(Path.Combine(set, "texts"));
            File.WriteAllText(Path.Combine(set, "texts", "en-GB.json"), $"{new JObject { [$"MOSK_BI/SET_{i}"] = name }}");
            File.WriteAllText(Path.Combine(set, "set.json"), $"{new JObject
            {
                ["uid"] = 1000 + i, ["contentType"] = "Expansion", ["skuNumber"] = number, ["wave"] = 1, ["localizationTag"] = $"SET_{i}",
                ["releaseDate"] = $"01/02/{2020 + i % 7}", ["retirementDate"] = "31/12/2099", ["biomeType"] = "Grass",
                ["lessons"] = new JArray(),
            }}");
            File.CreateSymbolicLink(Path.Combine(set, $"{number}_Box.svg"), boxes[i % boxes.Length]);
        }
    }

    private void Count()
    {
        var now = MainThread.Seconds;
        work.Add((now - last) * 1000);
        last = now;
    }

    private IEnumerator Play()
    {
        yield return Wait.Until(() => Scenes.FindAny<NavigationView>() is { LoadingComplete: true });
        var (controller, model) = (Services.Current!.Get<INavigationController>(), Services.Current.Get<INavigationModel>());
        yield return Wait.RealSeconds(1);
        controller.RequestChangeScreen(UiScreenType.FieldUi);
        yield return Wait.RealSeconds(2);
        var catalogue = Scenes.FindAny<NavigationScreenSetCatalog>(Inactive.Include)!;
        for (var visit = 1; visit <= 3; visit++)
        {
            work.Clear();
            var began = Clock.Running;
            controller.RequestChangeScreen(UiScreenType.SetCatalogScreen, TransitionConfigType.None,
                TransitionConfigType.SlideInFromBottom);
            yield return Wait.Until(() => catalogue.Object.ActiveInScene && catalogue.Object.AllBelow<CatalogCardView>().Count > 0);
            yield return null; // until the frame has been drawn
            var (stood, worked) = (Clock.Running, work.Sum());
            yield return Wait.While(model.IsInTransition);
            yield return Wait.RealSeconds(0.5);
            Limits.Check(stood - began <= 0.2,
                $"  visit {visit}: its cards stand after {(stood - began) * 1000:0} ms (at most 200), " +
                    $"of which the main thread works {worked:0}; the longest frame works {work.Max():0} ms");
            if (visit == 3) break;
            catalogue.Return();
            yield return Wait.RealSeconds(2);
        }

        catalogue.SkuSearchField.SearchField.Select();
        foreach (var text in (string[])["m", "mi", "mil", "mill", "mill ", "mill h", "xq", "82", "824"])
        {
            yield return Wait.RealSeconds(0.5);
            yield return null;
            work.Clear();
            catalogue.SkuSearchField.SearchField.Text = text;
            yield return null;
            yield return null;
            Limits.Check(work.Max() <= 16.7,
                $"  \"{text}\": {catalogue.ContentPopulator.Skus.Sum(static row => row.Count)} sets; " +
                    $"its frame works {work.Max():0.0} ms (at most 16.7)");
        }
        catalogue.SkuSearchField.SearchField.Text = "";
        catalogue.SkuSearchField.SearchField.Deselect();
        yield return Wait.RealSeconds(1);

        var view = catalogue.ContentPopulator.ScrollRect;
        work.Clear();
        for (var (begin, end) = (Clock.RealNow, Clock.RealNow + Seconds); Clock.RealNow < end;)
        {
            view.Position = new(0, 1 - (float)(Clock.RealNow - begin) * PointsPerSecond / view.Hidden.Y);
            yield return null;
        }
        work.Sort();
        Limits.Check(work[work.Count * 99 / 100] <= 16.7,
            $"  scrolling: the main thread works {work[work.Count / 2]:0.0} ms in a frame, " +
                $"in the longest but one of a hundred {work[work.Count * 99 / 100]:0.0} (at most 16.7)");
        Loop.Quit();
    }
}
