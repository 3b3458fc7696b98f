using App.UI.Buttons;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.Notifications;

/// <summary>The common look of all banners: a dark card at the top of the screen with an icon and a short text.</summary>
internal static class NotificationBanner
{
    public const int Height = 64;
    private const int Corner = 20, Shadow = 4, IconSize = 32;
    public const double SecondsToRead = 5;

    /// <summary>The scale at which banners are drawn where there is little room.</summary>
    public const float SmallestScale = 0.7f;

    private static float Edge => Device.IsTablet ? 24 : 16;

    /// <summary>A banner as wide as its text, which hides by itself. <paramref name="terms"/> are its fixed texts, one per line.</summary>
    public static T Make<T>(string name, string icon, params string[] terms) where T : NotificationBehaviour, new()
    {
        var banner = SceneObject.NewUi(name);
        banner.Add<Shape>(shape =>
        {
            shape.Corners = Corner;
            shape.Tint = ColorLibrary.DarkBlue;
            shape.Shadow = Shadow;
            shape.ShadowColor = ColorLibrary.Night.WithOpacity(0.3f);
        });
        var texts = PutLine(banner, out var iconHolder);
        iconHolder.PutIcon(icon);
        foreach (var term in terms) texts.PutBannerText(term);
        var made = banner.AddBehaviour<T>();
        made.Duration = SecondsToRead;
        return made;
    }

    /// <summary>Adds an icon and beside it a column for texts, which is returned.</summary>
    public static SceneObject PutLine(SceneObject banner, out SceneObject iconHolder)
    {
        banner.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (new(20, 8, 24, 8), 12, Align.Left));
        banner.Add<FitContent>(fit => (fit.Width, fit.Height) = (Fit.Preferred, Fit.Preferred));
        banner.Add<SizeHints>(hints => hints.MinHeight = Height);
        iconHolder = banner.Put<SizeHints>("Icon", hints =>
        {
            hints.MinWidth = IconSize;
            hints.Width = IconSize;
            hints.Height = IconSize;
        }).Object;
        return banner.Put<Column>("Texts").Object;
    }

    public static Picture PutIcon(this SceneObject holder, string icon)
    {
        var picture = holder.Put<Picture>("Picture", picture => picture.Sprite = Packaged.Load<Sprite>("icons/" + icon));
        picture.Rect.Fill();
        return picture;
    }

    /// <summary>Adds a line of text: the first is bold, further ones are smaller.</summary>
    public static Localize PutBannerText(this SceneObject texts, string term)
    {
        var isFirst = texts.ChildCount == 0;
        var text = texts.PutText("Text", term, isFirst ? 20 : 18, isFirst ? 700 : 500);
        (text.Tint, text.Wraps) = (ColorLibrary.White, false);
        return text.Get<Localize>()!;
    }

    /// <summary>Makes the whole banner a button that slides in from above the screen.</summary>
    public static T AddBehaviour<T>(this SceneObject banner) where T : NotificationBehaviour, new()
    {
        var body = banner.Add<Button>();
        banner.Add<PressShrink>();
        banner.Add<ButtonAudio>();
        body.WidenTouch(new(Height), SmallestScale);
        return banner.Add<T>(behaviour =>
        {
            (behaviour.NotificationBody, behaviour.Content) = (body, banner.Rect);
            behaviour.Min = behaviour.Max = behaviour.Pivot = new(0.5f, 1);
            // Banners with two lines are higher, so they start further up.
            (behaviour.Start, behaviour.End) = (2 * Height, -Edge);
        });
    }
}
