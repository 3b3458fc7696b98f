using AssetPacks;
using DeviceSdk.Devices;
using DeviceSdk.FirmwareUpgrade;
using DeviceSdk.Manager;
using DeviceSdk.Messages;
using Engine;
using Engine.Time;
using FigureSimulator.Figures;
using FigureSimulator.Hubs;
using FigureSimulator.Toys;

namespace FigureSimulator.Tests;

/// <summary>
/// Upgrades toys one after the other, from the device manager to the toy, while one kind of fault occurs. Records how each upgrade
/// ended and in which state the toy was afterwards.
/// </summary>
internal sealed class UpgradeTrials : IDisposable
{
    private const double LongestUpgrade = 300;

    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly ToyBox box = new();
    private readonly IZEKODeviceManager manager = ZEKODeviceManager.Initialize();
    private readonly Random random;
    private readonly List<string> heard = [];
    private int number;

    public UpgradeTrials(int seed)
    {
        random = new(seed);
        manager.OnDeviceFlashFailed += (code, text) => heard.Add($"{code}: {text}");
        manager.OnDeviceFlashStateUpdated += state =>
        {
            if (state == DeviceFlashState.FlashingCompleted) heard.Add("completed");
        };
        HandClock.Advance(0.1);
    }

    public enum Target { AssetPack, FigureFirmware, HubFirmware }

    public enum Fault { None, WeakRadio, LinkLost, PowerLost, BadMemory, RefusedBeforehand, RefusedAfterwards, RefusedAtStart }

    /// <param name="Ended">"completed", or code and text of the failure; empty when the upgrade reported neither.</param>
    /// <param name="IsAsStated">Whether the upgrade ended as it has to with this fault.</param>
    /// <param name="IsWrongAccepted">Whether the toy runs an image that differs from the one sent, or accepted one that it should
    /// have refused.</param>
    /// <param name="IsLost">Whether a second upgrade failed although no fault occurred any more.</param>
    public readonly record struct Outcome(Target Target, Fault Fault, string Ended, bool IsAsStated, bool IsWrongAccepted, bool IsLost);

    public Outcome RunRandom() => Run((Target)random.Next(3), (Fault)random.Next(8));

    public Outcome Run(Target target, Fault fault)
    {
        HubToy toy = target == Target.HubFirmware ? box.Hub : new[] { box.Pelto, box.Varno, box.Lirra }[random.Next(3)];
        var (image, version) = NewImage(target, toy);
        toy.Trouble = TroubleOf(fault, target, image.Length);
        var ended = Upgrade(toy, image);
        var isWrong = IsWrong(toy, target, image, version, isAccepted: ended == "completed");

        var isLost = false;
        if (ended != "completed")
        {
            toy.Trouble = new();
            (image, version) = NewImage(target, toy);
            isLost = Upgrade(toy, image) != "completed" || IsWrong(toy, target, image, version, isAccepted: true);
        }
        return new(target, fault, ended, ended == Stated(target, fault), isWrong, isLost);
    }

    public void Dispose()
    {
        OADFirmwareUpgradeProcess.UpdateMode = OADFirmwareUpgradeProcess.UpdateStartMode.ViaDirectOADMode;
        box.Dispose();
        run.Dispose();
    }

    /// <summary>How an upgrade has to end with this fault.</summary>
    private static string Stated(Target target, Fault fault) => (target, fault) switch
    {
        (_, Fault.None) or (not Target.HubFirmware, Fault.WeakRadio) => "completed",
        (Target.HubFirmware, Fault.WeakRadio) => "General: Progress is too slow. Aborting.",
        (Target.HubFirmware, Fault.LinkLost or Fault.PowerLost) => "",
        (Target.HubFirmware, Fault.RefusedBeforehand) => "General: Could not clear memory (error code: 1)",
        (Target.HubFirmware, Fault.RefusedAtStart) => "General: Could not initiate loader (error code: 1)",
        (Target.HubFirmware, _) => "General: Transfer failed :-( (checksum error)",
        (_, Fault.LinkLost or Fault.PowerLost) =>
            "DisconnectedDuringDownload: Flashing of OAD device failed with: DisconnectedDuringDownload",
        (_, Fault.RefusedBeforehand) => "TransferFailed: Flashing of OAD device failed with: HeaderFailed",
        (_, Fault.RefusedAtStart) => "TransferFailed: Flashing of OAD device failed with: CompleteFeedbackFailed",
        _ => "TransferFailed: Flashing of OAD device failed with: ImageTransferFailed",
    };

