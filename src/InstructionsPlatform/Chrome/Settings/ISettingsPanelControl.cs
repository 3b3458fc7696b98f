using InstructionsPlatform.Agents;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.Chrome.Settings;

public enum Feature { BrickPreview, Sfx, Music }

/// <summary>Switches for sounds and music. The panel asks its owner to close it and does not close itself.</summary>
public interface ISettingsPanelControl : IControl, IShowHideControl
{
    bool IsFeatureOn(Feature feature);
    void SetFeaturePanelActive(Feature feature, bool on);
}

/// <param name="FeaturePanelActiveStates">The switches to show; null shows only the one for sounds.</param>
public sealed record CreateSettingsPanelOptions(FranchiseData FranchiseData, IPlatformAppSettingsController SettingsController,
    IReadOnlyDictionary<Feature, bool>? FeaturePanelActiveStates = null);

public sealed class SettingsFeatureToggleEventArgument(Feature featureType, bool featureValue) : EventArgument
{
    public Feature FeatureType => featureType;
    public bool FeatureValue => featureValue;
}

public sealed class SettingsPanelShowEventArgument : EventArgument, IOccludesNavigation
{
    public bool PreviousOccluded => true;
    public bool NextOccluded => true;
}

public sealed class SettingsPanelHideEventArgument : EventArgument, IOccludesNavigation
{
    public bool PreviousOccluded => false;
    public bool NextOccluded => false;
}

/// <summary>The user has closed the settings panel.</summary>
public sealed class HideSettingsPanelEventArgument : EventArgument;

internal sealed class SettingsPanelAgent() : Agent<ISettingsPanelControl, CreateSettingsPanelOptions>(static (made, options) =>
    new SettingsPanelControl(made.Presentation<SettingsPanelPresentation>(), new(), made.Parent,
        made.Service<Services.IAudioManager>(), options));
