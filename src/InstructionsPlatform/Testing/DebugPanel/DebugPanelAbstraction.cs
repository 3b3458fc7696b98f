/*
 * Holds the state behind the debug panel: named values, warnings, the current step and two running
 * texts, which writers add to and pages such as LogPage read back. Debug switches are not kept
 * here but read and written in the settings model, through Flag.
 */
using InstructionsPlatform.Agents;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.Testing.DebugPanel;

/// <summary>The data of the panel, which its pages read while they are open.</summary>
public sealed class DebugPanelAbstraction(DebugSettingsController settings) : Abstraction
{
    private const int LongestLog = 10_000;

    public OrderedDictionary<string, object?> Values { get; } = [];
    public List<KeshWarning> Warnings { get; } = [];
    public List<string> StickerSheetIds { get; } = [];
    public BiStep? Step { get; set; }

    /// <summary>The tracked events, the newest one at the end.</summary>
    public string Tracked { get; private set; } = "";
    public string Log { get; private set; } = "";

    public bool IsDebugFeatureOn(DebugFeature feature) => Flag(feature);

    public void SaveDebugFeatureSettings(DebugFeature feature, bool on)
    {
        // Writes through the returned reference into the settings model, so it has to come before
        // Save.
        Flag(feature) = on;
        settings.Save();
    }

    public string TextOf(string name) => Values.TryGetValue(name, out var value) ? $"{value}" : "";
    public void AddToLog(string text) => Log = Newest(Log, text);
    public void AddTracked(string text) => Tracked = Newest(Tracked, text);

    private static string Newest(string before, string added)
    {
        // The closing line break ensures that the search below finds one. With 10,030 characters
        // it starts at index 30 and cuts at the first break from there, so the text doesn't begin
        // in mid-line.
        var all = before + added + "\n";
        return all.Length > LongestLog ? all[all.IndexOf('\n', all.Length - LongestLog).. ].TrimStart('\n') : all;
    }

    /// <summary>
    /// Returning a reference lets one switch serve reading and writing; a feature without a case
    /// throws.
    /// </summary>
    private ref bool Flag(DebugFeature feature)
    {
        switch (feature)
        {
            case DebugFeature.SkipFullscreenEop: return ref settings.DataModel.skipFullscreenEop;
            case DebugFeature.SkipTransitions: return ref settings.DataModel.skipTransitions;
            case DebugFeature.SkipConfetti: return ref settings.DataModel.skipConfetti;
            case DebugFeature.DisableOdr: return ref settings.DataModel.disableOdr;
            default: throw new ArgumentOutOfRangeException(nameof(feature), feature, null);
        }
    }
}
