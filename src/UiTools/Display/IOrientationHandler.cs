using Engine.Devices;

namespace UiTools.Display;

/// <summary>Turns the display and locks it.</summary>
public interface IOrientationHandler
{
    Orientation GetCurrentOrientation();
    Task SetOrientation(Orientation orientation);
    bool GetIsLocked();
    void LockOrientation();
    void UnlockOrientation();

    /// <summary>Sets the orientations to which the display may turn automatically.</summary>
    Task SetAutoRotationModes(bool portrait, bool portraitUpsideDown, bool landscapeLeft, bool landscapeRight);
}
