using App.UI.Texts;

namespace App.Tests.UI;

public sealed class PolicyTests
{
    [Theory]
    [InlineData("all in one", 3, "all in one")]
    [InlineData("aaaa\nbbbb", 100, "aaaa\nbbbb")]
    [InlineData("aaaa\nbbbb\ncccc\ndddd", 10, "aaaa\nbbbb|\ncccc\ndddd")]
    [InlineData("a long first line\nbbbb\ncccc", 10, "|a long first line|\nbbbb\ncccc")]
    public void A_long_text_is_cut_between_its_paragraphs(string text, int limit, string blocks) =>
        Assert.Equal(blocks.Split('|'), PolicyDetailElement.BatchText(text, '\n', limit));
}
