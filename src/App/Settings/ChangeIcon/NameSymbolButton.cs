using System.Numerics;
using App.UI.Buttons;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace App.Settings.ChangeIcon;

[Template]
public sealed class NameSymbolButton : Component
{
    [Designed] public Button button = null!;
    [Designed] public Picture image = null!;

    public void Init(Action<string> onClick, string key, Sprite? icon)
    {
        button.Clicked += () => onClick(key);
        image.Sprite = icon;
    }

    public void Emphasize(float size, Color tint) => (image.Rect.LocalScale, image.Tint) = (new(size, size, 1), tint);

    private static NameSymbolButton Make()
    {
        var size = Device.IsTablet ? 146 : 78;
        var made = SceneObject.NewUi(nameof(NameSymbolButton));
        made.Rect.ExtraSize = new(size * 1.6f);
        made.Add<Shape>(shape => shape.Tint = ColorLibrary.Transparent);
        var image = made.Put<Picture>("Symbol", picture => picture.CatchesTouches = false);
        image.Rect.Pin(new(0.5f), Vector2.Zero, new(size));
        var button = made.Add<Button>();
        made.Add<PressShrink>();
        made.Add<ButtonAudio>();
        return made.Add<NameSymbolButton>(symbol => (symbol.button, symbol.image) = (button, image));
    }
}
