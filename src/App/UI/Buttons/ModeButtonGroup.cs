using Engine.Motion;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>Buttons that come out when they are wanted. How they do it is the animator's affair; it follows the flag "IsOn".</summary>
public sealed class ModeButtonGroup : Component
{
    private const string IsOn = "IsOn";

    private bool isOn;

    [field: Designed] public StateAnimator ButtonGroupAnimator { get; set; } = null!;

    public void TurnOn() => Set(true);
    public void TurnOff() => Set(false);
    public void Toggle() => Set(!isOn);

    protected override void Enabled() => TurnOff();

    private void Set(bool on)
    {
        isOn = on;
        ButtonGroupAnimator.SetFlag(IsOn, on);
    }
}
