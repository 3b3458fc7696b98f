using Engine.Content;
using Engine.Objects;
using Engine.Pictures;
using static App.UI.Buttons.ButtonIcon;

namespace App.UI.Buttons;

[Template]
public sealed class ButtonIconProvider(IReadOnlyList<ButtonIcon> iconSprites)
{
    public ButtonIcon GetIconSprite(ButtonIconType iconType) => iconSprites.First(icon => icon.IconType == iconType);

    private static ButtonIconProvider Make() => new(
    [
        new(ButtonIconType.Checkmark, Packaged.Load<Sprite>("icons/check")!),
        new(ButtonIconType.Link, Packaged.Load<Sprite>("icons/link")!),
    ]);
}
