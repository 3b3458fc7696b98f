using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Objects;

namespace App.UI.Popups.Content;

/// <summary>Asks whether to download a set's videos as well, and shows their number and size.</summary>
public sealed class PopupDownloadVideosView : Component
{
    private PopupCheckBox box = null!;
    private Label stats = null!;
    private PopupDownloadVideosData data = null!;

    public static PopupDownloadVideosView Put(SceneObject parent) => Lifecycle.Build(() =>
    {
        var box = PopupCheckBox.Put(parent, "DownloadVideos", "MOSK_TRAINING/Download Play Videos");
        box.Show(isTicked: true);
        var view = box.Row.Add<PopupDownloadVideosView>();
        view.box = box;
        view.stats = box.Row.PutLabel("Stats", "", 18);
        (view.stats.Tint, view.stats.Wraps, view.stats.Object.Active) = (ColorLibrary.Grey, false, false);
        return view;
    });

    public void Setup(PopupDownloadVideosData data, IVideoSizes? videoSizes)
    {
        this.data = data;
        box.Show(data.DownloadVideos);
        box.Button.Clicked += CheckmarkClicked;
        if (videoSizes is not null) FetchStats(data.SKU, videoSizes);
    }

    public void CheckmarkClicked()
    {
        data.ToggleDownload();
        box.Show(data.DownloadVideos);
    }

    private void FetchStats(string sku, IVideoSizes videoSizes) => videoSizes.GetDownloadSize(sku, size =>
    {
        if (!this.Exists()) return; // the popup was closed during the request
        stats.Text = "MOSK_TRAINING/Videos Size".LocalizeAndReplacePlaceholders($"{videoSizes.VideoCollection(sku).Count}",
            size.LocalizeNumber());
        stats.Object.Active = true;
    });
}
