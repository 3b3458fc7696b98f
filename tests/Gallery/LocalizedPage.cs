using App.Utility.Texts;
using Engine.Objects;
using ServiceSdk.Configuration;
using ServiceSdk.Localization;

namespace Gallery;

/// <summary>A page with the app's own texts. Each language is one of its states, with names like de_DE.</summary>
public abstract class LocalizedPage : GalleryPage
{
    private static readonly List<string> locales = SetupData.Load()!.SupportedLocales;

    public sealed override IEnumerable<PageState> States =>
        [.. OwnStates,
            .. locales.Select(locale => new PageState(locale, () => LocalizationManagerFacade.ChangeLanguage(Locale.Parse(locale))))];

    protected virtual IEnumerable<PageState> OwnStates => [];
    protected LocalizationManager Texts { get; private set; } = null!;

    public sealed override void Build(SceneObject root)
    {
        LocalizationManagerFacade.Use(Texts = new(locales));
        BuildContent(root);
    }

    protected abstract void BuildContent(SceneObject root);
}
