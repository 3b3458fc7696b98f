using App;
using App.Data;
using App.Toys;
using App.UI.Navigation;
using Engine.Input;
using Engine.Objects;
using InstructionsPlatform.Experience.Testing;
using InstructionsPlatform.PartsPanel;

namespace Journeys.Walks.Building;

/// <summary>
/// A child with building instructions, and perhaps a figure, Pelto. "way 81304 Meadow Dragon" names a path that it builds; with
/// "connected" it begins with its figure, and if it is "busy" it stays in the instructions and presses quickly.
/// </summary>
internal sealed class BuildingWalk : Walk
{
    public BuildingWalk(IReadOnlyList<string> setting) : base(setting)
    {
        Truth = new(this);
        Child = new(this, setting);
    }

    public override BuildingTruth Truth { get; }
    public override BuildingChild Child { get; }

    /// <summary>The coins that the figure has collected.</summary>
    public int Coins { get; private set; }

    /// <summary>Whether a level may have ended unheard.</summary>
    public bool HasLostPlay { get; private set; }

    protected override void Started() => TestingInterface.Open();

    protected override bool Do(string verb, string rest)
    {
        var words = rest.Split(' ');
        switch (verb)
        {
            case "next": return PressNext((int)Number(words[0]), Number(words[1]));
            case "key" when Shown.Now is null: return false; // a child presses when it sees a step
            case "choose": return Choose(words[0], twice: words.Length > 1);
            case "slide": return Slide(Number(rest));
            case "turn": Hand.Drag(At(0.6, 0.55), At(Number(words[0]), Number(words[1]))); break;
            case "zoom": Hand.Turn(new(0, (float)Number(rest)), At(0.6, 0.55)); break;
            case "at": Hand.Tap(At(Number(words[0]), Number(words[1]))); break;
            case "parts":
                if (Scenes.FindAny<ElementOverviewPresentation>() is not { Object.ActiveInScene: true }) return false;
                Hand.Tap(At(Number(rest), 0.5));
                break;
            case "page": Get<INavigationController>().GoToTrainingPage(rest, navigateToExerciseId: null); break;
            case "add": Get<IDataManager>().AddToDigitalCollection(rest); break;
            case "remove":
                if (Screen != UiScreenType.FieldUi || Journey.IsChangingScreen) return false;
                Get<IDataManager>().RemoveFromDigitalCollection(rest);
                break;
            case "give-away": return GiveAway();
            case "connect": return Connect();
            case "coin":
                if (!base.Do(verb, rest)) return false;
                Coins++;
                break;
            case "off":
                HasLostPlay = true;
                return base.Do(verb, rest);
            default: return base.Do(verb, rest);
        }
        return true;
    }

    protected override void StartAgain(bool isKilled)
    {
        HasLostPlay = true;
        base.StartAgain(isKilled);
    }

    private bool PressNext(int times, double pause)
    {
        for (; times > 0; times--)
        {
            if (!Tap("/Next")) return false;
            Wait(pause);
        }
        return true;
    }

    /// <summary>Taps a card of those after the last step.</summary>
    private bool Choose(string number, bool twice) =>
        Pressable.All().Find(one => one.Name.Contains("/Choice ", StringComparison.Ordinal)
            && one.Name.EndsWith(number, StringComparison.Ordinal)) is { } card && Tap(card.Name, twice);

    /// <summary>Removes the set whose page is open, as a child does it.</summary>
    private bool GiveAway()
    {
        foreach (var name in (string[])["/Manage", "Set/Action", "/Remove"])
        {
            if (!Until(() => Tap(name), 2)) return false;
            Wait(1);
        }
        return true;
    }

    private bool Connect()
    {
        Toys.Pelto.Firmware = new(5, 1, 7, 0);
        Toys.Pelto.SwitchOn();
        return Until(() => Tap("TovanBar/ConnectionPrompt"), 2) && Until(() => Tap("Content/" + Toys.Pelto.Id), 20)
            && Until(static () => Get<IFigureModelManager>().IsFigureConnected, 20);
    }
}
