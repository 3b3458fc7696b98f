using App.Figures.Pictures;
using App.Toys;
using App.UI.Texts;
using App.Utility;
using DeviceSdk.Devices;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;

namespace App.Figures.Connecting.Screens.Cards;

/// <summary>The card of a figure that can be connected by a tap anywhere on it, or that is connected.</summary>
public class DeviceConnectionCardView : Component
{
    [Designed] public Shape background = null!;
    [Designed] public SceneObject shadowReady = null!, shadowConnected = null!;
    [Designed] public Label titleTMP = null!;
    [Designed] public Localize text = null!;
    [Designed] public FigureImageSelector figureImageSelector = null!;
    [Designed] public SceneObject profileFrame = null!;
    [Designed] public FigureCustomIcon? figureCustomIcon;
    [Designed] public DeviceConnectionStatusIndicator deviceConnectionStatusIndicator = null!;
    [Designed] public Color connectedColor = ColorLibrary.PaleGreen;
    [Designed] public Button button = null!;

    public bool IsConnected { get; private set; }
    public bool IsConnecting { get; private set; }

    /// <summary>Whether the figure is connected already, but its friend is missing.</summary>
    public bool IsWaiting { get; private set; }
    public IZEKODevice Device { get; private set; } = null!;

    /// <summary>Whether this card is highlighted as the one to tap next. At most one card is.</summary>
    public bool IsNextStep { set => button.Look = value ? ButtonLook.Main : ButtonLook.Second; }

    protected virtual string ConnectLocalizationKey => "MOSK_UI/Ready To Connect";

    public virtual void SetupView(IZEKODevice device)
    {
        Device = device;
        titleTMP.ShowComposed(() =>
            FormatTitle(FigureConstants.GetFigureConstants(device.SystemDeviceNumber).FigureLabels.Name.Localize()));
        figureImageSelector.SetFigureSprite(OutfitValue.NormalOutfit, device.GetFigureType());
        if (figureCustomIcon is not null)
        {
            figureCustomIcon.UpdateFigureCustomIcon(device.DeviceName);
            device.OnNameUpdated += NameUpdated;
        }
        SetReady();
    }

    public void AddOnClickBehaviour(Action action) => button.Clicked += action;

    /// <summary>The initial state, and the state after an attempt that could not be started.</summary>
    public void SetReady()
    {
        IsConnecting = false;
        text.SetTerm(ConnectLocalizationKey);
        deviceConnectionStatusIndicator.Ready();
        ShowShadow();
    }

    public void SetConnecting()
    {
        IsConnecting = true;
        text.SetTerm("MOSK_DEVICE_UPDATE/Firmware Update Connecting");
        deviceConnectionStatusIndicator.Connecting();
    }

    /// <param name="friend"><see cref="FigureType.Unknown"/> if the missing friend has never been seen.</param>
    /// <param name="isFriendNear">Whether the friend is switched on, and will be connected soon.</param>
    public void SetWaiting(FigureType friend, bool isFriendNear)
    {
        IsWaiting = true;
        if (isFriendNear) text.SetTerm("MOSK_DEVICE_UPDATE/Firmware Update Connecting");
        else text.Get<Label>()!.Text = FriendshipTexts.SwitchOn(friend, Device.GetFigureType());
        deviceConnectionStatusIndicator.Connecting();
    }

    public void SetConnected()
    {
        IsConnected = true;
        IsConnecting = IsWaiting = button.Usable = false;
        background.Tint = connectedColor;
        deviceConnectionStatusIndicator.Connected();
        text.SetTerm("MOSK_UI/Connected");
        text.Get<Label>()!.Tint = ColorLibrary.DarkGreen;
        profileFrame.Active = true;
        ShowShadow();
    }

    protected virtual string FormatTitle(string localizedFigureLabel) => localizedFigureLabel;

    protected override void Destroyed()
    {
        if (Device is not null && figureCustomIcon is not null) Device.OnNameUpdated -= NameUpdated;
    }

    private void NameUpdated(IZEKODevice device, string name) => figureCustomIcon!.UpdateFigureCustomIcon(name);
    private void ShowShadow() => (shadowReady.Active, shadowConnected.Active) = (!IsConnected, IsConnected);
}
