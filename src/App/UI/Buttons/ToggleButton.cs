using App.Utility;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.Buttons;

/// <summary>A button that shows one of two pictures. A click changes the picture only if the button's action does so.</summary>
public sealed class ToggleButton : Component
{
    [field: Designed] public Button Button { get; set; } = null!;
    [field: Designed] public Picture Sprite { get; set; } = null!;
    [field: Designed] public Sprite? ToggledSprite { get; set; }
    [field: Designed] public Sprite? UntoggledSprite { get; set; }

    public bool IsToggled { get; private set; }

    public void Toggle() => SetToggle(!IsToggled);

    public void SetToggle(bool isToggled)
    {
        Sprite.Sprite = isToggled ? ToggledSprite : UntoggledSprite;
        IsToggled = isToggled;
    }

    /// <summary>A button that is not interactable is shown as disabled.</summary>
    public void SetInteractable(bool isInteractable) => Button.Usable = isInteractable;

    /// <summary>A button that is not enabled looks unchanged, but does nothing.</summary>
    public void SetEnabled(bool isEnabled) => Button.On = isEnabled;

    /// <summary>Sets the button's only action.</summary>
    public RateLimiterClickData OnClick(Action action) => Button.OnClick(action);
}
