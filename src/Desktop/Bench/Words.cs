using Engine;
using Engine.Machine;
using ServiceSdk.Configuration;
using ServiceSdk.Localization;

namespace Desktop.Bench;

/// <summary>The bench stands beside the app's device, so it speaks the machine's language and not the app's.</summary>
public static class Words
{
    private static LocalizationManager? texts;

    static Words() => StaticState.Cleared += static () => texts = null;

    private static LocalizationManager Texts => texts ??= Speaking(Host.Language);

    /// <summary>The language of a bench that is built afterwards; empty for English.</summary>
    public static string Language { set => texts = Speaking(value); }

    /// <summary>The words in the user's language. Names and numbers stay as they are.</summary>
    internal static string Local(this string words) =>
        Texts.GetText("BENCH/" + words) is { Length: > 0 } found ? found : words;

    /// <summary>The words and a value after a colon as the language writes it.</summary>
    internal static string With(this string words, string value) => words.Local() + ": ".Local() + value;

    /// <summary>One of the app's own texts, in the bench's language.</summary>
    internal static string OfApp(string term) => Texts.GetText(term);

    internal static string Percent(int percent) => Texts.CurrentLocale.WritePercent(percent);

    private static LocalizationManager Speaking(string language) => new(SetupData.Load()?.SupportedLocales ?? [], language);
}
