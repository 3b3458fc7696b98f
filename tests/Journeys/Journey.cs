using System.Globalization;
using System.Numerics;
using App;
using App.AccountService;
using App.Configuration;
using App.Data;
using App.UI.Navigation;
using Desktop;
using Engine.Controls;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Layout;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using Journeys.Films;
using LocalServices.Hosting;
using SDL;
using ServiceSdk.Windows;
using SkiaSharp;
using static SDL.SDL3;

namespace Journeys;

/// <summary>
/// Runs the whole program offscreen with the hand-driven clock. Finds controls by name and presses them as a child would.
/// </summary>
public sealed class Journey : IDisposable
{
    private readonly ProgramRun program;
    private readonly IDisposable? acquaintance;
    private readonly Film? film;

    /// <param name="data">The user's folder; without one the journey begins with no data and keeps none.</param>
    /// <param name="services">The folder of the services, for journeys that share them.</param>
    /// <param name="isFirstStart">Whether the age gate and the first video are shown; otherwise they count as completed.</param>
    public Journey(DeviceModel? device = null, string link = "", string? data = null, string? services = null, bool isFirstStart = false,
        string? radioBus = null, bool isForDevelopers = false, AppStoreType? store = null, int density = 1)
    {
        program = ProgramRun.Start(
            new()
            {
                Device = DeviceModel.ByName(Environment.GetEnvironmentVariable("COMPANION_FILM_DEVICE") ?? "") ?? device
                    ?? DeviceModel.Tablet,
                Density = density,
                Link = link,
                Data = data,
                Services = services,
                IsOffscreen = true,
                WatchesRadio = true,
                RadioBus = radioBus ?? "unix:path=/nowhere",
                IsForDevelopers = isForDevelopers,
                Store = store,
            }, byHand: true)!;
        film = Film.OfJourney();
        if (!isFirstStart) acquaintance = NavigationEventBus.OnScreenChanging.Subscribe(static _ => GetAcquainted());
        try { HandClock.Advance(HandClock.FrameTime); }
        catch
        {
            Dispose();
            throw;
        }
    }

    public FigureSimulator.ToyBox Toys => program.Toys;
    public ServiceHost BackEnd => program.Services.Ready.Result!;

    public static bool IsChangingScreen => Services.Current?.Find<INavigationModel>()?.IsInTransition() ?? false;

    /// <summary>Waits in app time until the condition holds.</summary>
    public void WaitFor(string what, Func<bool> condition, double seconds = 30)
    {
        if (!HandClock.AdvanceUntil(condition, seconds)) Fail($"{what}: not within {seconds} s.");
    }

    /// <summary>Waits until this screen is open, stands still and can be touched.</summary>
    public void WaitFor(UiScreenType screen, double seconds = 30) => WaitFor($"{screen} is there", () => Pointers.On && !IsChangingScreen
        && Services.Current?.Find<INavigationController>()?.CurrentScreenType == screen, seconds);

    /// <summary>Waits for an active object with this name or path.</summary>
    public SceneObject Find(string name, double seconds = 30)
    {
        SceneObject? found = null;
        var (first, rest) = name.Split('/', 2) is [var start, var path] ? (start, path) : (name, null);
        WaitFor($"\"{name}\" appears", () =>
        {
            // names of popup buttons contain a "/"
            found = Scenes.FindObject(name) ?? (rest is null ? null : Scenes.FindObject(first)?.Child(rest));
            return found is { ActiveInScene: true };
        }, seconds);
        return found!;
    }

    /// <summary>Taps the middle of a control on the device once nothing covers it, and it and the screens stand still.</summary>
    public void Tap(string name, double seconds = 30) => Tap(Find(name, seconds), seconds);

    /// <inheritdoc cref="Tap(string, double)"/>
    public void Tap(Component control) => Tap(control.Object, 30);

    private void Tap(SceneObject target, double seconds)
    {
        Vector2 last = default;
        WaitFor($"\"{target.Name}\" can be tapped", () =>
        {
            var (before, now) = (last, last = Hand.Middle(target.Rect));
            return before == now && Pointers.On && !IsChangingScreen && Canvases.At(now) is { } hit && hit.Object.IsUnder(target);
        }, seconds);
        Hand.Tap(target.Rect);
    }

    /// <summary>The result of the parental gate's sum, such as "42 / 6 =".</summary>
    public static string SolveSum(SceneObject gate)
    {
        var sum = gate.AllBelow<Label>().Single(static label => label.Name == "Sum").Text.Split(' ');
        var (left, right) = (int.Parse(sum[0], CultureInfo.InvariantCulture), int.Parse(sum[2], CultureInfo.InvariantCulture));
        return $"{(sum[1] == "/" ? left / right : left * right)}";
    }

    /// <summary>The program's window comes to the front, or another one does.</summary>
    public static unsafe void Focus(bool isGained)
    {
        var happened = new SDL_Event
        {
            type = (uint)(isGained ? SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED : SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST),
        };
        SDL_PushEvent(&happened);
    }

    public void PassParentalGate()
    {
        foreach (var digit in SolveSum(Find("ParentalGate"))) Tap($"Key{digit}");
        WaitFor("the gate is open", static () => Scenes.FindObject("ParentalGate") is not { ActiveInScene: true });
    }

    public SKBitmap Look() => SKBitmap.Decode(Window.DevicePicture());

    /// <summary>Saves a picture of the whole window in the test program's folder.</summary>
    public void Keep(string name) => File.WriteAllBytes(Path.Combine(AppContext.BaseDirectory, name + ".png"), Window.Picture());

    public void Dispose()
    {
        film?.Dispose();
        acquaintance?.Dispose();
        program.Dispose();
    }

    /// <summary>Makes the user an eight-year-old child who has completed the first start.</summary>
    private static void GetAcquainted()
    {
        var (gate, onboarding) = (Services.Current!.Get<IUIManagerFacade>(), Services.Current.Get<UserOnboardingManager>());
        if (gate.GetStatus() == AgeGateStatus.Undecided)
            gate.OnClosedEvent(new()
            {
                Age = 8,
                BirthYear = Clock.UtcNow.Year - 8,
                AgeStatus = AgeGateStatus.Child,
                ResponseTimestamp = Clock.UtcNow,
            });
        if (!onboarding.HasSeenIntroVideo) onboarding.UpdateFirstTimeUserFlowToCompleted();
    }

    private static void Fail(string why)
    {
        var seen = Path.Combine(AppContext.BaseDirectory, "failed.png");
        File.WriteAllBytes(seen, Window.Picture());
        Assert.Fail($"{why} The window is in {seen}");
    }
}
