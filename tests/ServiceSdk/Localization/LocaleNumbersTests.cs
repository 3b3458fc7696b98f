using ServiceSdk.Localization;

namespace ServiceSdk.Tests.Localization;

public sealed class LocaleNumbersTests
{
    [Theory]
    [InlineData("en_GB", "82%", "1234.5", "12\u00A0s", "05/03/2026 14:30")]
    [InlineData("de_DE", "82\u00A0%", "1234,5", "12\u00A0s", "05.03.2026 14:30")]
    [InlineData("fr_FR", "82\u00A0%", "1234,5", "12\u00A0s", "05/03/2026 14:30")]
    [InlineData("es_ES", "82\u00A0%", "1234,5", "12\u00A0s", "5/3/2026 14:30")]
    [InlineData("ja_JP", "82%", "1234.5", "12秒", "2026/03/05 14:30")]
    [InlineData("ko_KR", "82%", "1234.5", "12초", "2026. 3. 5. 오후 2:30")]
    [InlineData("zh_CN", "82%", "1234.5", "12秒", "2026/3/5 14:30")]
    public void Numbers_are_written_as_in_the_language(string language, string percent, string number, string seconds, string time)
    {
        var locale = Locale.Parse(language);
        Assert.Equal((percent, number, "?"), (locale.WritePercent(82), locale.WriteNumber("1234.5"), locale.WriteNumber("?")));
        Assert.Equal((language == "fr_FR", true, false), (locale.IsSingular(0), locale.IsSingular(1), locale.IsSingular(2)));
        Assert.Equal((seconds, time), (locale.WriteSeconds(12), locale.WriteTime(new(2026, 3, 5, 14, 30, 59))));
    }
}
