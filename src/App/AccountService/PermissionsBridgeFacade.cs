using Foundation.Logging;
using ServiceSdk.Native;

namespace App.AccountService;

/// <summary>Checks whether the app may use the camera.</summary>
public interface IPermissionsBridgeFacade
{
    /// <summary>Asks the user if necessary. If the user has refused permanently, the caller shows the way to the settings.</summary>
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
