using System.Diagnostics.CodeAnalysis;
using App.Figures.Services;
using App.Figures.Updating;
using App.Play.GameModes;
using AssetPacks;
using DeviceSdk.Devices;
using DeviceSdk.Figures;
using Engine.Time;

namespace App.Figures;

/// <summary>One figure for the time of one connection: its device, what it told last, and what the app can ask of it.</summary>
public interface IFigureModel
{
    IAbstractDeviceEvents DeviceEvents { get; }
    FigureConstants FigureConstants { get; }

    /// <summary>When the connection began, in UTC.</summary>
    DateTime ConnectedTime { get; }
    FigureType FigureType { get; }
    IZEKODevice Device { get; }
    string DeviceID => Device.DeviceID;
    string? DeviceName => Device.DeviceName;

    /// <summary>Only there while the figure's versions are being checked and brought up to date.</summary>
    DeviceFlashingProcess DeviceFlashingProcess { get; }

    /// <summary>None until the figure has told it.</summary>
    VersionModel? AssetPackVersion { get; }
    VersionModel? GameEngineVersion { get; }

    event Action? OnFigureFormedFriendshipWithAnotherFigure;

    /// <summary>The figure is gone, or is to go. Can come twice.</summary>
    event Action<IZEKODevice>? OnDisconnect;
    event Action<IFigureModel, FigureEgressEventWrapper>? OnGameEngineEgressEvent;

    /// <summary>Tells everybody that the figure is to go; whoever connected it closes the link.</summary>
    void Disconnect();

    /// <param name="shouldRestore">Everything is to be put on it anew, also what it has.</param>
    void InitiateFlashingProcess(bool shouldRestore);
    void EndFlashingProcess();

    /// <summary>What the figure last told of itself; one value of each type is kept.</summary>
    bool TryGet<T>([MaybeNullWhen(false)] out T value);
    void Set<T>(T value);

    void SetSpeakerVolume(int volume);
    void SetName(string name);
    Promise<FigureVersionComposite> TryActivateGameEngineService();

    /// <summary>The figure's events flow from now on; resolves when it has told all that came before.</summary>
    Promise ActivateEventModeOnGameEngine();
    Promise RequestOnConnectEvents();

    /// <summary>Whether the figure accepts the mode.</summary>
    Promise<bool> RequestStartGameMode(GameModeEventData gameMode);
    void EndCurrentGameMode();
    Promise<FriendshipServiceAccess> TryActivateFriendshipService();
    void RequestSpeakerVolume();
    Promise<short> GetFriendshipCode();
    Promise SetFriendshipCode(short code);
    void MakeFigureAdvertise();
}

/// <summary>A device's own news, with the device.</summary>
public interface IAbstractDeviceEvents
{
    event Action<IZEKODevice, string>? OnNameUpdated;
    event Action<IZEKODevice, int>? OnSpeakerOnVolumeUpdated;

    /// <summary>Per cent.</summary>
    event Action<IZEKODevice, int>? OnBatteryLevelPercentageUpdated;
}
