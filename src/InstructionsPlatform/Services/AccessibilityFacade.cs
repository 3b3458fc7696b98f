using DesignSystem.Buttons;

namespace InstructionsPlatform.Services;

/// <summary>Tells of those who go through the instructions without a pointer.</summary>
public static class AccessibilityFacade
{
    public static event Action? InteractionTriggered
    {
        add => KeyboardFocus.Moved += value;
        remove => KeyboardFocus.Moved -= value;
    }
}
