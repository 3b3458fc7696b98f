using System.Globalization;
using System.Numerics;
using App;
using App.Figures.Connecting.Screens;
using App.UI.Navigation;
using App.Utility.Texts;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using FigureSimulator;
using InstructionsPlatform.Navigation;
using LocalServices.Hosting;
using Newtonsoft.Json.Linq;
using ServiceSdk.Localization;

namespace Journeys.Walks;

/// <summary>
/// A child with its device and toys, in steps that can be written down and taken again: "tap DeviceRoster/Back", "off Varno", "wait 12.5",
/// "kill". A step that is not possible at the moment does nothing. Each kind of walk adds steps of its own.
/// </summary>
internal abstract class Walk : IDisposable
{
    public const string LinkStart = "https://companion.example/go/";

    /// <summary>The seconds between two looks at the screen.</summary>
    protected const double Look = 0.25;

    private readonly string folder = Directory.CreateTempSubdirectory("companion-walk-").FullName;
    private readonly DeviceModel device;
    private Journey journey = null!;
    private int kills;
    private bool isAway;

    /// <param name="setting">"phone" or "tablet", perhaps "start LINK", and what the kind of walk adds.</param>
    protected Walk(IReadOnlyList<string> setting)
    {
        device = DeviceModel.ByName(setting.Contains("phone") ? "phone" : "tablet")!;
        Data = DeviceNamed("device");
        Start(setting.FirstOrDefault(static line => line.StartsWith("start ", StringComparison.Ordinal))?[6..] ?? "");
    }

    /// <summary>Raised with each remark for the walk's course.</summary>
    public event Action<string>? Noted;

    public abstract WalkTruth Truth { get; }
    public abstract WalkChild Child { get; }

    public static UiScreenType Screen => Services.Current?.Find<INavigationController>()?.CurrentScreenType ?? 0;
    public static T Get<T>() where T : class => Services.Current!.Get<T>();

    public ToyBox Toys => journey.Toys;

    /// <summary>What the community keeps.</summary>
    public JObject Community => Directory.GetFiles(ServiceFolder, "community.json", SearchOption.AllDirectories) is [var file]
        ? JObject.Parse(File.ReadAllText(file))
        : [];

    protected ServiceHost BackEnd => journey.BackEnd;

    /// <summary>What the device keeps. Another folder, and with it another device, is taken at the next start.</summary>
    protected string Data { get; set; }

    protected string ServiceFolder => Path.Combine(folder, "services");

    public void Dispose()
    {
        End();
        Directory.Delete(folder, recursive: true);
    }

    public void Note(string what) => Noted?.Invoke(what);

    /// <summary>Lets time pass, and keeps looking around.</summary>
    public void Wait(double seconds)
    {
        for (; seconds > 0; seconds -= Look)
        {
            HandClock.Advance(Math.Min(Look, Math.Max(seconds, HandClock.FrameTime)));
            Truth.Check();
        }
    }

    public bool Until(Func<bool> condition, double atMost)
    {
        for (var end = Clock.Now + atMost; Clock.Now < end; Wait(Look))
            if (condition()) return true;
        return condition();
    }

    /// <summary>Takes a step; false if it is not possible now.</summary>
    public bool Take(string step)
    {
        var (verb, rest) = step.Split(' ', 2) is [var first, var second] ? (first, second) : (step, "");
        var isPossible = Do(verb, rest);
        Wait(HandClock.FrameTime);
        return isPossible;
    }

    /// <param name="name">The button's name, or the end of it.</param>
    public virtual bool Tap(string name, bool twice = false)
    {
        if (Pressable.Find(name) is not { } button) return false;
        var at = Hand.Middle(button.Rect);
        Hand.Tap(at);
        if (!twice) return true;
        Wait(0.1);
        Hand.Tap(at);
        return true;
    }

    /// <summary>Drags the slider of the instructions.</summary>
    /// <param name="part">Of the way from the first step to the last.</param>
    public bool Slide(double part)
    {
        if (Scenes.FindAny<SliderControl>() is not { Object.ActiveInScene: true } slider) return false;
        var handle = slider.Object.AllBelow<Component>().First(static one => one.Object.Name == "Handle").Object;
        if (Canvases.At(Hand.Middle(handle.Rect)) is not { } hit || !hit.Object.IsUnder(slider.Object)) return false;
        var (low, high) = (slider.Rect.PointToWorld(new(slider.Rect.Min, 0)), slider.Rect.PointToWorld(new(slider.Rect.Max, 0)));
        Hand.Drag(Hand.Middle(handle.Rect), new(low.X + (high.X - low.X) * (float)part, (low.Y + high.Y) / 2), 0.3);
        return true;
    }

