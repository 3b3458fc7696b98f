using Engine.Devices;
using Engine.Storage;
using Engine.Time;
using LocalServices.Configuration;
using LocalServices.Hosting;
using ServiceSdk.Configuration;
using ServiceSdk.Settings;

namespace ServiceSdk.Tests;

public sealed class StartTests : IDisposable
{
    private readonly ServiceRun run = new();

    public void Dispose() => run.Dispose();

    private static string? Minimum => ZEKORoot.ConfigurationManager.ApplicationConfiguration?.MinimumVersion;
    private static string Cached => Path.Combine(Folders.Data, "Configs", "ApplicationConfiguration.json");

    [Fact]
    public void Each_start_takes_the_newest_configuration_that_it_can_get()
    {
        Set("1.5");
        using (run.Host.Faults.Offline()) run.Initialize();
        Assert.Equal("0.0", Minimum); // the configuration that comes with the program
        run.Restart();
        Assert.Equal("1.5", Minimum);

        Set("1.6");
        foreach (var fault in new Fault[] { new Fault.LogInPage(), new Fault.Status(500), new Fault.Cut(40), new Fault.Slow(100) })
        {
            using (run.Host.Faults.On("configuration", "/apps", fault)) run.Restart();
            Assert.Equal("1.5", Minimum);
        }
        File.WriteAllText(Cached, "{ \"configuration\": ");
        using (run.Host.Faults.Offline()) run.Restart();
        Assert.Equal("0.0", Minimum);
        using (run.Host.Faults.On("configuration", "/apps", new Fault.Cut(), times: 1)) run.Restart();
        Assert.Equal("1.6", Minimum);
        ZEKORoot.ClearCachedConfigs();
        Assert.False(File.Exists(Cached));

        void Set(string minimum) => run.Host.Find<ConfigurationService>().Settings = new() { MinimumVersion = minimum };
    }

    [Fact]
    public void After_a_start_without_a_network_the_user_can_sign_in_when_it_is_back()
    {
        using (run.Host.Faults.Offline()) run.Initialize();
        run.InBrowser = static visitor => visitor.Tap("Mika");
        using (run.Host.Faults.Offline()) Assert.Equal(0, SignIn());
        Assert.Equal(200, SignIn());

        static int SignIn() =>
            ServiceRun.Wait(ZEKORoot.ZEKOIDService!.Login(adult: false, useTimeout: true, 100, hideExternalLogin: true)).StatusCode;
    }

    /// <summary>The network of a hotel answers one of the requests of the start, and is logged in to afterwards.</summary>
    [Theory]
    [InlineData("configuration", "/apps")]
    [InlineData("identity", "/.well-known")]
    [InlineData("identity", "/keys")]
    [InlineData("identity", "/addresses")]
    public void A_log_in_page_in_place_of_a_document_does_no_lasting_harm(string service, string path)
    {
        run.InBrowser = static visitor => visitor.Tap("Mika");
        using (run.Host.Faults.On(service, path, new Fault.LogInPage())) run.Initialize();
        Assert.Equal(200,
            ServiceRun.Wait(ZEKORoot.ZEKOIDService!.Login(adult: false, useTimeout: true, 100, hideExternalLogin: true)).StatusCode);
        run.InBrowser = static visitor => visitor.Tap("Cancel");
        Assert.Equal(200, ServiceRun.Wait(ZEKORoot.ZEKOIDService.EditProfile(useTimeout: true, 100)).StatusCode);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_a_start_without_a_network_the_services_are_found_once_there_is_one(bool isAskedFor)
    {
        run.Host.Find<ConfigurationService>().Settings = new() { MinimumVersion = "1.5" };
        using (run.Host.Faults.Offline())
        {
            run.Initialize();
            HandClock.Advance(30);
        }
        Assert.Equal("0.0", Minimum);
        if (isAskedFor) Assert.True(ServiceRun.Wait(ZEKORoot.HasInternetConnection(2), atMost: 3));
        else HandClock.AdvanceUntil(static () => Minimum == "1.5", 15);
        Assert.Equal("1.5", Minimum);
    }

    [Fact]
    public void Each_caller_that_waits_for_the_start_is_told_once()
    {
        var heard = new List<string>();
        ZEKORoot.OnInitializeDone += () =>
        {
            heard.Add("first");
            ZEKORoot.OnInitializeDone += () => heard.Add("asked meanwhile");
            throw new InvalidOperationException("One listener's fault is not the others'.");
        };
        ZEKORoot.OnInitializeDone += () => heard.Add("second");
        run.Initialize();
        ZEKORoot.OnInitializeDone += () => heard.Add("late");
        ZEKORoot.Initialize();
        Assert.Equal(["first", "asked meanwhile", "second", "late"], heard);
        Assert.Single(LoggedErrors.Take());
    }

    [Fact]
    public void The_network_is_there_when_the_address_answers()
    {
        run.Initialize();
        Assert.True(Check());
        Assert.False(Check(run.Host.AddressOf("nobody")));
        using (run.Host.Faults.On("configuration", "/", new Fault.Slow(100))) Assert.False(Check());
        using (run.Host.Faults.On("configuration", "/", new Fault.LogInPage())) Assert.False(Check());
        using (run.Host.Faults.Offline()) Assert.False(Check());
        Device.HasNetwork = false;
        Assert.False(Check());
        Assert.Equal(0, ServiceRun.Wait(ZEKORoot.HttpService.Get(run.Host.AddressOf("configuration"))).StatusCode);
        Device.HasNetwork = true;
        ServiceHosts.Configuration = "";
        Assert.False(Check());

        static bool Check(string address = "") => ServiceRun.Wait(ZEKORoot.HasInternetConnection(2, address), atMost: 3);
    }

    [Fact]
    public void Settings_are_kept_by_kind_and_survive_a_damaged_file()
    {
        Open().SetString("age", "ten");
        Open().SetFloat("age", 10.5f);
        var settings = Open();
        Assert.Equal(("ten", 10.5f, -1, false),
            (settings.GetString("age", ""), settings.GetFloat("age", 0), settings.GetInt("age", -1), settings.HasBool("age")));
        settings.DeleteString("age");
        Assert.Equal((false, true), (Open().HasString("age"), Open().HasFloat("age")));

        foreach (var damaged in (string[])["""{ "storedStrings": """, """{ "storedInts": null }""", "null"])
        {
            File.WriteAllText(Path.Combine(Folders.Data, "SettingsStorage.json"), damaged);
            Assert.Equal(10.5f, Open().GetFloat("age", 0));
            File.WriteAllText(Path.Combine(Folders.Data, "SettingsStorage.json"), damaged);
            File.Delete(Path.Combine(Folders.Data, "SettingsStorage.json.copy"));
            Assert.Equal((false, 1), (Open() is var none && none.HasFloat("age"), none.GetInt("age", 1)));
            Open().SetFloat("age", 10.5f);
        }
        File.WriteAllText(Path.Combine(Folders.Data, "SettingsStorage.json"), """{ "storedStrings": { "age": null } }""");
        Assert.Equal("ten", Open().GetString("age", "ten"));

        static SettingsStorage Open()
        {
            var settings = new SettingsStorage();
            settings.Initialize();
            return settings;
        }
    }
}
