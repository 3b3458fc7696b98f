using Analytics.Payloads;

namespace Analytics.Contexts;

/// <summary>The machine that the app runs on.</summary>
public sealed class DesktopContext : AbstractContext<DesktopContext>
{
    protected override string Schema => Constants.SCHEMA_DESKTOP;

    public DesktopContext SetOsType(string? osType) => DoAdd(Constants.PLAT_OS_TYPE, osType);
    public DesktopContext SetOsVersion(string? osVersion) => DoAdd(Constants.PLAT_OS_VERSION, osVersion);
    public DesktopContext SetDeviceModel(string? deviceModel) => DoAdd(Constants.PLAT_DEVICE_MODEL, deviceModel);

    protected override void Check() => Require("Desktop Context", Constants.PLAT_OS_TYPE, Constants.PLAT_OS_VERSION);
}
