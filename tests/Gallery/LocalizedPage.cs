using App.ZEKORootFacades;
using Engine.Objects;
using ServiceSdk.Localization;

namespace Gallery;

/// <summary>A page with the app's own texts. Each language is one of its states, with names like de_DE.</summary>
public abstract class LocalizedPage : GalleryPage
{
    private static readonly string[] locales = ["en_GB", "de_DE", "fr_FR", "es_ES", "ja_JP", "ko_KR", "zh_CN"];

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
