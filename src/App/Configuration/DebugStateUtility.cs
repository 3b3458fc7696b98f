using Engine;

namespace App.Configuration;

/// <summary>Switches for developers. They are not saved.</summary>
public sealed class DebugStateUtility
{
    public enum FeatureFlipType
    {
        ADD_SETS_DEBUG_BUTTON_ENABLED = 0,
        USE_FAKE_TOVAN = 1,
        DISABLE_GATING = 2,
        SHOW_PLAY_ANYWHERE = 3,
        FORCE_FIRMWARE_UPDATE = 4,
        INCLUDE_ERRORS_IN_LOG = 5,
        INCLUDE_WARNINGS_IN_LOG = 6,
        INCLUDE_INFO_IN_LOG = 7,
        AUTO_SCROLL_LOG = 8,
        SHOW_TRAINING_LAUNCHER = 9,
        SHOW_SYNC_DATA = 10,
    }

    /// <summary>What the developers' menu can do at once.</summary>
    public enum DebugActionType
    {
        CLEAR_USER_DATA = 0,
        CLEAR_LOG = 1,
        THROW_EXCEPTION = 2,
        TRIGGER_DEEP_LINK = 3,
        CLEAR_ONLINE_USER_DATA = 4,
        OPEN_ZORV = 5,
    }

    private static readonly int[] defaultStates = [0, 0, 0, 0, 0, 1, 1, 1, 1, 0, 0];
    private static DebugStateUtility? instance;
    private readonly int[] states = [.. defaultStates];

    static DebugStateUtility() => StaticState.Cleared += static () => instance = null;

    private DebugStateUtility()
    {
    }

    public static DebugStateUtility GetInstance() => instance ??= new();

    /// <summary>Returns the switch's state; 0 means off.</summary>
    public int GetState(FeatureFlipType type) => states[(int)type];
    public void SetState(FeatureFlipType type, int value) => states[(int)type] = value;
    public void Toggle(FeatureFlipType type) => states[(int)type] = states[(int)type] == 0 ? 1 : 0;
    public void Reset() => defaultStates.CopyTo(states, 0);
}
