/*
 * Connects the settings switches with the stored settings, the audio manager and the owner of the
 * panel. The constructor reads the stored states, sets up the switches and a top panel with a
 * close button, and hides the panel. A click runs Toggle, which stores, shows, applies and
 * announces the new state. Closing is left to the owner: the button and the back key just send a
 * message, and the owner calls Hide.
 */
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Services;
using InstructionsPlatform.Tracking;

namespace InstructionsPlatform.Chrome.Settings;

public sealed class SettingsPanelControl : Control<SettingsPanelPresentation, Abstraction>, ISettingsPanelControl
{
    private readonly IAudioManager audioManager;
    private readonly CreateSettingsPanelOptions options;
    /// <summary>
    /// The current states. BrickPreview has no entry at first and so counts as off until its first
    /// click.
    /// </summary>
    private readonly Dictionary<Feature, bool> features;

    public SettingsPanelControl(SettingsPanelPresentation presentation, Abstraction abstraction, IMediator parent,
        IAudioManager audioManager, CreateSettingsPanelOptions options)
        : base(presentation, abstraction, parent)
    {
        (this.audioManager, this.options) = (audioManager, options);
        features = new()
        {
            [Feature.Sfx] = options.SettingsController.GetSfxStatus(),
            [Feature.Music] = options.SettingsController.GetMusicStatus(),
        };
        presentation.FeatureClicked += Toggle;
        presentation.BackKeyPressed += AskToClose;
        foreach (var (feature, on) in features) presentation.SetFeatureState(feature, on);
        // Music is hidden unless the options ask for it, so this must come before the loop over
        // them.
        presentation.SetFeaturePanelActive(Feature.Music, false);
        foreach (var (feature, active) in options.FeaturePanelActiveStates
            ?? new Dictionary<Feature, bool>()) presentation.SetFeaturePanelActive(feature, active);
        CreateChild<ITopPanelControl>(new SortOrderArgument())
            .SetButtons(new TopPanelButtonData { Customization = options.FranchiseData, OnClick = AskToClose });
        // Also notifies the parent, which therefore receives a SettingsPanelHideEventArgument
        // while this constructor is still running.
        HideImmediate();
    }

    public bool IsFeatureOn(Feature feature) => features.GetValueOrDefault(feature);
    public void SetFeaturePanelActive(Feature feature, bool on) => Presentation.SetFeaturePanelActive(feature, on);

    /// <summary>
    /// The owner is notified when the presentation reports completion, after the caller's own
    /// callback.
    /// </summary>
    public void Show(Action? onComplete = null) => Presentation.Show(() => Tell(onComplete, new SettingsPanelShowEventArgument()));
    public void Hide(Action? onComplete = null) => Presentation.Hide(() => Tell(onComplete, new SettingsPanelHideEventArgument()));

    public void ShowImmediate(Action? onComplete = null)
    {
        Presentation.ShowImmediate();
        Tell(onComplete, new SettingsPanelShowEventArgument());
    }

    public void HideImmediate(Action? onComplete = null)
    {
        Presentation.HideImmediate();
        Tell(onComplete, new SettingsPanelHideEventArgument());
    }

    private void AskToClose() => Notify(new HideSettingsPanelEventArgument());

    private void Tell(Action? onComplete, EventArgument message)
    {
        onComplete?.Invoke();
        Notify(message);
    }

    private void Toggle(Feature feature)
    {
        // Sounds and music are also written to the stored settings below; BrickPreview is kept
        // just in this dictionary and reaches others through the message.
        var on = features[feature] = !IsFeatureOn(feature);
        if (feature == Feature.Sfx) options.SettingsController.SetSfxStatus(on);
        if (feature == Feature.Music) options.SettingsController.SetMusicStatus(on);
        options.SettingsController.Save();
        Presentation.SetFeatureState(feature, on);
        audioManager.PlaySfx(on ? "SettingsPanel.toggleOnSoundClip" : "SettingsPanel.toggleOffSoundClip");
        if (feature == Feature.Sfx) audioManager.SetSfxEnabled(on);
        if (feature == Feature.Music) audioManager.SetMusicEnabled(on);
        Notify(new SettingsFeatureToggleEventArgument(feature, on));
        Notify(TrackingEventFactory.SettingToggled(feature switch
        {
            Feature.BrickPreview => TrackingEventConstants.CUSTOM_TOGGLE_EOP_BIGSCREEN,
            Feature.Sfx => TrackingEventConstants.CUSTOM_TOGGLE_SOUND_EFFECT,
            _ => TrackingEventConstants.CUSTOM_TOGGLE_MUSIC,
        }, on));
    }
}
