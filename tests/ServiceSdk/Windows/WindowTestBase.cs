using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Localization;
using ServiceSdk.Settings;
using ServiceSdk.Windows;

namespace ServiceSdk.Tests.Windows;

/// <summary>The account service's windows after a start of the program.</summary>
public abstract class WindowTestBase : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand(new DateTime(2026, 5, 4, 9, 0, 0, DateTimeKind.Utc));

    protected WindowTestBase() => Windows = Start();

    protected UIManager Windows { get; private set; }

    public void Dispose()
    {
        run.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>Simulates a later start on the same files.</summary>
    protected void Restart()
    {
        Windows.Object.DestroyNow();
        Windows = Start();
    }

    protected static bool IsOpen(string name) => Scenes.FindAll<SdkWindow>().Exists(window => window.Name == name && window.IsOpen);

    /// <summary>Finds a button that can be pressed: a window that has been closed fades away.</summary>
    protected static Button Button(string name) => Find<Button>(name);

    /// <summary>Waits for a control: a card takes a moment to show its next page.</summary>
    protected static T Find<T>(string name) where T : Component
    {
        T? found = null;
        HandClock.AdvanceUntil(() => (found = Scenes.FindAll<T>().Find(one =>
            one.Name == name && one.Object.FindAbove<SdkWindow>() is not { IsOpen: false })) is not null, 0.3);
        return found!;
    }

    protected static void Press(string name) => Button(name).Click();

    private static UIManager Start()
    {
        var storage = new SettingsStorage();
        storage.Initialize();
        var windows = Templates.Copy<UIManager>();
        windows.Initialize(new LocalizationManager(["en_GB", "de_DE"], storage: storage), storage);
        return windows;
    }
}
