/*
 * Holds developer switches in memory only: the controller is given a persistence that stores
 * nothing, so Load finds no object and replaces the current one with a fresh instance whose
 * switches are off.
 */
namespace InstructionsPlatform.Settings;

/// <summary>Switches for developers. They are reset when the instructions are closed.</summary>
public sealed class DebugSettings
{
    public bool skipFullscreenEop;
    public bool skipTransitions;
    public bool showSubBuildIcons;
    public bool skipConfetti;
    public bool disableVibration;
    public bool disableOdr;
    public string currentStepId = "";
}

public sealed class DebugSettingsController()
    : SettingsController<DebugSettings>(PersistenceFactory.CreateNoPersistence(), static () => new())
{
    public const string SettingsKey = "DebugSettings";

    protected override string PersistenceKey => SettingsKey;
}
