using App.Sets;
using App.UI.Navigation;
using App.Utility;
using App.Training.Lessons;
using App.ZEKORootFacades;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using ServiceSdk.Localization;

namespace App.Training.Footer;

/// <summary>The footer of a set's page, where the user can delete its videos and remove it from the collection.</summary>
public sealed class TrainingFooterView : Component
{
    [field: Designed] public VideoFooterItemController Videos { get; set; } = null!;
    [field: Designed] public FooterItemView SkuItem { get; set; } = null!;
    [field: Designed] public SceneObject Line { get; set; } = null!;

    private MoskContentData? shown;

    /// <summary>Hides the footer if there is nothing to show.</summary>
    /// <param name="screen">The screen that contains the footer.</param>
    public void PopulateFooter(MoskContentData contentData, Sprite? boxSprite, bool isInDigitalCollection, UiScreenType screen,
        Action removeAction)
    {
        shown = contentData;
        Videos.Object.Active = Videos.SetupVideoFooter(contentData, screen);
        SkuItem.Object.Active = isInDigitalCollection && !contentData.IsHidden;
        Line.Active = Videos.Object.Active && SkuItem.Object.Active;
        Object.Active = Videos.Object.Active || SkuItem.Object.Active;
        SkuItem.Image.Sprite = boxSprite;
        ShowName();
        SkuItem.SetAction("delete", "MOSK_TRAINING/Remove", ColorLibrary.DarkRed, removeAction);
    }

    protected override void Created() => LocalizationManagerFacade.OnLanguageChangedEvent += OnLanguageChanged;

    protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= OnLanguageChanged;

    private void OnLanguageChanged(Locale locale) => ShowName();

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
