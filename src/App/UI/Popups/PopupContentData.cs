using Engine.Objects;
using Engine.Pictures;

namespace App.UI.Popups;

/// <summary>One item of a popup's content. Items are shown in their order; options and rationales stand below and never scroll.</summary>
public interface IPopupContentData;

/// <summary>A text by its localisation term; an empty one is left out. Use one of the derived types.</summary>
public abstract record PopupTextData(string? LocalizationTerm) : IPopupContentData;

public sealed record PopupHeaderData(string? LocalizationTerm) : PopupTextData(LocalizationTerm);

public sealed record PopupBodyData(string? LocalizationTerm) : PopupTextData(LocalizationTerm);

public sealed record PopupRationaleData(string? LocalizationTerm) : PopupTextData(LocalizationTerm);

/// <summary>A text that its caller has localised and filled in.</summary>
public sealed record PopupFreeTextBodyData(string? FreeText) : IPopupContentData;

/// <summary>A picture, fitted into the given size, in a block of the given height.</summary>
public sealed record PopupImageData(Sprite Sprite, float Height, float ImageHeight, float ImageWidth) : IPopupContentData;

/// <summary>Shows a copy of an existing object, in its original size.</summary>
public sealed record PopupEmbeddedViewData(SceneObject EmbeddedView) : IPopupContentData;

/// <summary>The set that was added to the collection.</summary>
public sealed record PopupSkuToCollectionData(Sprite Sprite) : IPopupContentData;

/// <summary>A check box for downloading the set's videos as well. Read its value when the popup's button is pressed.</summary>
public sealed class PopupDownloadVideosData : IPopupContentData
{
    public bool DownloadVideos { get; private set; } = true;
    public string SKU { get; set; } = "";

    public void ToggleDownload() => DownloadVideos = !DownloadVideos;
}

/// <summary>A check box for not showing this help automatically again.</summary>
public sealed class PopupDoNotShowAgainData : IPopupContentData
{
    public bool DoNotShow { get; private set; } = true;

    public void ToggleDoNotShow() => DoNotShow = !DoNotShow;
}
