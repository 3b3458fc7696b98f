using Engine.Devices;

namespace UiTools.Orientations;

/// <summary>Keeps the device in the orientations that suit what it shows, until it is disposed.</summary>
public interface IOrientationManager : IDisposable
{
    event Action<Orientation>? OrientationChanged;

    /// <summary>The first one is taken when the device is held in none of them.</summary>
    void SetPhoneOrientations(Orientation[] orientations);
    void SetTabletOrientations(Orientation[] orientations);

    /// <summary>Off, it lets the device turn as it likes.</summary>
    void SetActive(bool active);
    bool IsRefreshing { get; }
    Task WaitForRefreshed();
    void LockOrientation();
    void UnlockOrientation();
}
