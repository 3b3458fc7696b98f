using Engine;
using Engine.Controls;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Configuration;
using ServiceSdk.Windows;

namespace ServiceSdk.Tests.Windows;

public sealed class GuardTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Version before = ApplicationConfigurationGuard.AppVersion;

    public GuardTests()
    {
        ApplicationConfigurationGuard.AppVersion = new(2, 3, 0, 0);
        ZEKORoot.SetUIManager(Templates.Copy<UIManager>());
        ZEKORoot.Initialize(fromSetup: true);
    }

    public void Dispose()
    {
        ApplicationConfigurationGuard.AppVersion = before;
        run.Dispose();
    }

    [Theory]
    [InlineData("2.3", "", "false", "")]
    [InlineData("2.3.0.0", "2.3.0", "false", "")]
    [InlineData("", "", "false", "")]
    [InlineData("soon", "later", "false", "")]
    [InlineData("2.3.1", "9", "false", "too old")]
    [InlineData("10", "", "true", "too old, withdrawn")]
    [InlineData("2.2.9", "2.4", "false", "newer")]
    [InlineData("1", "3", "true", "newer, withdrawn")]
    public void Versions_and_the_kill_switch_decide_what_is_shown(string minimum, string soft, string killSwitch, string shown)
    {
        ZEKORoot.ConfigurationManager.ApplicationConfiguration = Configuration(minimum, soft, killSwitch);
        ZEKORoot.ApplicationConfigurationGuard.InitializeService();
        HandClock.Advance(0.1);
        Assert.Equal(shown, string.Join(", ", Shown()));

        ZEKORoot.ConfigurationManager.ApplicationConfiguration = Configuration("1", "", "false");
        ZEKORoot.ApplicationConfigurationGuard.InitializeService();
        HandClock.Advance(0.2);
        Assert.DoesNotContain("too old", Shown());
        Assert.DoesNotContain("withdrawn", Shown());
    }

    [Theory]
    [InlineData("https://updates.example/app", "https://updates.example/app")]
    [InlineData("file:///etc/passwd", null)]
    public void An_update_opens_only_web_pages(string link, string? browsed)
    {
        ZEKORoot.ConfigurationManager.ApplicationConfiguration = Configuration("", "3", "false", link);
        ZEKORoot.ApplicationConfigurationGuard.InitializeService();
        Scenes.FindObject("Get it")!.Get<Button>()!.Click();
        HandClock.Advance(0.1);
        Assert.Equal(browsed, Host.Browsed?.AbsoluteUri);
        Assert.Empty(Shown());
    }

    private static IEnumerable<string> Shown() =>
        Scenes.FindAll<Label>().Select(static label => label.Text).Where(static text => text is "too old" or "withdrawn" or "newer")
            .OrderBy(static text => text);

    private static ApplicationConfiguration Configuration(string minimum, string soft, string killSwitch, string link = "") =>
        ApplicationConfiguration.Parse($$"""
            {"configuration": {"@name": "a", "@version": "1", "@contentlanguage": "en",
             "experience": "a", "minimumversion": "{{minimum}}", "killswitch": {{killSwitch}},
             "softupgrade": {"minversion": "{{soft}}", "updatetitletext": "newer", "updatebodytext": "There is one",
                             "updatelink": "{{link}}",
                             "updateoktext": "Get it", "updatecanceltext": "Later"},
             "commonconfigurations": {"appdialogue": {"customvalues":
                {"warning": "Sorry", "minimumversiontext": "too old", "killswitchtext": "withdrawn"} } } } }
            """);
}
