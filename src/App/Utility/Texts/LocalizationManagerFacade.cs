using Engine;
using Engine.Content;
using ServiceSdk;
using ServiceSdk.Localization;

namespace App.Utility.Texts;

/// <summary>Access to the app's texts and its language.</summary>
public static class LocalizationManagerFacade
{
    private static LocalizationManager? manager;

    static LocalizationManagerFacade() => StaticState.Cleared += static () => (manager, OnLanguageChangedEvent) = (null, null);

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

    /// <summary>Replaces the account service's manager, for programs that run without the service.</summary>
    public static void Use(LocalizationManager newManager)
    {
        manager?.LanguageChanged -= RaiseLanguageChanged;
        manager = newManager;
        manager.LanguageChanged += RaiseLanguageChanged;
        ChooseFonts(manager.CurrentLocale);
    }

    public static void ChangeLanguage(Locale locale) => Manager.ChangeLanguage(locale);
    public static IReadOnlyDictionary<string, string> GetLocaleTerms(string locale) =>
        Manager.GetLocaleTerms(Locale.Parse(locale).ContentLocale);
    public static string GetText(string term) => Manager.GetText(term);

    private static void RaiseLanguageChanged(Locale locale)
    {
        ChooseFonts(locale); // must happen before the texts are laid out again
        OnLanguageChangedEvent?.Invoke(locale);
    }

    private static void ChooseFonts(Locale locale) => Packaged.Load<FontManager>("FontManager")!.UpdateFallbackFontAssets(locale);
}
