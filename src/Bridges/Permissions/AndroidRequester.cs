/*
 * Answers status questions at once from the module's return value through the reporter, whereas
 * requests to the user return nothing here and are answered later by a native message.
 */
namespace Bridges.Permissions;

internal sealed class AndroidRequester(NativePermissionReporter reporter) : INativeRequester
{
    /// <summary>
    /// Looked up on every use, so a module that is installed later is found; throws while there is
    /// none.
    /// </summary>
    private static IPermissionsFragment JavaInstance => PermissionsFragment.instance;

    public void RequestPermissionStatus(PermissionType type) =>
        reporter.Report(type, JavaInstance.hasPermissions(type.ToAndroidPermissions()));

    public void RequestPermission(PermissionType type) => JavaInstance.requestPermission(type.ToAndroidPermissions());

    public void RequestFeatureStatus(FeatureType type) => reporter.Report(type, JavaInstance.hasFeature(type.RequestIdentifier()));

    public void RequestFeature(FeatureType type) => JavaInstance.requestFeature(type.RequestIdentifier());
}
