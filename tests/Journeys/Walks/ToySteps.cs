using System.Globalization;
using App.Toys.Levels;
using FigureSimulator;
using FigureSimulator.Figures;
using FigureSimulator.Toys;

namespace Journeys.Walks;

/// <summary>
/// What a child does with its figures: "on Varno", "battery Pelto 20", "collect Lirra", "mode Pelto gnarlok", "friends Pelto Nuri". Nuri is
/// another Pelto.
/// </summary>
internal static class ToySteps
{
    /// <summary>The troubles that an update can have.</summary>
    public static readonly string[] Troubles = ["refuses", "damaged", "lazy", "unlinked", "silent", "dark", "none"];

    /// <summary>The codes of the game modes that a child can choose at a figure itself, by their names in the usage statistics.</summary>
    public static IReadOnlyDictionary<string, int> GameModes => GameModeEventDataCollection.Load().AllGameModes
        .ToDictionary(static mode => mode.AnalyticsString, static mode => mode.GameModeActiveHex);

    public static Figure Find(ToyBox toys, string name) =>
        name == "Nuri" ? toys.Nuri : toys.Toys.OfType<Figure>().First(figure => figure.Kind.Name == name);

    /// <summary>Takes a step; false if it is not possible now.</summary>
    public static bool Take(ToyBox toys, string verb, string rest)
    {
        if (verb == "bluetooth")
        {
            toys.IsBluetoothOn = rest == "on";
            return true;
        }
        var (name, value) = rest.Split(' ') is [var first, var second] ? (first, second) : (rest, "");
        var figure = Find(toys, name);
        switch (verb)
        {
            case "on": figure.SwitchOn(); break;
            case "off": figure.SwitchOff(); break;
            case "vanish": figure.Vanish(); break;
            case "far": figure.Metres = Toy.Range + 1; break;
            case "near": figure.Metres = 1; break;
            case "battery": figure.Battery = int.Parse(value, CultureInfo.InvariantCulture); break;
            case "trouble": figure.Trouble = Make(value); break;
            case "friends": toys.Companions.Befriend(figure, Find(toys, value)); break;
            case "free": toys.Companions.Part(figure); break;
            case "mode" when !figure.IsOn: return false;
            case "mode": figure.EnterGameMode(GameModes[value]); break;
            case "begin" or "race" when !figure.IsOn || figure.IsInLevel: return false;
            case "begin": figure.StartLevel(); break;
            case "race": figure.StartRace(); break;
            case "coin" or "collect" or "caught" or "finish" when !figure.IsInLevel: return false;
            case "coin": figure.CollectCoin(); break;
            case "collect": figure.MeetSomething(); break;
            case "caught": figure.GetCaught(); break;
            case "finish": figure.Finish(); break;
            default: throw new ArgumentException($"Nobody knows the step {verb}.");
        }
        return true;
    }

    private static Trouble Make(string what) => what switch
    {
        "refuses" => new() { Refuses = Refusal.Beforehand },
        "damaged" => new() { Refuses = Refusal.Afterwards },
        "lazy" => new() { Refuses = Refusal.AtStart },
        "unlinked" => new() { LosesLinkAt = 100 },
        "silent" => new() { FallsSilentAt = 100 },
        "dark" => new() { LosesPowerAt = 100 },
        _ => new(),
    };
}
