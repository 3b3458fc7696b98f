/*
 * Joins two sources of answers into one pair of events. Status requests come back through the
 * reporter, one frame later; the user's decisions come back as native texts, which are parsed here
 * first. The requests themselves are only passed on. Instance builds the whole chain on demand,
 * and callers subscribe to its events before they send a request, since an answer without a
 * subscriber is lost.
 */
using Engine;

namespace Bridges.Permissions;

/// <summary>The program's only access to the permissions and switches of the device's system.</summary>
public sealed class PermissionsBridge : INativeReporter, INativeRequester
{
    private static PermissionsBridge? instance;
    private static NativeCallbackBehaviour? home;

    static PermissionsBridge() => StaticState.Cleared += static () => (instance, home) = (null, null);

    private readonly INativeRequester nativeRequester;
    private readonly INativeMessageParser nativeMessageParser;

    /// <summary>
    /// Takes its collaborators as interfaces, so that the bridge can run without the device.
    /// </summary>
    internal PermissionsBridge(
        INativeRequester nativeRequester, INativeCallbackReceiver callbacks, INativeMessageParser nativeMessageParser,
        INativeReporter nativePermissionReporter)
    {
        this.nativeRequester = nativeRequester;
        this.nativeMessageParser = nativeMessageParser;
        // The lambda reads the event when an answer arrives, so subscribers that are added after
        // construction are served too.
        nativePermissionReporter.OnPermissionChanged += (type, granted) => OnPermissionChanged?.Invoke(type, granted);
        nativePermissionReporter.OnFeatureChanged += (type, enabled) => OnFeatureChanged?.Invoke(type, enabled);
        // These identifiers must equal the first part of the native messages.
        callbacks.TryAddCallbackMethod("OnPermissionChanged", TranslateAndTriggerPermissionChanged);
        callbacks.TryAddCallbackMethod("OnFeatureChanged", TranslateAndTriggerFeatureChanged);
    }

    public event Action<PermissionType, bool>? OnPermissionChanged;
    public event Action<FeatureType, bool>? OnFeatureChanged;

    /// <summary>Built on first use, and again after the engine has been restarted.</summary>
    public static PermissionsBridge Instance => instance is not null && home.Exists() ? instance : instance = Build();

    public void RequestPermissionStatus(PermissionType type) => nativeRequester.RequestPermissionStatus(type);
    public void RequestPermission(PermissionType type) => nativeRequester.RequestPermission(type);
    public void RequestFeatureStatus(FeatureType type) => nativeRequester.RequestFeatureStatus(type);
    public void RequestFeature(FeatureType type) => nativeRequester.RequestFeature(type);

    private static PermissionsBridge Build()
    {
        // Instance rebuilds only when there is no bridge or the home object is gone, so the
        // identifiers are still free on the receiver. A rebuilt bridge has no subscribers; they
        // have to subscribe again.
        home = NativeCallbackReceiverBuilder.GetDefault();
        var reporter = new NativePermissionReporter(home);
        return new PermissionsBridge(new AndroidRequester(reporter), home, new AndroidMessageParser(), reporter);
    }

    /// <summary>
    /// Parsing comes first, so a text that cannot be read throws before any subscriber is called.
    /// </summary>
    private void TranslateAndTriggerPermissionChanged(string data)
    {
        var (granted, type) = nativeMessageParser.ParsePermissionMessage(data);
        OnPermissionChanged?.Invoke(type, granted);
    }

    private void TranslateAndTriggerFeatureChanged(string data)
    {
        var (enabled, type) = nativeMessageParser.ParseFeatureMessage(data);
        OnFeatureChanged?.Invoke(type, enabled);
    }
}
