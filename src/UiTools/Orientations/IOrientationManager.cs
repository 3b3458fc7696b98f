using Engine.Devices;

namespace UiTools.Orientations;

/// <summary>Limits the device to the allowed orientations until it is disposed.</summary>
public interface IOrientationManager : IDisposable
{
    event Action<Orientation>? OrientationChanged;

    /// <summary>Sets the orientations allowed on phones. If the device is held in none of them, the first one is applied.</summary>
    void SetPhoneOrientations(Orientation[] orientations);
    void SetTabletOrientations(Orientation[] orientations);

    /// <summary>Turns the limits on or off. While they are off, the device may turn freely.</summary>
    void SetActive(bool active);
    bool IsRefreshing { get; }
    Task WaitForRefreshed();
    void LockOrientation();
    void UnlockOrientation();
}
