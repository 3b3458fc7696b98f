using DeviceSdk.Messages;

namespace DeviceSdk.Devices;

/// <summary>How a port reports one mode.</summary>
/// <param name="DeltaInterval">By how much a value must change before it is reported again.</param>
/// <param name="NotificationsEnabled">Whether the hub reports by itself.</param>
public sealed record ZEKOInputFormat(
    int PortID, IOType Type, int Mode, int DeltaInterval, ZEKOInputFormat.InputFormatUnit Unit, bool NotificationsEnabled)
{
    public enum InputFormatUnit
    {
        ZEInputFormatUnitRaw = 0,
        ZEInputFormatUnitPercentage = 1,
        ZEInputFormatUnitSI = 2,
        ZEInputFormatUnitUnknown = 3,
    }

    /// <summary>Not reported by hubs of this generation.</summary>
    public string? Revision { get; init; }
    public int TypeNumber => (int)Type;

    public override string ToString() =>
        $"[ZEKOInputFormat: Revision={Revision}, PortID={PortID}, TypeNumber={TypeNumber}, Type={Type}, Mode={Mode}, " +
        $"DeltaInterval={DeltaInterval}, Unit={Unit}, NotificationsEnabled={NotificationsEnabled}]";
}

/// <summary>How a port reports several modes together.</summary>
/// <param name="ModeDataSetCombinations">The modes of the combination in use.</param>
/// <param name="ModeDataSets">What each bit of a report's mask stands for.</param>
public sealed record ZEKOInputFormatCombined(
    int PortID, int CombinationIndex, bool MultiUpdateEnabled, int[] ModeDataSetCombinations, ModeDataSet[] ModeDataSets)
{
    public override string ToString() =>
        $"[ZEKOInputFormatCombined: CombinationIndex={CombinationIndex}, PortID={PortID}, MultiUpdateEnabled={MultiUpdateEnabled}, " +
        $"ModeDataSetCombinations={string.Join(", ", ModeDataSetCombinations)}]";
}

/// <summary>One of the numbers that make up a mode's value.</summary>
public readonly record struct ModeDataSet(byte mode, byte dataSet);
