using Bridges.Permissions;

namespace ServiceSdk.Native;

/// <summary>Whether the app may use the device's camera.</summary>
public sealed class PermissionsBridge
{
    private static readonly string[] camera = ["android.permission.CAMERA"];

    private int denials;

    /// <summary>Only reads the permission; the user is not asked.</summary>
    public void CheckCameraPermissions(Action OnSuccess, Action OnFailed, Action OnFailedDontAsk)
    {
        if (IsGranted) OnSuccess();
        else if (denials > 1) OnFailedDontAsk();
        else OnFailed();
    }

    /// <summary>The simulated device answers for its user. After two refusals the user is not asked again, as on real devices.</summary>
    public void RequestCameraPermission(Action OnGranted, Action OnDenied, Action OnDeniedDontAskAgain)
    {
        if (IsGranted) OnGranted();
        else if (++denials > 1) OnDeniedDontAskAgain();
        else OnDenied();
    }

    private static bool IsGranted => PermissionsFragment.instance.hasPermissions(camera);
}
