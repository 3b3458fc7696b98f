using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using ServiceSdk.Localization;
using ServiceSdk.Settings;
using ServiceSdk.Windows;

namespace Gallery.ServiceSdk;

/// <summary>A page with one of the account service's windows, in each language.</summary>
public abstract class SdkPage : GalleryPage
{
    private static readonly string[] languages = ["en_GB", "de_DE", "fr_FR", "es_ES", "ja_JP", "ko_KR", "zh_CN"];

    private LocalizationManager texts = null!;

    protected UIManager Windows { get; private set; } = null!;

    public override IEnumerable<PageState> States =>
        languages.Select(language => new PageState(language, () => texts.ChangeLanguage(Locale.Parse(language))));

    public override void Build(SceneObject root)
    {
        var meadow = root.Put<Picture>("Meadow", picture => picture.Sprite = Packaged.Load<Sprite>("pictures/meadow"));
        meadow.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 1.6f));
        texts = new(languages);
        var storage = new SettingsStorage();
        Windows = Templates.Copy<UIManager>();
        Windows.Initialize(texts, storage);
        root.Add<Closer>().Windows = Windows;
        Open();
    }

    protected abstract void Open();

    /// <summary>Windows outlive scenes, but the next page wants the device for itself.</summary>
    private sealed class Closer : Component
    {
        public UIManager Windows { get; set; } = null!;

        protected override void Destroyed()
        {
            if (Windows.Exists()) Windows.Object.DestroyNow();
        }
    }

    /// <summary>Presses a button by its name, as a finger would.</summary>
    protected static void Press(string name) => Scenes.FindObject(name)?.Get<Button>()?.Click();
}
