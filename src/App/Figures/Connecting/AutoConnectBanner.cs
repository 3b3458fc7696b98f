using App.UI.Notifications;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace App.Figures.Connecting;

/// <summary>Says that the app is searching for a figure; unfolded, it also shows how to wake one.</summary>
[Template("NotificationAutoConnect")]
internal static class AutoConnectBanner
{
    private const float Width = 420, ExpandedHeight = 112;
    private const int ShadowSize = 4;

    public static NotificationBehaviour Make()
    {
        var banner = SceneObject.NewUi("NotificationAutoConnect");
        var shadow = PutGround(banner, "DropShadow", ColorLibrary.Night.WithOpacity(0.3f));
        shadow.Fill(0, -ShadowSize, 0, ShadowSize);
        var background = PutGround(banner, "Background", ColorLibrary.DarkBlue).Fill();
        var text = NotificationBanner.PutLine(banner, out var icon).PutBannerText("MOSK_UI/Notification Auto Connect");
        icon.PutIcon("connect");
        banner.Get<SizeHints>()!.MinWidth = Width;

        var expanded = banner.Put<Row>("ExpandedContent", row =>
        {
            row.Padding = new(20, 4, 24, 12);
            row.Spacing = 16;
            row.Align = Align.Left;
        }).Object;
        expanded.Add<SizeHints>(hints => hints.IgnoreLayout = true);
        (expanded.Rect.AnchorLow, expanded.Rect.AnchorHigh, expanded.Rect.Pivot) = (default, new(1, 0), new(0.5f, 1));
        (expanded.Rect.ExtraSize, expanded.Rect.Position2, expanded.Rect.LocalScale) = (new(0, ExpandedHeight), default, new(0, 0, 1));
        var figure = expanded.Put<Picture>("Figure", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("figures/pelto");
            picture.KeepsAspect = true;
        });
        figure.Object.Add<SizeHints>(hints => (hints.MinWidth, hints.Width, hints.Height) = (96, 96, 96));
        var help = expanded.PutText("Help", "MOSK_UI/Notification Auto Connect Help", 18);
        help.Tint = ColorLibrary.White;

        banner.Add<NotificationResizer>(resizer =>
        {
            (resizer.NotificationBackground, resizer.NotificationDropShadow, resizer.ExpandedContent) = (background, shadow, expanded.Rect);
            (resizer.DropShadowSize, resizer.ExpandedHeightDifference) = (ShadowSize, ExpandedHeight);
        });
        var behaviour = banner.AddBehaviour<NotificationBehaviour>();
        behaviour.LocalizedTexts = [text];
        return behaviour;
    }

    private static UiRect PutGround(SceneObject banner, string name, Engine.Maths.Color color)
    {
        var ground = banner.Put<Shape>(name, shape => (shape.Corners, shape.Tint) = (20, color)).Object;
        ground.Add<SizeHints>(hints => hints.IgnoreLayout = true);
        return ground.Rect;
    }
}
