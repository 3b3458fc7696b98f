using App.Figures.Connecting;
using App.Figures.Pictures;
using App.Settings.ChangeIcon;
using App.Toys;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.UI.Tweeners;
using App.Utility;
using App.Utility.Texts;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Foundation.Logging;
using ServiceSdk.Localization;

namespace App.Settings;

/// <summary>The colour of a battery whose charge is at most the threshold.</summary>
public readonly record struct BatteryLevel(float ThresholdPercentage, Color Color);

/// <summary>A figure's panel in the menu, with its battery, volume and sign. An empty panel offers to connect a figure.</summary>
public sealed class PeltoPanel : Component
{
    private const float Faded = 0.3f, DoubleTap = 0.5f;

    /// <summary>Positions of the slider.</summary>
    private enum VolumeStep { Off, Low, Medium, High, Maximum }

    private readonly IMoskLogger logger = new MoskLogger<PeltoPanel>();

    /// <summary>
    /// Shared by both buttons: after a tap on one the other takes its place, and must not receive the second tap of a double tap.
    /// </summary>
    private readonly ButtonClickRateLimiter taps = new(button: null, DoubleTap);
    private IConnectionStateManager connectionStateManager = null!;
    private IFigureModelManager figureModelManager = null!;
    private INavigationController navigationController = null!;
    private (string Id, FigureType Type) connectedDevice = ("", FigureType.Unknown);

    [Designed] public SceneObject _connectedState = null!, _disconnectedState = null!;
    [Designed] public UiGroup _controlContentsGroup = null!;
    [Designed] public Label figureName = null!, _percentageLabel = null!;

    /// <summary>Its width shows the battery's charge.</summary>
    [Designed] public Shape _batteryIndicator = null!;
    [Designed] public FigureImageSelector figureImageSelector = null!;
    [Designed] public FigureCustomIcon figureCustomIcon = null!;
    [Designed] public Button changeDeviceIconButton = null!, connectButton = null!, disconnectButton = null!;
    [Designed] public Slider _volumeSlider = null!;
    [Designed] public ContentChange contentChange = null!;

    /// <summary>In descending order: the last matching level applies.</summary>
    [Designed]
    public BatteryLevel[] _batteryLevels = [new(100, ColorLibrary.Green), new(50, ColorLibrary.Progress),
        new(20, ColorLibrary.Red)];

    /// <summary>The figure's volume for each step of the slider.</summary>
    [Designed] public int[] _volumeLevels = [0, 50, 75, 90, 100];

    public UiScreenType ReturnScreen { get; set; }
    public SceneObject? PeltoAndSettings { get; set; }
    public bool HasConnectedDevice => connectedDevice.Id.Length > 0;
    public string GetDeviceId => connectedDevice.Id;

    private IFigureModel? Figure => figureModelManager.FigureModels.FirstOrDefault(figure => IsHeld(figure.DeviceID));

    public void InjectDependencies(IConnectionStateManager connectionStateManager, IFigureModelManager figureModelManager,
        INavigationController navigationController)
    {
        this.connectionStateManager = connectionStateManager;
        this.figureModelManager = figureModelManager;
        this.navigationController = navigationController;
        figureModelManager.BatterySubscription.Subscribe(BatterySubscriber);
        figureModelManager.NameSubscription.Subscribe(NameSubscriber);
        figureModelManager.OutfitSubscription.Subscribe(OutfitSubscriber);
        figureModelManager.VolumeSubscription.Subscribe(VolumeSubscriber);
    }

    public void SetDeviceConnected(string deviceId, FigureType figureType)
    {
        if (HasConnectedDevice) return;
        connectedDevice = (deviceId, figureType);
        UpdateFigureName();
        // The figure reported its costume before it was assigned to this panel.
        OutfitSubscriber(deviceId, Figure?.TryGet<OutfitValue>(out var outfit) == true ? outfit : OutfitValue.NoOutfit);
        contentChange.Play(UpdateView);
    }

    public void SetDeviceDisconnected(string deviceId)
    {
        logger.Info($"PeltoPanel: Must disconnect {deviceId}, I have key {connectedDevice.Id}");
        if (!IsHeld(deviceId)) return;
        connectedDevice = ("", FigureType.Unknown);
        contentChange.Play(UpdateView);
    }

    public void UpdateFigureName()
    {
        if (!HasConnectedDevice) return;
        figureName.Text = FigureLabelGetter.GetFigureLabels(connectedDevice.Type).Name.Localize();
        figureName.Rect.ParentRect!.LayoutNow();
    }

    public void UpdateViewOnConnected() => ShowFace(isConnected: true);

