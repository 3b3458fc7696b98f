using App.Utility;
using Foundation.Logging;
using ServiceSdk.Native;

namespace App.AccountService;

/// <summary>Shows the operating system's dialogs.</summary>
public interface IDialogViewBridgeFacade
{
    /// <summary>Explains how the camera can be allowed in the settings.</summary>
    void ShowCameraPermissionFailDialog();
}

public sealed class DialogViewBridgeFacade(DialogViewBridge dialogViewBridge) : IDialogViewBridgeFacade
{
    private const string ProductName = "Companion";

    private readonly IMoskLogger logger = new MoskLogger<DialogViewBridgeFacade>();

    public void ShowCameraPermissionFailDialog() => dialogViewBridge.ShowDialog(
        title: "",
        "MOSK_SETTINGS/Android Camera Settings Dialog".LocalizeAndReplacePlaceholders(ProductName),
        "MOSK_DEVICE_UPDATE/Go to settings".Localize().ToUpperInvariant(),
        "MOSK_DEVICE_UPDATE/Not now".Localize(),
        dialogViewBridge.OpenSettings,
        () => logger.Info("Settings dialog closed."));
}
