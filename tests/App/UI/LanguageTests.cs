using App.UI.Texts;
using Engine;
using Engine.Content;
using Engine.Storage;
using Newtonsoft.Json.Linq;
using ServiceSdk;
using ServiceSdk.Localization;

namespace App.Tests.UI;

/// <summary>The languages that the program offers, each of which needs a name, a flag and all texts.</summary>
public sealed class LanguageTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly LocalizationManager texts = new(SetupData.Load()!.SupportedLocales);

    public void Dispose() => run.Dispose();

    [Fact]
    public void Each_language_has_a_name_a_flag_and_all_texts()
    {
        List<string> missing = [];
        var english = texts.GetLocaleTerms("en_GB").Where(text => text.Value.Length > 0).Select(text => text.Key).ToArray();
        foreach (var locale in texts.SupportedLocales)
        {
            var name = LanguageOption.TermFor(locale);
            if (!english.Contains(name)) missing.Add($"{name} in DefaultLocalizedTexts/en-GB/languages.json");
            if (locale.Flag is null) missing.Add($"RegionFlags/{locale.Region}.svg");

            var own = texts.GetLocaleTerms(locale.FullLocale);
            // The names of the languages are the same in all of them and stand in the English texts only.
            missing.AddRange(english.Except(texts.SupportedLocales.Select(LanguageOption.TermFor))
                .Where(term => string.IsNullOrEmpty(own.GetValueOrDefault(term))).Select(term => $"{term} in {locale.ContentLocale}"));
            if (!TextTables.FallbacksOf(locale.ContentLocale)[0].StartsWith(locale.Language, StringComparison.Ordinal))
                missing.Add($"TextTables/Platform/{locale.Language}.json");
        }
        Assert.Empty(missing);
    }

    [Fact]
    public void The_texts_of_the_instructions_and_of_the_community_exist_in_each_language()
    {
        List<string> missing = [];
        var tables = Directory.GetFiles(Path.Combine(Folders.Packaged, "TextTables", "Platform"));
        var terms = tables.SelectMany(Terms).Distinct().ToArray();
        foreach (var table in tables) missing.AddRange(terms.Except(Terms(table)).Select(term => $"{term} in {table}"));

        foreach (var file in Directory.EnumerateFiles(Path.Combine(Folders.Packaged, "community"), "*.json", SearchOption.AllDirectories))
            foreach (var part in JObject.Parse(File.ReadAllText(file)).Properties().Where(part => part.Name is "title" or "body"))
                missing.AddRange(texts.SupportedLocales.Where(locale => string.IsNullOrEmpty((string?)part.Value[locale.ContentLocale]))
                    .Select(locale => $"{part.Name} for {locale.ContentLocale} in {file}"));
        Assert.Empty(missing);

        static IEnumerable<string> Terms(string file) =>
            JObject.Parse(File.ReadAllText(file)).Properties().Where(text => $"{text.Value}".Length > 0).Select(text => text.Name);
    }
}
