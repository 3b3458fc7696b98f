using Engine.Storage;
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;

namespace ModelToolkit.Tests.Ostrel;

public sealed class AccessKeyTests : ContentTest
{
    private const string StorageKey = "ZORV_AUTH_TOKEN_CONTENT";

    private static string Header(ZorvOstrelService service, string address, OrderedDictionary<string, string>? keys = null) =>
        service.GetAuthHeader(address, keys, ServiceBackend.NONE)["X-ZEKO-EdgeAuth"];

    [Fact]
    public void A_token_goes_only_to_its_host()
    {
        var service = new ZorvOstrelService(15, new OneKey(""));
        OrderedDictionary<string, string> keys = new() { ["cdn.example.com"] = "secret", ["local 127.0.0.1:80"] = "local" };
        foreach (var address in (string[])["https://cdn.example.com/a", "https://CDN.example.com", "https://example.com/"])
            Assert.Equal("secret", Header(service, address, keys));
        Assert.Equal("local", Header(service, "http://127.0.0.1:1234/a", keys));
        foreach (var address in (string[])["https://ample.com", "https://cdn.example.co", "https://cdn", "http://cdn.example.com",
            "https://other.org", "nonsense", ""])
            Assert.True(Guid.TryParseExact(Header(service, address, keys), "D", out _), address);
        Assert.Equal("", service.GetOstrelToken("https://cdn.example.com", ServiceBackend.QA));
    }

    [Fact]
    public void A_keychain_is_kept_as_long_as_it_opens_the_service()
    {
        var login = new OneKey(Content.Keys.Issue());
        var service = new ZorvOstrelService(15, login);
        Retrieve(service, ServiceBackend.PROTECTED);
        Assert.Equal(1, login.LogIns);
        Assert.True(Await(service.TestValidToken(ServiceBackend.PROTECTED, default)));
        Assert.Equal(login.GetOSTRELKeys!["127.0.0.1"], Header(service, ContentHosts.Protected));

        // After a restart the service finds the key again, and needs no log-in while the key is valid.
        service = new ZorvOstrelService(15, login);
        Retrieve(service, ServiceBackend.PROTECTED);
        Assert.Equal(1, login.LogIns);
        Content.Keys.RevokeAll();
        var other = new OneKey(Content.Keys.Issue());
        service = new ZorvOstrelService(15, other);
        Retrieve(service, ServiceBackend.PROTECTED);
        Assert.Equal(1, other.LogIns);
        Assert.Contains(other.GetOSTRELKeys!["127.0.0.1"], Credentials.Get(StorageKey));

        Assert.Throws<KeyNotFoundException>(() => Retrieve(service, ServiceBackend.DEV));
        service.RemoveStoredKeychain(ServiceBackend.NONE, all: true);
        Assert.Null(Credentials.Get(StorageKey));
        Assert.Null(service.GetLoadedKeychainForEnvironment(ServiceBackend.PROTECTED));
    }

    [Fact]
    public void A_log_in_that_never_answers_ends_with_its_time_out()
    {
        var service = new ZorvOstrelService(1, new OneKey("")).SetTimeout(60);
        var before = Engine.Time.Clock.RealNow;
        Retrieve(service, ServiceBackend.QA);
        Assert.InRange(Engine.Time.Clock.RealNow - before, 59, 62);
        Assert.Null(service.GetLoadedKeychainForEnvironment(ServiceBackend.QA));

        using var cancel = new CancellationTokenSource();
        var retrieving = service.RetrieveValidKeychain(ServiceBackend.QA, cancel.Token);
        cancel.Cancel();
        Await(Awaited(retrieving)); // cancelling is no error
    }

    [Fact]
    public void A_plain_copy_of_an_earlier_version_moves_to_the_safe_place()
    {
        SavedValues.Set(StorageKey, """{"127.0.0.1":"old"}""");
        var service = new ZorvOstrelService(15, new OneKey(""));
        Assert.Equal("old", service.GetLoadedKeychainForEnvironment(ServiceBackend.PROTECTED)!["127.0.0.1"]);
        Assert.False(SavedValues.Has(StorageKey));
        Credentials.Set(StorageKey, "no JSON");
        Assert.Null(new ZorvOstrelService(15, new OneKey("")).GetLoadedKeychainForEnvironment(ServiceBackend.PROTECTED));
        Assert.Null(Credentials.Get(StorageKey));
    }

    [Fact]
    public void Configuration_follows_its_redirect_and_protected_content_needs_the_key()
    {
        var login = new OneKey(Content.Keys.Issue());
        var service = new ZorvOstrelService(15, login);
        Retrieve(service, ServiceBackend.PROTECTED);
        var provider = new AssetProvider(LoadMethod.WEB, LoadMethod.WEB, WebBackend.LIVE, null, new(ServiceBackend.PROTECTED), true,
            service, saveToDisk: true);
        var configuration = (JsonAsset)provider.ConfigurationAsset("en", "", "", LoadMethod.NONE)!;
        Assert.Equal(EntityStatus.Complete, Load(configuration));
        Assert.Contains(ContentHosts.Protected, configuration.JsonText);

        var given = (JsonAsset)provider.ConfigurationAsset("en", "{}", "", LoadMethod.NONE)!;
        Assert.Equal((true, "{}"), (given.IsComplete(), given.JsonText));
        Assert.Null(provider.ConfigurationAsset("en", "", "", (LoadMethod)9));

        var args = new AssetArgs { FullUrl = OstrelConstants.TEST_ZORV_SERVICE_CONTENT_URL };
        Assert.Equal(EntityStatus.FailedNetwork, Load(new JsonAsset(args)));
        args.AddAccessKey(service, args.FullUrl);
        Assert.Equal(EntityStatus.Complete, Load(new JsonAsset(args)));
    }

    private static void Retrieve(IZorvOstrelService service, ServiceBackend environment) =>
        Await(Awaited(service.RetrieveValidKeychain(environment, default)));

    private static async Task<bool> Awaited(Task task)
    {
        await task;
        return true;
    }
}
