using App.Creations.Saving;
using App.Utility;
using App.Utility.Texts;
using Engine.Storage;
using ServiceSdk.Localization;

namespace App.Tests.Utility;

public sealed class StringTests
{
    [Fact]
    public void Placeholders_are_filled_in_order_and_missing_texts_are_marked()
    {
        var before = Folders.Packaged;
        Folders.Packaged = Directory.CreateTempSubdirectory("texts-").FullName;
        try
        {
            var folder = Directory.CreateDirectory(Path.Combine(Folders.Packaged, "DefaultLocalizedTexts", "en-GB")).FullName;
            File.WriteAllText(Path.Combine(Folders.Packaged, "Logger Config.json"), "{}"); // read by whichever test logs first
            File.WriteAllText(Path.Combine(folder, "test.json"), """{ "DOWNLOAD": "Download [$] of\n [$]" }""");
            LocalizationManagerFacade.Use(new LocalizationManager(["en_GB"]));

            Assert.Equal("Download [$] of [$]", "DOWNLOAD".Localize());
            Assert.Equal("Download [$] of\n [$]", "DOWNLOAD".Localize(allowLinebreak: true));
            Assert.Equal("((FOO))", "FOO".Localize());
            Assert.Equal("Download 3 of 5", "DOWNLOAD".LocalizeAndReplacePlaceholders("3", "5"));
            Assert.Equal("Download 3 of [$]", "DOWNLOAD".LocalizeAndReplacePlaceholders("3"));
            Assert.Equal("Download [$] of 5", "DOWNLOAD".LocalizeAndReplacePlaceholders("[$]", "5"));
            Assert.Equal("((DOWNLOAD))", "DOWNLOAD".LocalizeAndReplacePlaceholders("1", "2", "3"));
        }
        finally
        {
            Directory.Delete(Folders.Packaged, recursive: true);
            Folders.Packaged = before;
        }
    }

    [Fact]
    public void Identifiers_names_and_numbers_are_converted()
    {
        Assert.Equal(("abc", "a_b", "abc"),
            ("abc_2".RemoveCollectibleSuffix(), "a_b_c".RemoveCollectibleSuffix(), "abc".RemoveCollectibleSuffix()));
        Assert.Equal((255, 16, -1), ("FF".HexToInt(), "0x10".HexToInt(), "FFFFFFFF".HexToInt()));
        Assert.Equal(["a", "ab", "abc", "b", "bc"], "abc".GetSubstrings());
        Assert.Equal(("level_play_ended", "play_mode", "my_urlvalue"),
            ("levelPlayEnded".ToSnakeCase(), "Play-Mode".ToSnakeCase(), "myURLValue".ToSnakeCase()));
        Assert.Equal("ab", " a\u3000\tb\n".RemoveWhitespace());
        var uuid = Guid.NewGuid();
        Assert.Equal(uuid, $"{uuid}_1".RemoveAdditionalSuffixFromUuid());
        Assert.Null($"{uuid}"[..35].RemoveAdditionalSuffixFromUuid());
        Assert.Null($"{uuid:N}_suffix".RemoveAdditionalSuffixFromUuid());
        Assert.Equal("2026-03-05", new DateTime(2026, 3, 5, 23, 59, 0).ToShortIsoFormatString());
    }

    [Theory]
    [InlineData("Az7 -_(!'\u30FC\u5C71é", true)]
    [InlineData("+$^~|\t\n«\uD83D\uDE00\u02B0\u0301", false)]
    public void Titles_take_letters_digits_and_plain_punctuation(string characters, bool accepted)
    {
        var validator = new CreationTitleValidator();
        foreach (var character in characters) Assert.Equal(accepted ? character : '\0', validator.ValidateInput("", 0, character));
    }
}