    protected virtual bool Do(string verb, string rest)
    {
        switch (verb)
        {
            case "tap" or "tap-twice": return Tap(rest, verb == "tap-twice");
            case "back": Hand.Strike((int)Key.Escape); break;
            case "key": Hand.Strike((int)Enum.Parse<Key>(rest)); break;
            case "type": Hand.Type(rest); break;
            case "drag": Drag(rest); break;
            case "wait": Wait(Number(rest)); break;
            case "link": Get<IDeepLinkingManager>().ActivateDebugDeepLink(LinkStart + rest); break;
            case "network": Device.HasNetwork = rest == "on"; break;
            case "charge": Device.BatteryLevel = (float)Number(rest) / 100; break;
            case "leave" or "return": return Focus(away: verb == "leave");
            case "grown-up": return PassParentalGate();
            case "kill" or "quit": StartAgain(isKilled: verb == "kill"); break;
            case "language": // these pages lead to the one on which it is chosen; the community's posts are loaded anew afterwards
                if (Screen is not (UiScreenType.FieldUi or UiScreenType.PlayCenter)) return false;
                LocalizationManagerFacade.ChangeLanguage(Locale.Parse(rest));
                break;
            case "weeks": // until the program is used again
                HandClock.Turn(TimeSpan.FromDays(7 * Number(rest)));
                StartAgain(isKilled: false);
                break;
            case "picture": journey.Keep(rest); break;
            case "look": Note(string.Join(", ", Pressable.All().Select(static button => button.Name))); break;
            default: return ToySteps.Take(Toys, verb, rest);
        }
        return true;
    }

    /// <summary>Called whenever the program is about to start.</summary>
    protected virtual void Starting() { }

    /// <summary>Called whenever the program has started.</summary>
    protected virtual void Started() { }

    /// <summary>Ends the program and starts it again. After a kill it finds only what had been written by then.</summary>
    protected virtual void StartAgain(bool isKilled)
    {
        var (now, hadNetwork) = (Clock.UtcNow, Device.HasNetwork);
        var toys = Toys.Toys.Select(static toy => (toy.IsOn, toy.Battery, toy.Metres)).ToArray();
        if (isKilled)
        {
            var left = Data;
            Data = DeviceNamed($"device-{++kills}");
            Copy(left, Data);
        }
        End();
        Start(link: "");
        HandClock.Turn(now - Clock.UtcNow + TimeSpan.FromSeconds(20)); // every start sets the clock back to the same time
        Device.HasNetwork = hadNetwork;
        foreach (var (toy, (isOn, battery, metres)) in Toys.Toys.Zip(toys))
        {
            (toy.Battery, toy.Metres) = (battery, metres);
            if (isOn) toy.SwitchOn();
        }
        Truth.StartAgain();
    }

    protected static double Number(string text) => double.Parse(text, CultureInfo.InvariantCulture);

    /// <summary>A point by its parts of the screen's width and height, from the bottom left.</summary>
    protected static Vector2 At(double x, double y) => new(Device.Pixels.X * (float)x, Device.Pixels.Y * (float)y);

    protected string DeviceNamed(string name) => Path.Combine(folder, name);

    private void Start(string link)
    {
        isAway = false;
        Starting();
        journey = new(device, link, data: Data, services: ServiceFolder);
        HandClock.AdvanceUntil(static () => Screen != 0, 20);
        // The roster's film would take most of the time.
        ((NavigationScreenDeviceRosterView)Get<NavigationView>().GetScreenFromType(UiScreenType.DeviceRoster)).videoAddress = "";
        Started();
        if (link.Length == 0) journey.WaitFor("the start screen", static () => Pressable.Find("Intro/Start") is not null);
    }

    private void End()
    {
        journey.Dispose();
        Truth.HearErrors();
    }

    private static void Copy(string from, string to)
    {
        foreach (var file in Directory.GetFiles(from, "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(to, Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            try { File.Copy(file, copy); }
            catch (IOException) { } // what the running program holds, or a temporary file of a save that has just ended
        }
    }

    /// <summary>Another window comes in front of the program, which runs on, or goes away again.</summary>
    private bool Focus(bool away)
    {
        if (isAway == away) return false;
        isAway = away;
        Journey.Focus(!away);
        return true;
    }

    /// <summary>Drags across the middle half of the screen.</summary>
    private static void Drag(string where)
    {
        var (from, to) = where switch
        {
            "left" => (At(0.75, 0.5), At(0.25, 0.5)),
            "right" => (At(0.25, 0.5), At(0.75, 0.5)),
            "up" => (At(0.5, 0.25), At(0.5, 0.75)),
            _ => (At(0.5, 0.75), At(0.5, 0.25)),
        };
        Hand.Drag(from, to);
    }

    /// <summary>Types the sum's result, which is wrong if somebody has typed before.</summary>
    protected static bool PassParentalGate()
    {
        if (Scenes.FindObject("ParentalGate") is not { ActiveInScene: true } gate) return false;
        foreach (var digit in Journey.SolveSum(gate))
            if (Pressable.Find($"Key{digit}") is { } key) Hand.Tap(key.Rect);
        return true;
    }
}
