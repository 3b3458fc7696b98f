using System.Numerics;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Bars;
using App.UI.Texts;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Home;

[Template("Bars/MainNavigationBar", Label = NavigationView.NavigationBarTemplateLabel)]
internal static class TabBar
{
    private const int Inset = 8;

    /// <summary>The background of the open tab.</summary>
    private static readonly Sprite open = Sprite.FromSvg("""
        <svg xmlns="http://www.w3.org/2000/svg" width="40" height="40" viewBox="0 0 40 40">
            <rect width="40" height="40" rx="16" fill="#B9DDF4"/>
        </svg>
        """, new(16, 16, 16, 16))!;
    private static readonly Sprite closed =
        Sprite.FromSvg("""<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8" viewBox="0 0 8 8"/>""")!;

    internal static NavigationBarHub Make()
    {
        var (bar, card) = BarCard.New(nameof(NavigationBarHub), 0.5f, Device.IsTablet ? 412 : 352);
        var tabs = new List<ButtonSpriteStateSwitcher>
        {
            PutTab(card, 0, "Play", "play", "MOSK_UI/Tab Play"),
            PutTab(card, 1, "Home", "home", "MOSK_UI/Tab Home"),
            PutTab(card, 2, "Community", "people", "MOSK_UI/Tab Community"),
        };
        var mark = card.Object.Put<Picture>("ActiveGameMode", picture => picture.Sprite = Packaged.Load<Sprite>("icons/game-mode-mark"));
        mark.Rect.Pin(new(0, 1), Device.IsTablet ? new(85, -7) : new(70, -4), new(26));
        mark.CatchesTouches = false;
        return bar.Add<NavigationBarHub>(hub =>
        {
            hub.BarType = UiNavigationBarType.MainNavigationBar;
            hub.TransitionInType = TransitionConfigType.NavigationBarIn;
            hub.TransitionOutType = TransitionConfigType.NavigationBarOut;
            hub.PlayCenterButton = tabs[0].ButtonComponent;
            hub.FieldButton = tabs[1].ButtonComponent;
            hub.CommunityButton = tabs[2].ButtonComponent;
            (hub.SpriteStateSwitchers, hub.PlayCenterActiveGameMode) = (tabs, mark.Object);
        });
    }

    /// <summary>A tab whose touch area reaches from edge to edge of the card.</summary>
    private static ButtonSpriteStateSwitcher PutTab(Shape card, int place, string name, string icon, string term)
    {
        var width = (card.Rect.Width - 2 * Inset) / 3;
        var tab = card.Object.Put<Shape>(name, shape => shape.Tint = Color.Clear).Object;
        tab.Rect.Pin(Vector2.Zero, new(Inset + place * width, 0), new(width, card.Rect.Height));
        var ground = tab.Put<Picture>("Ground", picture => picture.Style = PictureStyle.Sliced);
        ground.Rect.Fill(0, Inset, 0, Inset);

        var content = BarCard.PutContent(tab, Inset);
        BarCard.PutIcon(content, icon).Rect.Pin(new(0.5f, 1), new(0, Device.IsTablet ? -5 : -1), new(BarCard.IconSize));
        var text = content.PutText("Text", term, 16, 700);
        (text.Align, text.Wraps, text.SmallestSize) = (TextAlign.Centre, false, 13);
        text.Rect.Pin(new(0.5f, 0), new(0, Device.IsTablet ? 4 : 2), new(width - 12, 20));

        var button = tab.Add<Button>(button => button.Content = content);
        tab.Add<ButtonAudio>().Type = ButtonAudio.AudioType.NavigationButton;
        var animation = tab.Add<NavigationButtonAnimation>();
        return tab.Add<ButtonSpriteStateSwitcher>(switcher =>
        {
            (switcher.ActiveSprite, switcher.InactiveSprite, switcher.Image) = (open, closed, ground);
            (switcher.ButtonComponent, switcher.ButtonAnimation) = (button, animation);
        });
    }
}
