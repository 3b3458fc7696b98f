using App.Field.Catalogue;
using ServiceSdk.Localization;

namespace App.Tests.Field;

public sealed class SearchTests
{
    [Theory]
    [InlineData("windmill", -6)]
    [InlineData("wind tunnel", -1)]
    [InlineData("old mill", 3)]
    public void Matching_letters_in_a_row_outweigh_wrong_letters(string name, int score) =>
        Assert.Equal(score, new FuzzySkuSearcher(Locale.Parse("en_GB")).GetFuzzySearchScore("windmyll", name));

    [Theory]
    [InlineData("en_GB", "windmyll", "1 2")]
    [InlineData("en_GB", "m", "")]
    [InlineData("en_GB", "", "")]
    [InlineData("en_GB", "zzzzzzzzzzzz", "")]
    [InlineData("ja_JP", "風車の家", "4")]
    [InlineData("zh_Hans_CN", "風車の家", "4")]
    [InlineData("en_GB", "風車の家", "")]
    public void Only_names_that_score_close_to_the_best_match_are_found(string locale, string text, string found)
    {
        Dictionary<string, string> names = new()
        {
            ["old mill"] = "3",
            ["wind tunnel"] = "2",
            ["windmill"] = "1",
            ["大きな風の車"] = "4",
            [new('x', 500)] = "5",
        };
        Assert.Equal(found, string.Join(' ', new FuzzySkuSearcher(Locale.Parse(locale)).GetBestMatchingSkus(text, names)));
    }
}
