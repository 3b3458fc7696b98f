using Engine;
using Engine.Storage;
using ServiceSdk.Localization;
using ServiceSdk.Settings;

namespace ServiceSdk.Tests.Localization;

public sealed class LocalizationTests : IDisposable
{
    private readonly string packagedBefore = Folders.Packaged;

    public LocalizationTests()
    {
        Folders.Packaged = Directory.CreateTempSubdirectory("texts-").FullName;
        File.WriteAllText(Path.Combine(Folders.Packaged, "Logger Config.json"), "{}"); // read by whichever test logs first
        Write("en-GB", "home", """{ "Home/Play": "Play", "Home/Stop": "Stop" }""");
        Write("en-GB", "shop", """{ "Shop/Open": "Open" }""");
        Write("de-DE", "home", """{ "Home/Play": "Spielen", "Home/Stop": "" }""");
        Write("de-DE", "shop", "{ damaged");
    }

    public void Dispose()
    {
        Directory.Delete(Folders.Packaged, recursive: true);
        Folders.Packaged = packagedBefore;
    }

    private static void Write(string locale, string feature, string json)
    {
        var folder = Directory.CreateDirectory(Path.Combine(Folders.Packaged, "DefaultLocalizedTexts", locale));
        File.WriteAllText(Path.Combine(folder.FullName, feature + ".json"), json);
    }

    [Fact]
    public void Texts_change_with_the_language_and_fall_back_to_the_first()
    {
        var texts = new LocalizationManager(["en_GB", "de_DE"]);
        var changes = new List<Locale>();
        texts.LanguageChanged += changes.Add;
        Assert.Equal("Play", texts.GetText("Home/Play"));
        texts.ChangeLanguage(Locale.Parse("de-DE"));
        texts.ChangeLanguage(Locale.Parse("de_DE"));
        Assert.Equal(("Spielen", "Stop", "Open", ""),
            (texts.GetText("Home/Play"), texts.GetText("Home/Stop"), texts.GetText("Shop/Open"), texts.GetText("Home/None")));
        Assert.Equal([new Locale("de", "DE")], changes);
        Assert.Equal(3, texts.GetLocaleTerms("en_GB").Count);
        Assert.Contains("de-DE/shop.json is damaged", Assert.Single(LoggedErrors.Take()).Text);
    }

    [Theory]
    [InlineData("de-de", "de_DE", "de_DE")]
    [InlineData("de-AT", "de_DE", "en_GB")]
    [InlineData("fr_CA", "en_CA", "en_CA")]
    [InlineData("xx_XX", "en_GB", "en_GB")]
    [InlineData("", "en_GB", "en_GB")]
    public void The_closest_supported_locale_is_chosen(string wished, string atFirstStart, string resolved)
    {
        var texts = new LocalizationManager(["en_GB", "de_DE", "en_CA"], wished);
        Assert.Equal((atFirstStart, resolved), (texts.CurrentLocale.FullLocale, texts.GetLocale(wished).FullLocale));
    }

    [Fact]
    public void A_choice_outlives_the_program_unless_its_language_is_gone()
    {
        using var run = EngineRun.StartByHand();
        Assert.Equal("de_DE", Start("de_DE").CurrentLocale.FullLocale);
        Start("de_DE").ChangeLanguage(new("en", "GB"));
        Assert.Equal("en_GB", Start("de_DE").CurrentLocale.FullLocale);
        Assert.Equal("de_DE", new LocalizationManager(["fr_FR", "de_DE"], "de_DE", storage: Storage()).CurrentLocale.FullLocale);

        static LocalizationManager Start(string wished) => new(["en_GB", "de_DE"], wished, storage: Storage());

        static SettingsStorage Storage()
        {
            var storage = new SettingsStorage();
            storage.Initialize();
            return storage;
        }
    }

    [Fact]
    public void Locales_are_read_in_all_their_forms()
    {
        var thai = Locale.Parse("th_TH@calendar=buddhist");
        Assert.Equal(("zh-CN", "th-TH", "buddhist"), (Locale.Parse("zh_Hans_CN").ContentLocale, thai.ContentLocale, thai.Calendar));
        Assert.Equal(new("th", "TH"), thai);
        Assert.Equal("Français (fr_FR)", $"{Locale.Parse("fr-fr")}");
        Assert.Equal("The locale 'english' could not be interpreted as a valid locale",
            Assert.Throws<ArgumentException>(() => Locale.Parse("english")).Message);
    }
}
