using Engine.Devices;

namespace UiTools.Orientations;

/// <summary>Turns the display and locks it.</summary>
public interface IOrientationHandler
{
    Orientation GetCurrentOrientation();
    Task SetOrientation(Orientation orientation);
    bool GetIsLocked();
    void LockOrientation();
    void UnlockOrientation();

    /// <summary>Says in which ways the display may turn by itself.</summary>
    Task SetAutoRotationModes(bool portrait, bool portraitUpsideDown, bool landscapeLeft, bool landscapeRight);
}
