using App.Field.Catalogue;
using ServiceSdk.Localization;

namespace Benchmarks.App;

/// <summary>What one key press in the catalogue costs when there are 500 sets with a name in two languages each.</summary>
internal sealed class SetSearch : IBenchmark
{
    public void Run()
    {
        string[] firsts = ["hill", "reef", "moon", "pond", "snow", "cloud", "garden", "canal", "castle", "harbour"],
            seconds = ["mill", "gate", "manor", "house", "cabin", "lift", "town", "tower", "bridge", "market"];
        var names = new Dictionary<string, string>();
        for (var i = 0; i < 1000; i++) names.Add($"{firsts[i % 10]} {seconds[i / 10 % 10]} {i / 100}", $"{81000 + i / 2}");
        var searcher = new FuzzySkuSearcher(Locale.Parse("en_GB"));
        foreach (var text in (string[])["mi", "hil mil", "the castel by the harbor with a bridge"])
        {
            var time = Measure.Milliseconds(() => searcher.GetBestMatchingSkus(text, names));
            Limits.Check(time <= 16, $"  {text.Length,2} letters: {time:0.00} ms (at most 16)");
        }
    }
}
