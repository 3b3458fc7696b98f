using Engine;
using Engine.Devices;
using ServiceSdk.Localization;

namespace Desktop.Bench;

/// <summary>The bench stands beside the app's device, so it speaks the machine's language and not the app's.</summary>
public static class Words
{
    private static readonly string[] languages = ["en_GB", "de_DE", "fr_FR", "es_ES", "ja_JP", "ko_KR", "zh_CN"];
    private static LocalizationManager? texts;

    static Words() => EngineRun.Cleared += static () => texts = null;

    private static LocalizationManager Texts => texts ??= new(languages, Host.Language);

    /// <summary>The language of a bench that is built afterwards; empty for English.</summary>
    public static string Language { set => texts = new(languages, value); }

    /// <summary>The words in the user's language. Names and numbers stay as they are.</summary>
    internal static string Local(this string words) =>
        Texts.GetText("BENCH/" + words) is { Length: > 0 } found ? found : words;

    internal static string Percent(int percent) => Texts.CurrentLocale.WritePercent(percent);
}
