using System.Collections;
using App.Field.Training.Lessons;
using App.Sets;
using App.Utility;
using App.Utility.Texts;
using App.Videos;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using ServiceSdk.Localization;

namespace App.Field.Training.Footer;

/// <summary>The footer of a set's page, where the user can delete its videos and remove it from the collection.</summary>
public sealed class TrainingFooterView : Component
{
    private const int RoomForNotification = 48;

    [field: Designed] public VideoFooterItemController Videos { get; set; } = null!;
    [field: Designed] public FooterItemView SkuItem { get; set; } = null!;
    [field: Designed] public SceneObject Line { get; set; } = null!;

    private IDownloadManagementSystem downloads = null!;
    private MoskContentData? shown;
    private UiScreenType screen;
    private bool isInDigitalCollection;

    /// <summary>Raised when the last row has gone while the page is open.</summary>
    public event Action? OnFooterEmpty;

    public void InjectDependencies(IDownloadManagementSystem downloads) => this.downloads = downloads;

    /// <summary>Hides the footer if there is nothing to show.</summary>
    /// <param name="screen">The screen that contains the footer.</param>
    public void PopulateFooter(MoskContentData contentData, Sprite? boxSprite, bool isInDigitalCollection, UiScreenType screen,
        Action removeAction)
    {
        shown = contentData;
        this.isInDigitalCollection = isInDigitalCollection;
        this.screen = screen;
        ShowRows();
        SkuItem.Image.Sprite = boxSprite;
        ShowName();
        SkuItem.SetAction("delete", "MOSK_TRAINING/Remove", ColorLibrary.DarkRed, removeAction);
    }

    /// <summary>Keeps the space below the rows free in which a banner can appear.</summary>
    public void MakeRoomForNotification(bool isNeeded)
    {
        var column = Get<Column>()!;
        column.Padding = column.Padding with { Bottom = column.Padding.Top + (isNeeded ? RoomForNotification : 0) };
    }

    protected override void Created() => LocalizationManagerFacade.OnLanguageChangedEvent += OnLanguageChanged;
    protected override void Enabled() => downloads.OnVideoCollectionRemoved += OnVideosRemoved;
    protected override void Disabled() => downloads.OnVideoCollectionRemoved -= OnVideosRemoved;

    protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= OnLanguageChanged;

    private void OnLanguageChanged(Locale locale) => ShowName();

    private void OnVideosRemoved()
    {
        if (shown is not null) Run(Later());

        // The row that is pressed must not go during the press.
        IEnumerator Later()
        {
            yield return null;
            ShowRows();
            if (!Object.Active) OnFooterEmpty?.Invoke();
        }
    }

    private void ShowRows()
    {
        Videos.Object.Active = Videos.SetupVideoFooter(shown!, screen);
        SkuItem.Object.Active = isInDigitalCollection && !shown!.IsHidden;
        Line.Active = Videos.Object.Active && SkuItem.Object.Active;
        Object.Active = Videos.Object.Active || SkuItem.Object.Active;
    }

    private void ShowName()
    {
        if (shown is not null)
            SkuItem.SetTexts(shown.MoskCatalogData.LocalizationTag is { Length: > 0 } tag
                ? ("MOSK_BI/" + tag).Localize()
                : shown.ContentIdentifier, "");
    }
}

[Template]
internal static class TrainingFooterTemplate
{
    internal static TrainingFooterView Make()
    {
        var root = SceneObject.NewUi("Footer Items");
        var inset = Device.IsTablet ? 20 : 14;
        root.Add<Shape>(shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4));
        root.Add<Column>(column => (column.Padding, column.StretchesWidth) = (Padding.Sides(inset, 6), true));
        var videos = Templates.Copy<FooterItemView>(root);
        videos.Object.Name = "Videos";
        videos.Image.Tint = ColorLibrary.Blue;
        videos.Image.Rect.Fill(16, 16, 16, 16);
        var left = videos.Image.Object.Parent!.PutRing(FooterItemTemplate.Height - 16);
        var line = root.Put<SizeHints>("Line", hints => (hints.MinHeight, hints.Height) = (2, 2)).Object;
        line.Put<Shape>("Stroke", shape => shape.Tint = ColorLibrary.Silver).Rect.Fill(FooterItemTemplate.Height + 4);
        var set = Templates.Copy<FooterItemView>(root);
        set.Object.Name = "Set";
        var controller = videos.Object.Add<VideoFooterItemController>(controller =>
        {
            controller.Item = videos;
            controller.ProgressLeft = left;
        });
        return root.Add<TrainingFooterView>(footer => (footer.Videos, footer.SkuItem, footer.Line) = (controller, set, line));
    }
}
