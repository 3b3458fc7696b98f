using App.Utility;
using AssetPacks;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using FigureSimulator;
using FigureSimulator.Figures;
using FigureSimulator.Hubs;
using FigureSimulator.Toys;

namespace Desktop.Bench;

/// <summary>New software for the toys, and what can go wrong with it.</summary>
internal sealed class UpdatePanel : Component
{
    private const float Left = 12, Width = 368;

    // Slow enough to be watched.
    private const int BytesPerSecond = 60_000;

    /// <summary>A packet in the middle of most images that the app sends.</summary>
    private const int Half = 200;
    private static readonly (string Name, Func<HubToy, int, Trouble> Make)[] troubles =
    [
        ("All goes well", static (_, _) => None),
        // A hub does not ask again for what is lost: the radio repeats it, so that only the answers are late.
        ("Weak radio", static (toy, _) => toy is not Figure
            ? new() { AnswersLate = 1 }
            : new()
            {
                BytesPerSecond = BytesPerSecond,
                LosesPackets = 0.05,
                RepeatsRequests = 0.1,
                AsksOutOfOrder = 0.1,
                AnswersLate = 0.01,
            }),
        ("Link breaks", static (_, half) => new() { BytesPerSecond = BytesPerSecond, LosesLinkAt = half }),
        ("Power fails", static (_, half) => new() { BytesPerSecond = BytesPerSecond, LosesPowerAt = half }),
        ("Bad memory", static (_, half) => new() { BytesPerSecond = BytesPerSecond, RemembersWronglyAt = half }),
        ("Refuses", static (_, _) => new() { Refuses = Refusal.Beforehand }),
        ("Falls silent", static (_, half) => new() { BytesPerSecond = BytesPerSecond, FallsSilentAt = half }), // only figures
    ];

    private readonly ToyUpdate update = new();
    private HubToy[] toys = [];
    private int[] troublesOfToys = [];
    private DropDown chosen = null!, trouble = null!;
    private Label versions = null!, words = null!, percent = null!;
    private Shape bar = null!;
    private Button pack = null!, firmware = null!, makeOld = null!, stop = null!;
    private bool isOld = true, wasTaken;

    private HubToy Toy => toys[chosen.Value];

    public ToyBox Box { get; set; } = null!;

    /// <summary>How toys take new software unless something else is chosen.</summary>
    public static Trouble None => new() { BytesPerSecond = BytesPerSecond };

    /// <summary>Gives new firmware to a toy that has none; while another update runs, only chooses the toy.</summary>
    public void Repair(HubToy toy)
    {
        chosen.SetSilently(Array.IndexOf(toys, toy));
        ShowToy();
        StartFirmware();
    }

    protected override void Created()
    {
        toys = [.. Box.Toys.OfType<HubToy>()];
        troublesOfToys = new int[toys.Length];
        chosen = Object.PutSmallDropDown("Toy", [.. toys.Select(ToyCard.NameOf)]).At(Left, 2, 180, 32);
        chosen.Changed += _ => ShowToy();
        trouble = SmallBuilding.PutSmallDropDown(Object, "Trouble", TroublesOf(Toy)).At(200, 2, 180, 32);
        trouble.Changed += index =>
        {
            troublesOfToys[chosen.Value] = index;
            Toy.Trouble = troubles[index].Make(Toy, Half); // also for an update by the app
        };
        versions = Object.PutText("").At(Left, 38, Width, 20);

        pack = Button(0, "Asset pack", () => Start(ToyUpdate.NewAssetPack((Figure)Toy)));
        firmware = Button(1, "Firmware", StartFirmware);
        makeOld = Button(2, "Make old", () => ToyUpdate.MakeOld(Toy));
        stop = Button(3, "Stop", () => update.Stop());

        Object.Put<Shape>("Track", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Silver)).At(Left, 108, Width, 10);
        bar = Object.Put<Shape>("Progress", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = ColorLibrary.Progress;
        }).At(Left, 108, 0, 10);
        words = Object.PutText("").At(Left, 124, 310, 20);
        percent = Object.PutText("", weight: 700, align: TextAlign.Right).At(330, 124, 50, 20);

        Button Button(int place, string text, Action action)
        {
            var button = Object.PutSmallButton(text).At(Left + 94 * place, 62, 86, 36);
            button.Clicked += action;
            return button;
        }
    }

    protected override void Enabled()
    {
        update.Changed += GrowOld;
        foreach (var toy in toys) toy.Changed += GrowOld;
    }

    protected override void Disabled()
    {
        update.Changed -= GrowOld;
        foreach (var toy in toys) toy.Changed -= GrowOld;
    }

    protected override void Destroyed() => update.Dispose();

    protected override void Late()
    {
        if (!isOld && wasTaken == update.IsRoadTaken) return;
        (isOld, wasTaken) = (false, update.IsRoadTaken);
        var isFree = Toy.IsOn && !update.IsRunning && !wasTaken;
        versions.Text = Toy is Figure figure
            ? $"{"Pack".Local()} {VersionModel.FromUInt32(figure.Versions.AssetPack)}, {"Firmware".Local()} {figure.Firmware}"
            : $"{"Firmware".Local()} {Toy.Firmware}";
        var isAboutToy = update.IsRunning || update.Toy == Toy; // the result of another toy's update does not belong here
        words.Text = isAboutToy ? update.Words.Local() : "";
        words.Tint = update.HasFailed ? ColorLibrary.DarkRed : ColorLibrary.AlmostBlack;
        percent.Text = isAboutToy && update.Words.Length > 0 ? Words.Percent((int)update.Percent) : "";
        bar.Rect.SetWidth(isAboutToy ? Width * update.Percent / 100 : 0);
        pack.Usable = isFree && Toy is Figure;
        firmware.Usable = isFree;
        makeOld.Usable = isFree;
        stop.Usable = update.IsRunning;
    }

    private void ShowToy()
    {
        trouble.Options = TroublesOf(Toy);
        trouble.SetSilently(troublesOfToys[chosen.Value]);
        GrowOld();
    }

    private void StartFirmware() => Start(ToyUpdate.NewFirmware(Toy));

    private void Start(byte[]? image)
    {
        if (image is null) return;
        var packets = image.Length / (Toy is Figure ? 240 : 14);
        Toy.Trouble = troubles[trouble.Value].Make(Toy, packets / 2);
        update.Start(Toy, image).Unawaited();
    }

    private static string[] TroublesOf(HubToy toy) =>
        [.. troubles[..(toy is Figure ? ^0 : ^1)].Select(static trouble => trouble.Name.Local())];

    private void GrowOld() => isOld = true;
}
