using System.Diagnostics.CodeAnalysis;
using App.Toys.Levels;
using AssetPacks;
using DeviceSdk.Devices;
using DeviceSdk.Figures;
using Engine.Time;

namespace App.Toys;

/// <summary>A figure during one connection: its device, its last reported values, and the requests that the app can send to it.</summary>
public interface IFigureModel
{
    IAbstractDeviceEvents DeviceEvents { get; }
    FigureConstants FigureConstants { get; }

    /// <summary>The time at which the connection began, in UTC.</summary>
    DateTime ConnectedTime { get; }
    FigureType FigureType { get; }
    IZEKODevice Device { get; }
    string DeviceID => Device.DeviceID;
    string? DeviceName => Device.DeviceName;

    /// <summary>The process that updates the figure. Only available while the figure's versions are checked and updated.</summary>
    DeviceFlashingProcess DeviceFlashingProcess { get; }

    /// <summary>Null until the figure has reported it.</summary>
    VersionModel? AssetPackVersion { get; }
    VersionModel? GameEngineVersion { get; }

    event Action? OnFigureFormedFriendshipWithAnotherFigure;

    /// <summary>Raised when the figure has disconnected or is to be disconnected. May be raised twice.</summary>
    event Action<IZEKODevice>? OnDisconnect;
    event Action<IFigureModel, FigureEgressEventWrapper>? OnGameEngineEgressEvent;

    /// <summary>Raises <see cref="OnDisconnect"/>; the handler that opened the connection then closes it.</summary>
    void Disconnect();

    /// <param name="shouldRestore">Whether everything is installed again, including current versions.</param>
    void InitiateFlashingProcess(bool shouldRestore);
    void EndFlashingProcess();

    /// <summary>Returns the last value of this type that the figure has reported.</summary>
    bool TryGet<T>([MaybeNullWhen(false)] out T value);
    void Set<T>(T value);

    void SetSpeakerVolume(int volume);
    void SetName(string name);
    Promise<FigureVersionComposite> TryActivateGameEngineService();

    /// <summary>Starts the figure's events. Resolves when the figure has reported everything that happened before.</summary>
    Promise ActivateEventModeOnGameEngine();
    Promise RequestOnConnectEvents();

    /// <summary>Whether the figure has been asked to report its state. Until it has done so, what it tells need not be news.</summary>
    bool IsReporting { get; }

    /// <summary>Returns whether the figure accepts the mode.</summary>
    Promise<bool> RequestStartGameMode(GameModeEventData gameMode);
    void EndCurrentGameMode();
    Promise<FriendshipServiceAccess> TryActivateFriendshipService();
    void RequestSpeakerVolume();
    Promise<short> GetFriendshipCode();
    Promise SetFriendshipCode(short code);
    void MakeFigureAdvertise();
}

/// <summary>The events of a device, each with the device that raised it.</summary>
public interface IAbstractDeviceEvents
{
    event Action<IZEKODevice, string>? OnNameUpdated;
    event Action<IZEKODevice, int>? OnSpeakerOnVolumeUpdated;

    /// <summary>Raised with the battery level in percent.</summary>
    event Action<IZEKODevice, int>? OnBatteryLevelPercentageUpdated;
}
