using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.Buttons;

/// <summary>Shows whether the button's tab is the open one.</summary>
public sealed class ButtonSpriteStateSwitcher : Component
{
    [field: Designed] public Sprite? ActiveSprite { get; set; }
    [field: Designed] public Sprite? InactiveSprite { get; set; }
    [field: Designed] public Picture Image { get; set; } = null!;
    [field: Designed] public Button ButtonComponent { get; set; } = null!;
    [field: Designed] public NavigationButtonAnimation ButtonAnimation { get; set; } = null!;

    public void SetActiveSprite()
    {
        ButtonAnimation.Active();
        SetSprite(ActiveSprite);
    }

    public void SetInactiveSprite()
    {
        ButtonAnimation.Inactive();
        SetSprite(InactiveSprite);
    }

    public void SetSprite(Sprite? sprite) => Image.Sprite = sprite;
}
