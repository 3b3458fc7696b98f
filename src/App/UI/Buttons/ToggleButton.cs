using App.Utility;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.Buttons;

/// <summary>A button that shows one of two pictures. Whether a click changes it is up to its action.</summary>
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

    /// <summary>Not interactable it looks so.</summary>
    public void SetInteractable(bool isInteractable) => Button.Usable = isInteractable;

    /// <summary>Not enabled it looks as ever, but does nothing.</summary>
    public void SetEnabled(bool isEnabled) => Button.On = isEnabled;

    /// <summary>The one action of the button.</summary>
    public RateLimiterClickData OnClick(Action action) => Button.OnClick(action);
}
