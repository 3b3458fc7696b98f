using System.Buffers.Binary;
using DeviceSdk.Figures;
using DeviceSdk.Messages;
using FigureSimulator.Hubs;

namespace FigureSimulator.Figures;

/// <summary>The versions that a figure reports of what it runs.</summary>
/// <param name="AssetPack">Four parts in one number, as are the next two.</param>
public readonly record struct FigureVersions(
    uint AssetPack, uint LastAttemptedAssetPack, uint ExpectedAssetPack, ushort ExpectedEngine, ushort Engine)
{
    internal byte[] ToBytes()
    {
        var bytes = new byte[16];
        BinaryPrimitives.WriteUInt32LittleEndian(bytes, AssetPack);
        BinaryPrimitives.WriteUInt32LittleEndian(bytes.AsSpan(4), LastAttemptedAssetPack);
        BinaryPrimitives.WriteUInt32LittleEndian(bytes.AsSpan(8), ExpectedAssetPack);
        BinaryPrimitives.WriteUInt16LittleEndian(bytes.AsSpan(12), ExpectedEngine);
        BinaryPrimitives.WriteUInt16LittleEndian(bytes.AsSpan(14), Engine);
        return bytes;
    }
}

/// <summary>The service through which a figure tells what happens to it, and through which the app asks for games.</summary>
internal sealed class GameEngine : Port
{
    private const int Challenges = 0, Versions = 1, Events = 2;

    public GameEngine(byte id) : base(id, IOType.ZEIOTypeMOSKGameEngine,
        new PortMode("CHAL", 2, ModeInformationValueFormatType.TYPE_16BIT) { IsOutput = true },
        new PortMode("VERS", 4, ModeInformationValueFormatType.TYPE_32BIT),
        new PortMode("EVENTS", 4) { IsOutput = true, TellsEvents = true })
    {
        HardwareRevision = new(1, 2, 0, 0); // from here on the versions are five
    }

    /// <summary>Raised when the app asks the figure to repeat all its events.</summary>
    public event Action? AskedForAll;

    /// <summary>Raised with the code of the game mode that the app asks for; 0 ends the running one.</summary>
    public event Action<int>? AskedForGameMode;

    public void Tell(FigureEgressEventWrapper happened) => SetValue(Events, happened.ToBytes());

    public void Tell(FigureVersions versions) => SetValue(Versions, versions.ToBytes());

    protected override void Write(int mode, byte[] data)
    {
        switch (mode, data)
        {
            case (Events, [0x01, 0xF0, ..]): AskedForAll?.Invoke(); break;
            case (Events, [0x01, 0xC0, var high, var low]): AskedForGameMode?.Invoke(high << 8 | low); break;
            case (Events, [0x02, 0xC0, ..]): AskedForGameMode?.Invoke(0); break;
            case (Challenges, _): base.Write(mode, data); break;
        }
    }
}
