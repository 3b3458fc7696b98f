using Engine;
using Engine.Machine;
using Foundation.Logging;
using ServiceSdk.Configuration;
using ServiceSdk.Native;

namespace ServiceSdk.Windows;

/// <summary>Stops an app that is too old or withdrawn, and asks people to take a newer one, once the configuration is there.</summary>
public sealed class ApplicationConfigurationGuard
{
    private const string Texts = "configuration.commonconfigurations.appdialogue.customvalues.";
    private static readonly ILog log = LogManager.GetLogger<ApplicationConfigurationGuard>();

    private readonly ConfigurationManager configurations;
    private readonly DialogViewBridge dialogs;
    private readonly Func<UIManager?> windows;

    internal ApplicationConfigurationGuard(ConfigurationManager configurations, DialogViewBridge dialogs, Func<UIManager?> windows) =>
        (this.configurations, this.dialogs, this.windows) = (configurations, dialogs, windows);

    /// <summary>The version of the running program.</summary>
    [OutlivesRun("set only by tests, which put it back")]
    internal static Version AppVersion { get; set; } = typeof(ApplicationConfigurationGuard).Assembly.GetName().Version!;

    public enum State { ShowSoftUpgrade = 0, ShowKillSwitch = 1, ShowTooOldVersion = 2, Ok = 3 }

    public readonly record struct Dialog(string Title, string Message);

    public void InitializeService()
    {
        if (configurations.ApplicationConfiguration is { } configuration) GuardApplicationConfiguration(configuration);
    }

    private void GuardApplicationConfiguration(ApplicationConfiguration configuration)
    {
        var age = CheckForMinVersion(configuration);
        Alert(State.ShowTooOldVersion, age);
        if (age == State.Ok && CheckForSoftUpgrade(configuration) == State.ShowSoftUpgrade) AskForUpgrade(configuration);
        Alert(State.ShowKillSwitch, CheckForKillSwitch(configuration));

        void Alert(State kind, State found)
        {
            if (found == kind)
            {
                var (title, message) = CreateDialogFromState(kind, configuration);
                windows()?.ShowAlert(kind, title, message);
            }
            else windows()?.CloseAlert(kind);
        }
    }

    internal static State CheckForMinVersion(ApplicationConfiguration configuration) =>
        IsOlderThan(configuration.MinimumVersion) ? State.ShowTooOldVersion : State.Ok;

    internal static State CheckForSoftUpgrade(ApplicationConfiguration configuration) =>
        IsOlderThan(UpgradeText(configuration, "minversion")) ? State.ShowSoftUpgrade : State.Ok;

    internal static State CheckForKillSwitch(ApplicationConfiguration configuration) =>
        configuration.KillSwitch ? State.ShowKillSwitch : State.Ok;

    internal static Dialog CreateDialogFromState(State state, ApplicationConfiguration configuration) => state switch
    {
        State.ShowSoftUpgrade => new(UpgradeText(configuration, "updatetitletext"), UpgradeText(configuration, "updatebodytext")),
        State.ShowKillSwitch => new(configuration.Text(Texts + "warning") ?? "", configuration.Text(Texts + "killswitchtext") ?? ""),
        State.ShowTooOldVersion => new(configuration.Text(Texts + "warning") ?? "", configuration.Text(Texts + "minimumversiontext") ?? ""),
        State.Ok => throw new ArgumentException("Cannot create a dialog from the ok state."),
        _ => throw new ArgumentException($"Unknown state received: '{state}'"),
    };

    private void AskForUpgrade(ApplicationConfiguration configuration)
    {
        log.Warn("Soft upgrade is required");
        var (title, message) = CreateDialogFromState(State.ShowSoftUpgrade, configuration);
        dialogs.ShowDialog(title, message, UpgradeText(configuration, "updateoktext"),
            UpgradeText(configuration, "updatecanceltext"),
            () => Host.Browse(UpgradeText(configuration, "updatelink")), noAction: null);
    }

    private static string UpgradeText(ApplicationConfiguration configuration, string key) =>
        $"{configuration.SoftUpgrade.GetValueOrDefault(key)}";

    /// <summary>Compares part by part; missing parts count as 0. False for a text that is no version.</summary>
    private static bool IsOlderThan(string wanted)
    {
        var parts = new int[4];
        var words = wanted.Split('.');
        if (words.Length > parts.Length) return Unreadable();
        for (var i = 0; i < words.Length; i++)
            if (!int.TryParse(words[i], out parts[i]) || parts[i] < 0) return Unreadable();
        int[] own = [AppVersion.Major, AppVersion.Minor, Math.Max(AppVersion.Build, 0), Math.Max(AppVersion.Revision, 0)];
        return own.AsSpan().SequenceCompareTo(parts) < 0;

        bool Unreadable()
        {
            if (wanted.Length > 0) log.Warn($"\"{wanted}\" is no version.");
            return false;
        }
    }
}
