using App.UI.Texts;
using Engine;
using Engine.Content;
using ServiceSdk;
using ServiceSdk.Localization;

namespace App.ZEKORootFacades;

/// <summary>The app's way to its texts and its language.</summary>
public static class LocalizationManagerFacade
{
    private static LocalizationManager? manager;

    static LocalizationManagerFacade() => EngineRun.Cleared += static () => (manager, OnLanguageChangedEvent) = (null, null);

    public static event Action<Locale>? OnLanguageChangedEvent;

    public static Locale CurrentLocale => Manager.CurrentLocale;
    public static IReadOnlyList<Locale> SupportedLocales => Manager.SupportedLocales;

    private static LocalizationManager Manager
    {
        get
        {
            if (manager is null) Use(ZEKORoot.LocalizationManager ?? throw new InvalidOperationException("The texts are not there yet."));
            return manager!;
        }
    }

    /// <summary>Takes another manager than that of the account service, for what runs without one.</summary>
    public static void Use(LocalizationManager newManager)
    {
        manager?.LanguageChanged -= RaiseLanguageChanged;
        manager = newManager;
        manager.LanguageChanged += RaiseLanguageChanged;
        ChooseFonts(manager.CurrentLocale);
    }

    public static void ChangeLanguage(Locale locale) => Manager.ChangeLanguage(locale);
    public static IReadOnlyDictionary<string, string> GetLocaleTerms(string locale) => Manager.GetLocaleTerms(Locale.Parse(locale).ContentLocale);
    public static string GetText(string term) => Manager.GetText(term);

    private static void RaiseLanguageChanged(Locale locale)
    {
        ChooseFonts(locale); // before the texts are laid out anew
        OnLanguageChangedEvent?.Invoke(locale);
    }

    private static void ChooseFonts(Locale locale) => Packaged.Load<FontManager>("FontManager")!.UpdateFallbackFontAssets(locale);
}
