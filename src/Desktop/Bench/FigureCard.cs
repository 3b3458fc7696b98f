using App.Toys.Levels;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using FigureSimulator.Figures;

namespace Desktop.Bench;

internal sealed class FigureCard : ToyCard
{
    private const string TagIcon = "M8 10 A4 4 0 0 1 12 6 H24 L42 24 A4 4 0 0 1 42 28 L28 42 A4 4 0 0 1 24 42 L8 26 Z M17 15 V15.1",
        FinishIcon = "M8 41 V23 A16 16 0 0 1 40 23 V41 M17 28 L22 33 L31 23";

    private static readonly OutfitValue[] others =
    [
        OutfitValue.RotorOutfit, OutfitValue.FoxOutfit, OutfitValue.EmberOutfit, OutfitValue.BuilderOutfit, OutfitValue.PolarOutfit,
        OutfitValue.QuovalOutfit, OutfitValue.HoneyOutfit, OutfitValue.PondOutfit, OutfitValue.CleanerOutfit, OutfitValue.FrostOutfit,
    ];

    private Figure figure = null!;
    private OutfitValue[] wardrobe = [];
    private TagId[] portals = [];
    private DropDown costume = null!;
    private GameModeEventData[] gameModes = [];
    private DropDown gameMode = null!;
    private Button[] buttons = [];
    private Picture coin = null!;

    public static void Put(SceneObject parent, Figure figure) => Put<FigureCard>(parent, figure, height: 194, card => card.figure = figure);

    protected override void Build()
    {
        base.Build();
        FigureFace.Put(Object, figure, 12, 12);
        wardrobe = [figure.Kind.Everyday, .. others];
        costume = Object.PutSmallDropDown("Costume",
            [.. wardrobe.Select(piece => piece == figure.Kind.Everyday ? "Everyday" : piece.Word())]).At(202, 18, 114, 32);
        costume.Changed += index => figure.Costume = wardrobe[index];
        portals =
        [
            figure.Kind.StartPortal, TagId.SpecialPortalDash30, TagId.SpecialPortalSpeedRun,
            TagId.SpecialPortalCannon, TagId.StartPortalDuskhall, TagId.SpecialPortalLirraFort,
        ];
        buttons =
        [
            Button(0, "Level", LineIcon.Play, StartLevel),
            Button(1, "Coin", null, figure.CollectCoin),
            Button(2, "Tag", TagIcon, StartElsewhere),
            Button(3, "Finish", FinishIcon, figure.Finish),
            PutSecond("Find", 12, 62, figure.MeetSomething),
            PutSecond("Race", 80, 62, figure.StartRace),
            PutSecond("Caught", 148, 80, figure.GetCaught),
        ];
        var all = GameModeEventDataCollection.Load();
        gameModes = [all.NoGameMode!, .. all.AllGameModes.Where(mode => mode != all.NoGameMode).Reverse()]; // the app shows the last first
        gameMode = Object.PutSmallDropDown("Game mode", [.. gameModes.Select(NameOf)]).At(234, 146, 146, 36);
        gameMode.Changed += index => figure.EnterGameMode(gameModes[index].GameModeActiveHex);
        coin = buttons[1].Content!.PutPicture("pictures/coin");
        coin.Object.ChildIndex = 0;
        coin.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (22, 22));

        static string NameOf(GameModeEventData mode) => mode.GameModeViewData is { } look ? Words.OfApp(look.Title) : "No game";

        Button Button(int place, string text, string? icon, Action action)
        {
            var button = Object.PutSmallButton(text, icon).At(12 + 94 * place, 104, 86, 36);
            button.Clicked += action;
            return button;
        }

        Button PutSecond(string text, float x, float width, Action action)
        {
            var button = Object.PutSmallButton(text).At(x, 146, width, 36);
            button.Clicked += action;
            return button;
        }
    }

    protected override void Refresh()
    {
        base.Refresh();
        costume.SetSilently(Array.IndexOf(wardrobe, figure.Costume));
        gameMode.SetSilently(Array.FindIndex(gameModes, mode => mode.GameModeActiveHex == figure.GameMode));
        (costume.Usable, gameMode.Usable) = (figure.IsOn, figure.IsOn);
        var isFree = figure.IsOn && !figure.IsInLevel && !figure.IsInRace;
        bool[] canBePressed =
        [
            isFree, figure.IsInLevel, isFree, figure.IsInLevel || figure.IsInRace, figure.IsInLevel, isFree, figure.CanBeCaught,
        ];
        foreach (var (button, canBe) in buttons.Zip(canBePressed)) button.Usable = canBe;
        coin.Tint = Color.White with { A = figure.IsInLevel ? 1 : 0.4f };
    }

    protected override string State() =>
        figure is { IsInLevel: true, IsConnected: true } ? "Coins".With($"{figure.Coins}") : base.State();

    /// <summary>Each press puts the figure on another start tag; its further levels start there, too.</summary>
    private void StartElsewhere() => figure.StartLevel(portals[(Array.IndexOf(portals, figure.LastTag) + 1) % portals.Length]);

    private void StartLevel() => figure.StartLevel(portals.Contains(figure.LastTag) ? figure.LastTag : figure.Kind.StartPortal);
}
