using DesignSystem.Buttons;

namespace InstructionsPlatform.Services;

/// <summary>Reports when the user navigates the instructions by keyboard.</summary>
public static class AccessibilityFacade
{
    public static event Action? InteractionTriggered
    {
        add => KeyboardFocus.Moved += value;
        remove => KeyboardFocus.Moved -= value;
    }
}
