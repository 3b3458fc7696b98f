using Foundation.Logging;
using ServiceSdk.Native;

namespace App.ZEKORootFacades;

/// <summary>Whether the app may use the camera.</summary>
public interface IPermissionsBridgeFacade
{
    /// <summary>Asks the user if need be. Who has refused for good is sent to the settings by the caller.</summary>
    void CheckCameraPermissions(Action onSuccess, Action onFailDontAsk);
}

public sealed class PermissionsBridgeFacade(PermissionsBridge permissionsBridge) : IPermissionsBridgeFacade
{
    private readonly IMoskLogger logger = new MoskLogger<PermissionsBridgeFacade>();

    public void CheckCameraPermissions(Action onSuccess, Action onFailDontAsk)
    {
        permissionsBridge.CheckCameraPermissions(onSuccess, Request, Request);

        void Request()
        {
            logger.Info("Camera permission fail");
            permissionsBridge.RequestCameraPermission(onSuccess, () => logger.Warning("Camera permission denied"), onFailDontAsk);
        }
    }
}
