/*
 * Builds the messages that make one port report several modes together. AddMode gathers pairs of
 * mode and data set in dataSets and marks their modes in includedModesMask. BuildMessageSequence
 * then looks for an allowed combination that covers the mask and turns the list into messages.
 * DataSetOrder gives the same order to whoever has to match the reported values to their modes.
 * Nothing here clears the collected state, so a fresh setup needs a new builder.
 */
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Foundation.Logging;

namespace DeviceSdk.Services;

/// <summary>Collects the modes that a port shall report together and makes the messages that ask for it.</summary>
internal sealed class CombinedModeBuilder(IZEKOService service)
{
    private const int MAXIMUM_MODE_DATA_SET_CONFIGURATIONS = 16;
    /// <summary>
    /// The mode number shares one byte with the data set number, four bits each, so neither may
    /// exceed 15.
    /// </summary>
    private const int MAXIMUM_SUPPORTED_MODE_NUMBER = 15;
    private const int MAXIMUM_SUPPORTED_DATA_SET_NUMBER = 15;

    private static readonly ILog log = LogManager.GetLogger<CombinedModeBuilder>();

    private readonly List<CombinedModeConfiguration> dataSets = []; // in the order of the report's mask
    private bool enableCombinedModeMultiUpdate;
    private uint includedModesMask;

    private readonly record struct CombinedModeConfiguration(int modeNo, int dataSetIndex, int deltaInterval);

    /// <param name="updateTrigger">A change of this mode makes the hub report all.</param>
    public void AddMode(int modeNo, int deltaInterval, bool updateTrigger)
    {
        if (service.modeInformationForModeNo(modeNo) is not { } information)
        {
            log.Error($"No Mode Information found for service {service.ServiceName} mode number {modeNo}");
            return;
        }
        if (modeNo > MAXIMUM_SUPPORTED_MODE_NUMBER)
        {
            log.Error($"Cannot include mode number {modeNo} in a combined mode - mode number is too high");
            return;
        }
        // The shift binds tighter than the &. With mask 5 and mode 2, 5 >> 2 is 1 and 1 & 1 is 1,
        // so mode 2 is already present.
        if ((includedModesMask >> modeNo & 1) != 0)
        {
            log.Warn($"Mode/DataSet configuration for mode {modeNo} already present. Overwritten. " +
                "Consider performing reset if new setup should be initiated.");
            // The old entries go first, or the mode's data sets would be listed twice.
            dataSets.RemoveAll(entry => entry.modeNo == modeNo);
        }
        var count = Math.Min(information.ValueFormatDataSetCount, MAXIMUM_SUPPORTED_DATA_SET_NUMBER + 1);
        for (var i = 0; i < count; i++)
        {
            if (dataSets.Count == MAXIMUM_MODE_DATA_SET_CONFIGURATIONS)
            {
                log.Error($"Maximum of {MAXIMUM_MODE_DATA_SET_CONFIGURATIONS} Mode/DataSet combinations reached! " +
                "No more configurations allowed. Perform reset to initiate new setup.");
                return;
            }
            // Marked inside the loop, so that a new mode without data sets, or one that finds the
            // list full, does not narrow the choice of combination.
            includedModesMask |= 1u << modeNo;
            var entry = new CombinedModeConfiguration(modeNo, i, deltaInterval);
            // Only data set 0 of a trigger goes to the front; its other data sets are appended.
            // Mode 1 with one data set, then trigger mode 2 with two, gives (2,0), (1,0), (2,1).
            if (i > 0 || !updateTrigger)
            {
                dataSets.Add(entry);
                continue;
            }
            if (enableCombinedModeMultiUpdate) log.Warn($"Mode {modeNo} has been marked as an update trigger, but one is already present.");
            enableCombinedModeMultiUpdate = true;
            dataSets.Insert(0, entry); // the first one triggers
        }
    }

    /// <summary>Null when the IO cannot report these modes together.</summary>
    public List<ZekoMessage>? BuildMessageSequence()
    {
        if (FindCombinedModeIndex() is not { } index) return null;
        var port = (uint)service.ConnectInfo.PortID;
        // The setups must stand between the lock and the unlock that starts the reports. In the
        // data, each pair is one byte with the mode in the upper half: mode 2 with data set 1
        // becomes 0x21.
        return
        [
            SetUp(PortInputFormatSetupCombinedSubCommandTypeEnum.LOCK),
            .. dataSets.Select(entry => new MessagePortInputFormatSetupSingle(0, port, (uint)entry.modeNo,
                (uint)entry.deltaInterval, true)),
            SetUp(PortInputFormatSetupCombinedSubCommandTypeEnum.SET_MODE_AND_DATA,
                [(byte)index, .. dataSets.Select(entry => (byte)(entry.modeNo << 4 | entry.dataSetIndex))]),
            SetUp(enableCombinedModeMultiUpdate
                ? PortInputFormatSetupCombinedSubCommandTypeEnum.UNLOCK_AND_START_MULTI_UPDATE_ENABLED
                : PortInputFormatSetupCombinedSubCommandTypeEnum.UNLOCK_AND_START_MULTI_UPDATE_DISABLED),
        ];

        MessagePortInputFormatSetupCombined SetUp(PortInputFormatSetupCombinedSubCommandTypeEnum step, byte[]? data = null) =>
            new(0, port, step, data ?? []);
    }

    public ModeDataSet[] DataSetOrder() => [.. dataSets.Select(entry => new ModeDataSet((byte)entry.modeNo, (byte)entry.dataSetIndex))];

    private int? FindCombinedModeIndex()
    {
        var masks = service.ModeInformation.AllowedModeCombinationMasks;
        if (masks.Length == 0)
        {
            log.Error($"Could not combine modes for service {service.ServiceName} since no combinations could be found");
            return null;
        }
        // An allowed mask may hold more modes than asked for. Modes 0 and 2 make mask 5: allowed
        // mask 7 fits, as 7 & 5 is 5, but 3 does not, as 3 & 5 is 1. The first fit wins.
        var index = Array.FindIndex(masks, mask => (mask & includedModesMask) == includedModesMask);
        if (index >= 0) return index;
        log.Error($"No valid allowed combination of modes matches the configured one (mask={includedModesMask:X}) " +
            $"for the service {service.ServiceName}.");
        return null;
    }
}
