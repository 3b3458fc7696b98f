using App.UI.Popups.Content;
using App.Utility;
using Engine.Objects;
using Foundation.Logging;

namespace App.UI.Popups;

/// <summary>Fills the part of the popup that scrolls and the part below it that does not.</summary>
public sealed class PopupContentManager : Component
{
    private readonly IMoskLogger logger = new MoskLogger<PopupContentManager>();
    [Designed] private SceneObject scrollableContent = null!, pictureContainer = null!, rationaleContainer = null!;
    private IVideoSizes? videoSizes;

    public SceneObject ScrollableContent { get => scrollableContent; set => scrollableContent = value; }

    /// <summary>The parent of pictures: the column of texts, or a place beside it on low screens.</summary>
    public SceneObject PictureContainer { get => pictureContainer; set => pictureContainer = value; }
    public SceneObject RationaleContainer { get => rationaleContainer; set => rationaleContainer = value; }

    public void InjectDependencies(IVideoSizes? videoSizes) => this.videoSizes = videoSizes;

    public void SetContent(IReadOnlyList<IPopupContentData> items)
    {
        SceneObject[] areas = [scrollableContent, pictureContainer, rationaleContainer];
        foreach (var area in areas) area.DeleteChildren();
        foreach (var item in items) Show(item);
        // An empty area would still add its spacing.
        foreach (var area in areas) area.Active = area.ChildCount > 0;
    }

    private void Show(IPopupContentData item)
    {
        switch (item)
        {
            case PopupTextData { LocalizationTerm: null or "" } or PopupFreeTextBodyData { FreeText: null or "" }:
                break; // deliberately not shown
            case PopupHeaderData header:
                PopupTextView.PutHeader(scrollableContent).SetLocalizationTerm(header.LocalizationTerm!);
                break;
            case PopupBodyData body:
                PopupTextView.PutBody(scrollableContent).SetLocalizationTerm(body.LocalizationTerm!);
                break;
            case PopupFreeTextBodyData body:
                PopupTextView.PutBody(scrollableContent).SetFreeText(body.FreeText!);
                break;
            case PopupRationaleData rationale:
                PopupTextView.PutRationale(rationaleContainer).SetLocalizationTerm(rationale.LocalizationTerm!);
                break;
            case PopupImageData image:
                PopupContentView.Put(pictureContainer).Setup(image);
                break;
            case PopupEmbeddedViewData embedded:
                PopupContentView.Put(pictureContainer).Setup(embedded);
                break;
            case PopupSkuToCollectionData sku:
                PopupSkuToCollectionView.Put(pictureContainer).Setup(sku);
                break;
            case PopupDownloadVideosData videos:
                PopupDownloadVideosView.Put(rationaleContainer).Setup(videos, videoSizes);
                break;
            case PopupDoNotShowAgainData again:
                DoNotShowAgainView.Put(rationaleContainer).Setup(again);
                break;
            default:
                logger.Error($"PopupContent of type: {item.GetType().Name} is not supported.", nameof(SetContent));
                break;
        }
    }
}
