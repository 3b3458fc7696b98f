/*
 * Opens the alert directly in its state for an outdated version, with a fixed title and message,
 * so no version check is needed.
 */
using ServiceSdk.Windows;

namespace Gallery.ServiceSdk;

public sealed class AlertPage : SdkPage
{
    public override string Title => "What stops an app that is too old";

    protected override void Open() => Windows.ShowAlert(ApplicationConfigurationGuard.State.ShowTooOldVersion, "Time for an update",
        "This version is too old to talk to your figures. Get the newest one, then go on playing. Your progress is safe.");
}
