using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using App.Settings;
using Engine;
using Engine.Content;
using Engine.Storage;
using Newtonsoft.Json.Linq;
using ServiceSdk.Configuration;
using ServiceSdk.Localization;

namespace App.Tests.Utility;

/// <summary>The languages that the program offers, each of which needs a name, a flag and all texts.</summary>
public sealed partial class LanguageTests : IDisposable
{
    private const string English = "en-GB";

    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly LocalizationManager texts = new(SetupData.Load()!.SupportedLocales);
    private readonly List<string> missing = [];

    public void Dispose() => run.Dispose();

    [Fact]
    public void Each_language_has_a_name_a_flag_and_all_texts()
    {
        // The names of the languages are the same in all of them and stand in the English texts only.
        var names = texts.SupportedLocales.Select(LanguageOption.TermFor).ToArray();
        var known = texts.GetLocaleTerms(English);
        Compare($"DefaultLocalizedTexts/{English}/languages.json", names, known.Keys);

        foreach (var locale in texts.SupportedLocales)
        {
            if (locale.Flag is null) missing.Add($"RegionFlags/{locale.Region}.svg");
            var own = texts.GetLocaleTerms(locale.ContentLocale);
            foreach (var file in Files("DefaultLocalizedTexts").Concat(Files("sets")).Where(file => file.Contains(English)))
                Compare(file.Replace(English, locale.ContentLocale), Terms(file).Except(names), own.Where(text => text.Value.Length > 0)
                    .Select(text => text.Key));
            foreach (var file in Files("sets").Where(file => file.EndsWith($"{English}.json") && Terms(file).Contains("STORY/CARD")))
                FindStory(Path.GetDirectoryName(Path.GetDirectoryName(file))!, locale.ContentLocale);
        }
        AssertComplete();
    }

    [Fact]
    public void The_texts_of_the_instructions_and_of_the_community_exist_in_each_language()
    {
        foreach (var locale in texts.SupportedLocales)
            if (!TextTables.FallbacksOf(locale.ContentLocale)[0].StartsWith(locale.Language, StringComparison.Ordinal))
                missing.Add($"TextTables/Platform/{locale.Language}.json");
        var tables = Files("TextTables");
        var terms = tables.SelectMany(Terms).Distinct().ToArray();
        foreach (var table in tables) Compare(table, terms, Terms(table));

        foreach (var file in Files("community"))
            foreach (var part in Read(file).Properties().Where(part => part.Name is "title" or "body"))
                Compare($"{file}, {part.Name}", texts.SupportedLocales.Select(locale => locale.ContentLocale),
                    ((JObject)part.Value).Properties().Select(text => text.Name));
        AssertComplete();
    }

    /// <summary>The last one read would win, and a change of the other would have no effect.</summary>
    [Fact]
    public void Each_text_stands_in_one_place()
    {
        foreach (var locale in texts.SupportedLocales)
        {
            var own = Files("DefaultLocalizedTexts").Concat(Files("sets")).Where(file => file.Contains(locale.ContentLocale))
                .SelectMany(static file => Terms(file).Select(term => (Term: term, File: file)));
            Assert.Empty(own.GroupBy(static text => text.Term).Where(static places => places.Count() > 1)
                .Select(static places => $"{places.Key}: {string.Join(", ", places.Select(static place => place.File))}"));
        }
    }

    /// <summary>Only the beginning of a composed text is known.</summary>
    [Fact]
    public void Each_text_that_the_code_asks_for_exists()
    {
        var known = texts.SupportedLocales.SelectMany(locale => texts.GetLocaleTerms(locale.ContentLocale).Keys).ToHashSet();
        foreach (var file in Directory.EnumerateFiles(Path.Combine(House(), "src"), "*.cs", SearchOption.AllDirectories))
            foreach (Match asked in Asked().Matches(File.ReadAllText(file)))
                if (!known.Any(term => term.StartsWith(asked.Groups[1].Value, StringComparison.Ordinal)))
                    missing.Add($"{asked.Groups[1].Value}, for {Path.GetFileName(file)}");
        AssertComplete();
    }

    /// <summary>The story between the steps is written from the set's texts, in a file for each language.</summary>
    private void FindStory(string set, string language)
    {
        var ending = $".{(language == English ? "en-us" : language.ToLowerInvariant())}.json";
        if (!Files(set).Any(file => file.EndsWith(ending, StringComparison.Ordinal)))
            missing.Add($"{set}/*{ending}, which tools/sets makes");
    }

    private void Compare(string place, IEnumerable<string> needed, IEnumerable<string> there)
    {
        var absent = needed.Except(there).ToArray();
        if (absent.Length == 0) return;
        missing.Add($"{place}: {string.Join(", ", absent.Take(3))}{(absent.Length > 3 ? $" and {absent.Length - 3} more" : "")}");
    }

    private void AssertComplete() => Assert.True(missing.Count == 0, "These are missing:\n" + string.Join('\n', missing));

    private static string House([CallerFilePath] string here = "") => Path.GetFullPath(Path.Combine(here, "..", "..", "..", ".."));

    [GeneratedRegex("\"(MOSK_[A-Z_]+/[^\"{]*)")]
    private static partial Regex Asked();

    private static string[] Files(string folder) =>
        [.. Directory.EnumerateFiles(Path.Combine(Folders.Packaged, folder), "*.json", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(Folders.Packaged, file)).Order(StringComparer.Ordinal)];

    private static JObject Read(string file) => JObject.Parse(File.ReadAllText(Path.Combine(Folders.Packaged, file)),
        new() { DuplicatePropertyNameHandling = DuplicatePropertyNameHandling.Error });

    private static IEnumerable<string> Terms(string file) =>
        Read(file).Properties().Where(text => $"{text.Value}".Length > 0).Select(text => text.Name);
}