    public void UpdateViewOnDisconnected()
    {
        _volumeSlider.SetSilently(0);
        ShowFace(isConnected: false);
    }

    public void Disconnect()
    {
        connectionStateManager.DisconnectAllDevices();
        SetDeviceDisconnected(connectedDevice.Id);
    }

    public void NavigateToDeviceRoster() =>
        navigationController.RequestChangeScreen(UiScreenType.DeviceRoster, new ScreenParameterDevicePairing
        {
            ReturnScreenType = ReturnScreen, PreviousScreenType = UiScreenType.PeltoAndSettings, PreviousScreen = PeltoAndSettings,
        });

    public void NavigateToChangeDeviceIcon() => navigationController.RequestChangeScreen(UiScreenType.ChangeDeviceIcon,
        TransitionConfigType.None, TransitionConfigType.PeltoMenuChangeNameIn, new ScreenParameterChangeDeviceIcon(connectedDevice.Id));

    public void OnVolumeSliderReleased() => Figure?.SetSpeakerVolume(_volumeLevels[(int)_volumeSlider.Value]);

    public void BatterySubscriber(string deviceId, DeviceBatteryLevel level)
    {
        if (!IsHeld(deviceId)) return;
        _batteryIndicator.Rect.AnchorHigh = new(level.BatteryPercentage / 100f, 1);
        foreach (var (threshold, color) in _batteryLevels)
            if (threshold >= level.BatteryPercentage) _batteryIndicator.Tint = color;
        _percentageLabel.ShowComposed(() => LocalizationManagerFacade.CurrentLocale.WritePercent(level.BatteryPercentage));
    }

    public void NameSubscriber(string deviceId, DeviceName name)
    {
        if (!IsHeld(deviceId)) return;
        logger.Info($"NameSubscriber called with {deviceId} - connected id: {connectedDevice.Id} and name {name.Name}");
        figureCustomIcon.UpdateFigureCustomIcon(name.Name);
    }

    public void OutfitSubscriber(string deviceId, OutfitValue outfit)
    {
        if (IsHeld(deviceId)) figureImageSelector.SetFigureSprite(outfit, connectedDevice.Type);
    }

    public void VolumeSubscriber(string deviceId, DeviceVolumeLevel level)
    {
        if (!IsHeld(deviceId) || level.Volume == _volumeLevels[(int)_volumeSlider.Value]) return;
        _volumeSlider.SetSilently((int)(level.Volume switch
        {
            > 90 => VolumeStep.Maximum,
            > 75 => VolumeStep.High,
            > 50 => VolumeStep.Medium,
            > 0 => VolumeStep.Low,
            _ => VolumeStep.Off,
        }));
    }

    protected override void Created()
    {
        connectButton.Clicked += () => Once(NavigateToDeviceRoster);
        changeDeviceIconButton.Clicked += NavigateToChangeDeviceIcon;
        disconnectButton.Clicked += () => Once(Disconnect);
        _volumeSlider.Released += OnVolumeSliderReleased;
        LocalizationManagerFacade.OnLanguageChangedEvent += OnLanguageChanged;
        if (!HasConnectedDevice) UpdateViewOnDisconnected();
    }

    protected override void Destroyed()
    {
        LocalizationManagerFacade.OnLanguageChangedEvent -= OnLanguageChanged;
        figureModelManager.BatterySubscription.Unsubscribe(BatterySubscriber);
        figureModelManager.NameSubscription.Unsubscribe(NameSubscriber);
        figureModelManager.OutfitSubscription.Unsubscribe(OutfitSubscriber);
        figureModelManager.VolumeSubscription.Unsubscribe(VolumeSubscriber);
    }

    private void Once(Action action)
    {
        if (taps.RegisterClick()) action();
    }

    private void OnLanguageChanged(Locale locale) => UpdateFigureName();
    private bool IsHeld(string deviceId) => HasConnectedDevice && deviceId == connectedDevice.Id;

    private void UpdateView()
    {
        if (HasConnectedDevice) UpdateViewOnConnected();
        else UpdateViewOnDisconnected();
    }

    private void ShowFace(bool isConnected)
    {
        (_connectedState.Active, _disconnectedState.Active) = (isConnected, !isConnected);
        (_controlContentsGroup.Opacity, _controlContentsGroup.Usable) = (isConnected ? 1 : Faded, isConnected);
        // Nothing of the previous figure may stay visible.
        foreach (var value in (SceneObject[])[_volumeSlider.Knob!, _volumeSlider.Fill!, _batteryIndicator.Object, _percentageLabel.Object])
            value.Active = isConnected;
    }
}
