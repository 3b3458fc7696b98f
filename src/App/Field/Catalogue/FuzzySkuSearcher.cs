using ServiceSdk.Localization;

namespace App.Field.Catalogue;

/// <summary>
/// Finds the names that are most similar to the text that a child has typed. Each key press compares all names, so nothing is
/// allocated for each name.
/// </summary>
public sealed class FuzzySkuSearcher
{
    /// <summary>The maximum number of characters that are searched for.</summary>
    public const int LongestSearch = 50;
    private const int LongestName = 128, MinimumSubstringLengthForNormalSearch = 2, MinimumSubstringLengthForAsianSearch = 1;
    private const float CutoffFraction = 0.3f;

    /// <summary>Whether the language uses characters that each stand for several letters.</summary>
    private readonly bool isAsian;

    public FuzzySkuSearcher(Locale locale) => isAsian = locale.Language is "ko" or "ja" or "zh";

    /// <summary>Returns the set numbers of the best matches, the best one first.</summary>
    public List<string> GetBestMatchingSkus(string searchTerm, IReadOnlyDictionary<string, string> skus)
    {
        if (searchTerm.Length > LongestSearch) searchTerm = searchTerm[..LongestSearch];
        var cutoff = isAsian ? searchTerm.Length - searchTerm.Length / 5 - 1 : (int)(searchTerm.Length * CutoffFraction);
        var scores = new OrderedDictionary<string, int>();
        foreach (var (name, sku) in skus)
        {
            var score = GetFuzzySearchScore(searchTerm, name.AsSpan(0, Math.Min(name.Length, LongestName)));
            if (score < cutoff && (!scores.TryGetValue(sku, out var known) || score < known)) scores[sku] = score;
        }
        if (scores.Count == 0) return [];
        var best = scores.Values.Min();
        return [.. scores.Where(found => found.Value <= best + Math.Abs(best)).OrderBy(found => found.Value).Select(found => found.Key)];
    }

    /// <summary>Returns the edit distance minus the length of the common substrings. Lower is better.</summary>
    internal int GetFuzzySearchScore(ReadOnlySpan<char> searchTerm, ReadOnlySpan<char> name) =>
        LevenshteinScore(searchTerm, name) - GetLongestCommonSubstrings(searchTerm, name);

    /// <summary>
    /// Returns the edit distance between the search text and those letters of the name that it contains; each letter of the
    /// search text is used once.
    /// </summary>
    private static int LevenshteinScore(ReadOnlySpan<char> searchTerm, ReadOnlySpan<char> name)
    {
        Span<char> left = stackalloc char[searchTerm.Length], kept = stackalloc char[searchTerm.Length];
        searchTerm.CopyTo(left);
        var (leftCount, keptCount) = (left.Length, 0);
        foreach (var letter in name)
        {
            var at = left[..leftCount].IndexOf(letter);
            if (at < 0) continue;
            left[at] = left[--leftCount];
            kept[keptCount++] = letter;
        }

        Span<int> row = stackalloc int[searchTerm.Length + 1];
        for (var i = 0; i < row.Length; i++) row[i] = i;
        for (var k = 0; k < keptCount; k++)
        {
            var diagonal = row[0];
            row[0] = k + 1;
            for (var i = 1; i < row.Length; i++)
            {
                var replaced = diagonal + (searchTerm[i - 1] == kept[k] ? 0 : 1);
                diagonal = row[i];
                row[i] = Math.Min(replaced, Math.Min(row[i], row[i - 1]) + 1);
            }
        }
        return row[^1];
    }

    /// <summary>
    /// Returns the length of the longest common substring, plus that of the longest other one that is not contained in it.
    /// </summary>
    private int GetLongestCommonSubstrings(ReadOnlySpan<char> searchTerm, ReadOnlySpan<char> name)
    {
        // The length of the longest common substring that ends at each letter of the search text.
        Span<int> longest = stackalloc int[searchTerm.Length], run = stackalloc int[searchTerm.Length + 1];
        run.Clear();
        longest.Clear();
        for (var j = 0; j < name.Length; j++)
            for (var i = searchTerm.Length; i > 0; i--)
            {
                run[i] = searchTerm[i - 1] == name[j] ? run[i - 1] + 1 : 0;
                // A single last letter does not count.
                if (run[i] == 1 && (i == searchTerm.Length || j == name.Length - 1)) continue;
                longest[i - 1] = Math.Max(longest[i - 1], run[i]);
            }
        var shortest = isAsian ? MinimumSubstringLengthForAsianSearch : MinimumSubstringLengthForNormalSearch;
        var first = ReadOnlySpan<char>.Empty;
        for (var i = 0; i < longest.Length; i++)
            if (longest[i] >= shortest && longest[i] > first.Length) first = searchTerm.Slice(i + 1 - longest[i], longest[i]);
        var second = 0;
        for (var i = 0; i < longest.Length; i++)
            if (longest[i] >= shortest && longest[i] > second && first.IndexOf(searchTerm.Slice(i + 1 - longest[i], longest[i])) < 0)
                second = longest[i];
        return first.Length + second;
    }
}
