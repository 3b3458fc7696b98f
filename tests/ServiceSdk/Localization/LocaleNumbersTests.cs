using ServiceSdk.Localization;

namespace ServiceSdk.Tests.Localization;

public sealed class LocaleNumbersTests
{
    [Theory]
    [InlineData("en_GB", "82%", "1234.5")]
    [InlineData("de_DE", "82\u00A0%", "1234,5")]
    [InlineData("fr_FR", "82\u00A0%", "1234,5")]
    [InlineData("es_ES", "82\u00A0%", "1234,5")]
    [InlineData("ja_JP", "82%", "1234.5")]
    [InlineData("ko_KR", "82%", "1234.5")]
    [InlineData("zh_CN", "82%", "1234.5")]
    public void Numbers_are_written_as_in_the_language(string language, string percent, string number)
    {
        var locale = Locale.Parse(language);
        Assert.Equal((percent, number, "?"), (locale.WritePercent(82), locale.WriteNumber("1234.5"), locale.WriteNumber("?")));
    }
}
