/*
 * Holds what the panel displays: named values, warnings, sticker sheets, the current step and two
 * texts that grow by appending. The control writes to it and the pages read it when they refresh,
 * so nothing here raises change events. Debug switches and the step id live in the shared settings
 * model instead, and Flag maps each feature to its field there.
 */
using System.Runtime.InteropServices;
using System.Text.RegularExpressions;
using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.DeveloperTools.DebugPanel;

/// <summary>The data of the panel, which its pages read while they are open.</summary>
public sealed partial class DebugPanelAbstraction(DebugSettingsController settings) : Abstraction
{
    /// <summary>
    /// Limit in characters, applied to Tracked and to Log separately.
    /// </summary>
    private const int LongestLog = 10_000;

    private readonly Dictionary<DebugFeature, bool> unknownFeatures = [];
    private readonly Lock gate = new();

    public OrderedDictionary<string, object?> Values { get; } = [];
    public List<KeshWarning> Warnings { get; } = [];
    public List<string> StickerSheetIds { get; } = [];
    public BiStep? Step
    {
        get;
        // The id is copied to the settings model, with an empty text for no step. Save is not
        // called here.
        set
        {
            field = value;
            settings.DataModel.currentStepId = value?.Id ?? "";
        }
    }

    public string CurrentStepId => settings.DataModel.currentStepId;

    /// <summary>The tracked events, the newest one at the end.</summary>
    public string Tracked { get; private set; } = "";
    public string Log { get; private set; } = "";

    public bool IsDebugFeatureOn(DebugFeature feature) => Flag(feature);

    public void SaveDebugFeatureSettings(DebugFeature feature, bool on)
    {
        // Flag returns a reference, so this assignment writes straight into the settings field or
        // the dictionary entry.
        Flag(feature) = on;
        if (Enum.IsDefined(feature)) settings.Save();
        else
            ZEKOLogger.LogError(ZORVPlatformLogCategories.DebugUI,
                $"Trying to set {feature} debug setting to {on}, but it is unhandled!");
    }

    public string TextOf(string name) => Values.TryGetValue(name, out var value) ? $"{value}" : "";
    public void AddTracked(string text) => Tracked = Newest(Tracked, text);

    /// <summary>Can be called from any thread.</summary>
    public void AddToLog(string text)
    {
        // Appending reads the old text and replaces it, so without the lock two threads could lose
        // a line. Tags are removed first: "<b>Hi</b>" is kept as "Hi".
        lock (gate) Log = Newest(Log, Tags().Replace(text, ""));
    }

    private static string Newest(string before, string added)
    {
        // The added line break also guarantees that the search below finds one. With 10,050
        // characters the search starts at 50; if the next break is at 80, the text begins at 81,
        // so no line is cut in half.
        var all = before + added + "\n";
        return all.Length > LongestLog ? all[all.IndexOf('\n', all.Length - LongestLog)..].TrimStart('\n') : all;
    }

    private ref bool Flag(DebugFeature feature)
    {
        switch (feature)
        {
            case DebugFeature.SkipFullscreenEop: return ref settings.DataModel.skipFullscreenEop;
            case DebugFeature.SkipTransitions: return ref settings.DataModel.skipTransitions;
            case DebugFeature.ShowSubBuildIcons: return ref settings.DataModel.showSubBuildIcons;
            case DebugFeature.SkipConfetti: return ref settings.DataModel.skipConfetti;
            case DebugFeature.DisableVibrations: return ref settings.DataModel.disableVibration;
            case DebugFeature.DisableOdr: return ref settings.DataModel.disableOdr;
            // Features without a field are kept in memory only, starting as false. The reference
            // is valid only until the dictionary changes, so use it at once.
            default: return ref CollectionsMarshal.GetValueRefOrAddDefault(unknownFeatures, feature, out _);
        }
    }

    [GeneratedRegex("<.*?>")]
    private static partial Regex Tags();
}
