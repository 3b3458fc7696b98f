using App.Utility.Texts;
using Engine.Objects;
using ServiceSdk.Localization;

namespace App.UI.Texts;

/// <summary>Hides its object while the app is in Russian.</summary>
public sealed class RussianComponentDisabler : Component
{
    private const string Russian = "ru_RU";

    public void TryDisable(Locale locale) => Object.Active = locale.FullLocale != Russian;

    protected override void Created()
    {
        LocalizationManagerFacade.OnLanguageChangedEvent += TryDisable;
        TryDisable(LocalizationManagerFacade.CurrentLocale);
    }

    protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= TryDisable;
}
