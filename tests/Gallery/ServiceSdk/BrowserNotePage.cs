/*
 * Starts the service root and opens its browser note over a meadow picture. One state reports a
 * missing browser, and one for each supported locale opens the note in that language. The note
 * outlives the page's scene, so a component on the root closes it when destroyed.
 */
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using ServiceSdk;

namespace Gallery.ServiceSdk;

/// <summary>The note that the window shows while the user signs in in the browser.</summary>
public sealed class BrowserNotePage : GalleryPage
{
    public override string Title => "Waiting for the browser";

    public override IEnumerable<PageState> States =>
    [
        new("No browser", static () => ZEKORoot.AsyncProcessor!.ReportMissingBrowser()),
        .. ZEKORoot.SetupData.SupportedLocales.Select(static locale => new PageState(locale, () =>
        {
            // The language is changed before the note is opened, so that the note's texts can
            // follow it.
            ZEKORoot.LocalizationManager.ChangeLanguage(ZEKORoot.LocalizationManager.GetLocale(locale));
            ZEKORoot.AsyncProcessor!.OpenNativeBrowserView();
        })),
    ];

    public override void Build(SceneObject root)
    {
        var meadow = root.Put<Picture>("Meadow", picture => picture.Sprite = Packaged.Load<Sprite>("pictures/meadow"));
        meadow.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 1.6f));
        // Must come before the note is opened, because the next line relies on AsyncProcessor
        // being there.
        ZEKORoot.Initialize();
        ZEKORoot.AsyncProcessor!.OpenNativeBrowserView();
        root.Add<Closer>();
    }

    /// <summary>Closes the note when the page is left, because it outlives scenes.</summary>
    private sealed class Closer : Component
    {
        protected override void Destroyed() => ZEKORoot.AsyncProcessor?.OnNativeViewClosed("");
    }
}
