using Engine.Devices;

namespace UiTools.Display;

public sealed class DefaultOrientationHandler : IOrientationHandler
{
    private bool isLocked;

    public Orientation GetCurrentOrientation() => Device.Orientation;

    public Task SetOrientation(Orientation orientation)
    {
        Device.Orientation = orientation;
        return Task.CompletedTask;
    }

    public bool GetIsLocked() => isLocked;

    public void LockOrientation()
    {
        isLocked = true;
        Device.MayTurnTo = Turns.None;
    }

    public void UnlockOrientation() => isLocked = false;

    public Task SetAutoRotationModes(bool portrait, bool portraitUpsideDown, bool landscapeLeft, bool landscapeRight)
    {
        Device.MayTurnTo = (portrait ? Turns.Portrait : 0) | (portraitUpsideDown ? Turns.PortraitUpsideDown : 0)
            | (landscapeLeft ? Turns.LandscapeLeft : 0) | (landscapeRight ? Turns.LandscapeRight : 0);
        return Task.CompletedTask;
    }
}
