using Bridges.Bluetooth;
using Bridges.Permissions;
using FigureSimulator.Figures;
using FigureSimulator.Hubs;
using FigureSimulator.Radio;
using FigureSimulator.Remarks;
using FigureSimulator.Toys;

namespace FigureSimulator;

/// <summary>
/// All simulated toys and the air between them and the app. Made before Bluetooth is first used, it takes the place of
/// the native modules. The toys start switched off.
/// </summary>
public sealed class ToyBox : IDisposable
{
    private readonly BluetoothModule module;
    private readonly SimulatedPermissions permissions;

    public ToyBox()
    {
        Toys = [Pelto, Nuri, Varno, Lirra, Hub, BrokenHub];
        module = new BluetoothModule(Toys);
        permissions = new SimulatedPermissions(module);
        Companions = new Companions([Pelto, Varno, Lirra, Nuri]); // their order is part of the stored friendship codes
        Companions.Befriend(Varno, Lirra);
        BrokenHub.LoseFirmware();
        foreach (var figure in Toys.OfType<Figure>()) FigureMemory.Attach(figure);
        Companions.ForgetLonelyCodes(); // the program may have been closed in the middle of a game
        module.Traced += text =>
        {
            if (Remarked is { } listeners && Remark.Of(text, Toys) is { } remark) listeners(remark);
        };
        module.FoundNew += toy => Remarked?.Invoke(Remark.Calls(toy));
        TRILNative.Instance = module;
        PermissionsFragment.instance = permissions;
    }

    /// <summary>Each text between the app and the Bluetooth module, in the order in which they pass.</summary>
    public event Action<ModuleText>? TextPassed
    {
        add => module.Traced += value;
        remove => module.Traced -= value;
    }

    /// <summary>Raised with a description of each such text.</summary>
    public event Action<Remark>? Remarked;

    /// <summary>The friendships among the figures.</summary>
    public Companions Companions { get; }

    /// <summary>A figure without friends.</summary>
    public Figure Pelto { get; } = new(FigureKind.Pelto, "02:00:00:00:00:01");

    /// <summary>Friend of <see cref="Lirra"/>.</summary>
    public Figure Varno { get; } = new(FigureKind.Varno, "02:00:00:00:00:02");
    public Figure Lirra { get; } = new(FigureKind.Lirra, "02:00:00:00:00:03");

    /// <summary>Another Pelto without friends.</summary>
    public Figure Nuri { get; } = new(FigureKind.Pelto, "02:00:00:00:00:04", "Nuri");
    public Hub Hub { get; } = new("02:00:00:00:00:05", "Hub");

    /// <summary>A hub whose last update failed: it waits in its flash loader.</summary>
    public Hub BrokenHub { get; } = new("02:00:00:00:00:06", "Hub2");

    /// <summary>The first two can play together, so that a first try of two figures succeeds.</summary>
    public IReadOnlyList<Toy> Toys { get; }

    /// <summary>The Bluetooth switch of the app's device.</summary>
    public bool IsBluetoothOn
    {
        get => module.IsSwitchedOn;
        set
        {
            if (module.IsSwitchedOn == value) return;
            module.IsSwitchedOn = value;
            permissions.TellFeature(FeatureTypeExtensions.BLUETOOTH_IDENTIFIER);
        }
    }

    public void Dispose()
    {
        Companions.Dispose();
        module.Dispose();
        foreach (var toy in Toys.OfType<IDisposable>()) toy.Dispose();
    }
}