    private Trouble TroubleOf(Fault fault, Target target, int length)
    {
        var isHub = target == Target.HubFirmware;
        var packets = length / (isHub ? FirmwareUpgradeProcess.MAX_DATA_PAYLOAD_SIZE : 240);
        var place = random.Next(1, packets + 1);
        // A figure has to cope with a weak radio together with any other fault.
        var isWeak = fault == Fault.WeakRadio || !isHub && fault != Fault.None;
        return new()
        {
            LosesPackets = !isWeak ? 0 : isHub ? 0.3 : 0.05,
            RepeatsRequests = isWeak ? 0.1 : 0,
            AsksOutOfOrder = isWeak ? 0.1 : 0,
            AnswersLate = isWeak ? 0.02 : 0,
            LosesLinkAt = fault == Fault.LinkLost ? place : null,
            LosesPowerAt = fault == Fault.PowerLost ? place : null,
            RemembersWronglyAt = fault == Fault.BadMemory ? place : null,
            Refuses = fault switch
            {
                Fault.RefusedBeforehand => Refusal.Beforehand,
                Fault.RefusedAfterwards => Refusal.Afterwards,
                Fault.RefusedAtStart => Refusal.AtStart,
                _ => Refusal.None,
            },
            Random = new(random.Next()),
        };
    }

    /// <summary>Makes a different image each time, so that an old one cannot pass for the new one.</summary>
    private (byte[] Image, string Version) NewImage(Target target, HubToy toy)
    {
        number++;
        var size = random.Next(1000, 40_000);
        var revision = new ZEKORevision(5, 2, number / 10_000, number % 10_000);
        if (target == Target.FigureFirmware) return (FigureFirmware.Image(revision, size), revision.RevisionString);
        if (target == Target.HubFirmware) return (HubFirmware.Image(toy.Type, revision, size), revision.RevisionString);
        var contents = new byte[size];
        random.NextBytes(contents);
        var version = new VersionModel(11, 0, 0, number);
        var pack = new StrippedAssetPack(version, ((Figure)toy).Kind.TovanId, performFormat: number % 2 == 0);
        pack.Add(new AssetPackageAddEntry(7, (ushort)AssetType.General, contents, 0, size));
        return (pack.ToOadPackage(), version.ToString());
    }

    private string Upgrade(HubToy toy, byte[] image)
    {
        var device = Connect(toy);
        OADFirmwareUpgradeProcess.UpdateMode = (OADFirmwareUpgradeProcess.UpdateStartMode)random.Next(2);
        heard.Clear();
        manager.FlashFirmware(device.DeviceID, FlashCompletionAction.AdvertiseNewImage, image, toy.Type.DeviceSystemType,
            toy.Type.SystemDeviceNumber, null);
        HandClock.Advance(1.1); // hubs begin an upgrade after a second
        if (!HandClock.AdvanceUntil(() => manager.FlashState == DeviceFlashState.Idle && manager.GetFlashProcess() is null, LongestUpgrade))
        {
            manager.StopFirmwareUpgradeProcess();
            return "never ended";
        }
        HandClock.Advance(4); // the toy restarts with the new image now
        return string.Join(", then ", heard);
    }

    private static bool IsWrong(HubToy toy, Target target, byte[] image, string version, bool isAccepted)
    {
        var accepted = toy is Figure figure ? figure.ImageReceiver.Accepted : ((Hub)toy).Accepted;
        var runs = target == Target.AssetPack
            ? VersionModel.FromUInt32(((Figure)toy).Versions.AssetPack).ToString()
            : toy.Firmware.RevisionString;
        return isAccepted != (runs == version) || isAccepted != (accepted?.AsSpan().StartsWith(image) == true);
    }

    private IZEKODevice Connect(HubToy toy)
    {
        toy.SwitchOn();
        manager.Scan();
        IZEKODevice? Found() => manager.Devices.FirstOrDefault(device => device.DeviceID == toy.Id);
        if (!HandClock.AdvanceUntil(() => Found() is { State: DeviceState.DisconnectedAdvertising or DeviceState.InterrogationFinished },
            atMost: 30))
            throw new InvalidOperationException($"{toy.Name} is not found.");
        var device = Found()!;
        if (device.State == DeviceState.DisconnectedAdvertising) manager.ConnectToDevice(device);
        if (!HandClock.AdvanceUntil(() => device.State == DeviceState.InterrogationFinished, atMost: 30))
            throw new InvalidOperationException($"{toy.Name} cannot be connected: {device.State}.");
        return device;
    }
}
