namespace DeviceSdk.Manager;

public static class BuildConfig
{
    public const string SDK_VERSION = "-1";
    public const string SDK_BUILD_NUMBER = "-1";
    public const string SDK_GIT_HEAD_HASH = "xxxxxx";
    public const string SDK_TESTED_WITH_V2_FIRMWARE_VERSION = "1.0.09.0000";
    public const string SDK_TESTED_WITH_V3_FIRMWARE_VERSION = "1.0.00.0032";

    public const string VERSION_NAME = "3.1.1-SNAPSHOT";
    public const int VERSION_CODE = -1;
    public const bool DEBUG = false;
    public const string APPLICATION_ID = "example.companion.devicesdk";
}
