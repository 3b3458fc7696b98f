using System.Globalization;
using App;
using App.Figures.Connecting;
using App.Toys;
using Engine.Time;
using FigureSimulator.Figures;

namespace Journeys.Walks.Figures;

/// <summary>
/// A child with up to three figures. "figure Pelto 5.1.0 20" gives one with its firmware and battery, "friends Pelto Varno" and
/// "free Varno" are friendships from the start. "players" says that the child mostly plays with them.
/// </summary>
internal sealed class FigureWalk : Walk
{
    private const double LongestConnecting = 60;

    private readonly List<string> names = [];

    public FigureWalk(IReadOnlyList<string> setting) : base(setting)
    {
        foreach (var line in setting) Prepare(line.Split(' '));
        Truth = new(this);
        Child = new(this);
    }

    public override FigureTruth Truth { get; }
    public override FigureChild Child { get; }
    public static IFigureModelManager Registry => Get<IFigureModelManager>();
    public static bool IsFull => Registry.FigureModels.Count == FriendshipManager.MaxAllowedConnections;

    /// <summary>Whether the child plays with its figures rather than seeing to them.</summary>
    public bool IsOfPlayers { get; private set; }

    /// <summary>The figures that take part.</summary>
    public List<Figure> Figures => names.ConvertAll(Find);

    /// <summary>Also the figures that do not take part, because one that does can bring its friend.</summary>
    public IEnumerable<Figure> AllFigures => Toys.Toys.OfType<Figure>();

    /// <summary>Nuri by its own name, because it is another Pelto.</summary>
    public string NameOf(Figure figure) => figure == Toys.Nuri ? "Nuri" : figure.Kind.Name;

    /// <summary>"connect Varno" goes to the roster and taps that figure's card. The app then connects its friend too.</summary>
    protected override bool Do(string verb, string rest) => verb == "connect" ? Connect(Find(rest)) : base.Do(verb, rest);

    private void Prepare(string[] words)
    {
        switch (words)
        {
            case ["figure", var name, var firmware, var battery]:
                var numbers = Array.ConvertAll(firmware.Split('.'), static part => int.Parse(part, CultureInfo.InvariantCulture));
                (Find(name).Firmware, Find(name).Battery) = (new(numbers[0], numbers[1], numbers[2], 0), (int)Number(battery));
                names.Add(name);
                break;
            case ["friends" or "free", ..]: ToySteps.Take(Toys, words[0], string.Join(' ', words[1..])); break;
            case ["players"]: IsOfPlayers = true; break;
        }
    }

    private Figure Find(string name) => ToySteps.Find(Toys, name);

    /// <summary>Gives up after a minute, because the child may have switched Bluetooth off, or be in a level.</summary>
    private bool Connect(Figure figure)
    {
        if (Registry.IsDeviceConnected(figure.Id)) return false;
        var friend = Toys.Companions.FriendOf(figure);
        figure.SwitchOn();
        friend?.SwitchOn();
        for (var end = Clock.Now + LongestConnecting; Clock.Now < end; Wait(1))
        {
            if (Registry.IsDeviceConnected(figure.Id)) return Until(static () => Screen != UiScreenType.DevicePairing, 10);
            if (Screen == UiScreenType.DeviceRoster)
                _ = Tap($"Cards/Content/{figure.Id}") || friend is not null && Tap($"Cards/Content/{friend.Id}");
            else if (Screen == UiScreenType.DevicePairing) continue;
            else if (!Tap("ConnectionPrompt") && !Tap("Free/Connect") && !Tap("TovanBar/Card")) Child.PressHomeward();
        }
        return false;
    }
}
