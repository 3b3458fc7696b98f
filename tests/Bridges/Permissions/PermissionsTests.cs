using Bridges.Permissions;
using Engine;
using Engine.Objects;
using Engine.Time;

namespace Bridges.Tests.Permissions;

public sealed class PermissionsTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Fragment module = new();
    private readonly List<string> heard = [];

    public PermissionsTests()
    {
        PermissionsFragment.instance = module;
        PermissionsBridge.Instance.OnPermissionChanged += (type, granted) => heard.Add($"{type} {granted}");
        PermissionsBridge.Instance.OnFeatureChanged += (type, on) => heard.Add($"{type} {on}");
    }

    public void Dispose()
    {
        AndroidVersion.SDK_INT = 33;
        run.Dispose();
    }

    private sealed class Fragment : IPermissionsFragment
    {
        public readonly List<string> Asked = [];
        public bool hasPermissions(string[] permissions) =>
            permissions is ["android.permission.BLUETOOTH_SCAN", "android.permission.BLUETOOTH_CONNECT"];
        public void requestPermission(string[] permissions) => Asked.Add(string.Join(',', permissions));
        public bool hasFeature(string identifier) => identifier == FeatureTypeExtensions.BLUETOOTH_IDENTIFIER;
        public void requestFeature(string identifier) => Asked.Add(identifier);
    }

    [Fact]
    public void Statuses_are_reported_a_frame_later()
    {
        PermissionsBridge.Instance.RequestPermissionStatus(PermissionType.Bluetooth);
        PermissionsBridge.Instance.RequestPermissionStatus(PermissionType.Microphone);
        PermissionsBridge.Instance.RequestFeatureStatus(FeatureType.Bluetooth);
        Assert.Empty(heard);
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(["Bluetooth True", "Microphone False", "Bluetooth True"], heard);
    }

    [Theory]
    [InlineData(28, PermissionType.Location, "android.permission.ACCESS_COARSE_LOCATION")]
    [InlineData(29, PermissionType.Location, "android.permission.ACCESS_FINE_LOCATION")]
    [InlineData(30, PermissionType.Bluetooth, "")]
    [InlineData(31, PermissionType.Bluetooth, "android.permission.BLUETOOTH_SCAN,android.permission.BLUETOOTH_CONNECT")]
    [InlineData(33, PermissionType.Storage, "android.permission.READ_EXTERNAL_STORAGE,android.permission.WRITE_EXTERNAL_STORAGE")]
    public void A_request_asks_for_what_the_system_calls_it_and_is_answered_by_that(int level, PermissionType type, string names)
    {
        AndroidVersion.SDK_INT = level;
        PermissionsBridge.Instance.RequestPermission(type);
        Assert.Equal([names], module.Asked);
        Answer($"OnPermissionChanged|{names}| TRUE ");
        Assert.Equal([$"{type} True"], heard);
    }

    [Theory]
    [InlineData("OnFeatureChanged|android.settings.LOCATION_SOURCE_SETTINGS|False", "Location False", false)]
    [InlineData("OnSomethingElse|x", null, false)]
    [InlineData("OnPermissionChanged", null, true)]
    [InlineData("OnPermissionChanged|android.permission.BLUETOOTH_CONNECT,android.permission.BLUETOOTH_SCAN|true", null, true)]
    [InlineData("OnPermissionChanged|android.permission.RECORD_AUDIO|perhaps", null, true)]
    [InlineData("OnFeatureChanged|unknown|true", null, true)]
    public void Unknown_answers_raise_no_event(string text, string? expected, bool isLogged)
    {
        Answer(text);
        Assert.Equal(expected is null ? [] : [expected], heard);
        Assert.Equal(isLogged, LoggedErrors.Take() is [_]);
    }

    private static void Answer(string text)
    {
        Scenes.Tell("NativeCallbackReceiver", "OnNativeMessageReceived", text);
        HandClock.Advance(HandClock.FrameTime);
    }
}
