using System.Buffers.Binary;
using DeviceSdk.Messages;

namespace FigureSimulator.Hubs;

/// <summary>
/// Something attached to a hub: its modes, the latest value of each, and the way in which it reports them. What a
/// command does is the derived class's; here a value written to a mode becomes that mode's value.
/// </summary>
public class Port
{
    private readonly byte[][] values;
    private readonly CommandBuffer commands;
    private int mode;
    private bool isNotifying;
    private bool isLocked; // a combination of modes is being set up
    private CombinedFormat wished = CombinedFormat.None;
    private CombinedFormat combined = CombinedFormat.None;

    public Port(byte id, IOType type, params PortMode[] modes)
    {
        (Id, Type, Modes) = (id, type, modes);
        values = [.. modes.Select(m => new byte[m.ValueLength])];
        commands = new CommandBuffer(Execute, End, feedback => Hub?.Send(new MessagePortOutputCommandFeedback(0, Id, (uint)feedback, [])));
    }

    /// <summary>Raised when a value or the way of reporting has changed.</summary>
    public event Action? Changed;

    public byte Id { get; }
    public IOType Type { get; }
    public IReadOnlyList<PortMode> Modes { get; }
    public ZEKORevision HardwareRevision { get; init; } = new(1, 0, 0, 0);
    public ZEKORevision FirmwareRevision { get; init; } = new(1, 0, 0, 0);

    /// <summary>Masks of modes that can be reported together.</summary>
    public IReadOnlyList<ushort> Combinations { get; init; } = [];

    public PortMode Mode => Modes[mode];

    /// <summary>The protocol through which the port reports; null while the hub is not connected.</summary>
    internal HubProtocol? Hub { get; set; }

    public ReadOnlySpan<byte> Value(int mode) => values[mode];

    /// <summary>Sets a mode's value, which is reported if the app has asked for that.</summary>
    public void SetValue(int mode, params ReadOnlySpan<float> numbers) => SetValue(mode, Modes[mode].Encode(numbers));

    public void SetValue(int mode, byte[] value)
    {
        if (!Modes[mode].TellsEvents && value.AsSpan().SequenceEqual(values[mode])) return;
        values[mode] = value;
        if (combined.IsActive) ReportCombined(only: mode);
        else if (isNotifying && mode == this.mode) ReportValue();
        Changed?.Invoke();
    }

    internal virtual MessageHubAttachedIO Announce() => new MessageHubAttachedIOAttached(0, Id, Type, HardwareRevision, FirmwareRevision);

    internal void Handle(MessagePortRelated message)
    {
        switch (message)
        {
            case MessagePortInformationRequest { information: PortInformationType.VALUE }: ReportValue(); break;
            case MessagePortInformationRequest { information: PortInformationType.MODE_INFO }: Hub?.Send(DescribeModes()); break;
            case MessagePortInformationRequest { information: PortInformationType.ALLOWED_MODE_COMBINATIONS }:
                Hub?.Send(DescribeCombinations()); break;
            case MessagePortModeInformationRequest asked
                when asked.mode < Modes.Count && Modes[asked.mode].Describe(Id, asked.mode, asked.information) is { } fact:
                Hub?.Send(fact);
                break;
            case MessagePortInputFormatSetupSingle format when format.mode < Modes.Count: SetFormat(format); break;
            case MessagePortInputFormatSetupCombined setup: SetCombination(setup); break;
            case MessagePortOutputCommand command:
                if (!commands.Accept(command)) Hub?.Complain(message, ErrorType.BUFFER_OVERFLOW);
                break;
            default: Hub?.Complain(message, ErrorType.INVALID_USE); break;
        }
    }

    internal virtual void LinkDown()
    {
        mode = 0;
        isNotifying = false;
        isLocked = false;
        wished = CombinedFormat.None;
        combined = CombinedFormat.None;
        commands.Clear();
    }

    /// <summary>Starts a command and answers how many seconds it runs; 0 when it is done at once.</summary>
    protected virtual double Execute(MessagePortOutputCommand command)
    {
        if (command is { subCommand: PortOutputCommandSubCommandTypeEnum.DIRECT_MODE_WRITE, payload: [var to, .. var data] }
            && to < Modes.Count)
            Write(to, data);
        return 0;
    }

    /// <summary>Called when a command has run its time.</summary>
    protected virtual void End() { }

    protected virtual void Write(int mode, byte[] data)
    {
        if (data.Length == Modes[mode].ValueLength) SetValue(mode, data);
    }

    private MessagePortInformationModeInfo DescribeModes()
    {
        var capabilities = (Modes.Any(m => m.IsOutput) ? ServiceCapabilities.Output : 0)
            | (Modes.Any(m => m.IsInput) ? ServiceCapabilities.Input : 0)
            | (Combinations.Count > 0 ? ServiceCapabilities.Combinable : 0);
        return new(0, Id, (uint)capabilities, (uint)Modes.Count, Mask(m => m.IsInput), Mask(m => m.IsOutput));

        uint Mask(Func<PortMode, bool> which) => Modes.Index().Aggregate(0u, (mask, m) => which(m.Item) ? mask | 1u << m.Index : mask);
    }

    private MessagePortInformationAllowedCombinations DescribeCombinations()
    {
        var bytes = new byte[2 * Combinations.Count];
        for (var i = 0; i < Combinations.Count; i++) BinaryPrimitives.WriteUInt16LittleEndian(bytes.AsSpan(2 * i), Combinations[i]);
        return new(0, Id, bytes);
    }

    private void SetFormat(MessagePortInputFormatSetupSingle format)
    {
        (mode, isNotifying) = (format.mode, format.notificationEnabled);
        if (!isLocked) combined = CombinedFormat.None;
        Hub?.Send(new MessagePortInputFormatSingle(0, Id, format.mode, format.deltaInterval, format.notificationEnabled));
        if (isNotifying && !isLocked && !Mode.TellsEvents) ReportValue();
        Changed?.Invoke();
    }

    private void SetCombination(MessagePortInputFormatSetupCombined setup)
    {
        switch (setup.subCommand)
        {
            case PortInputFormatSetupCombinedSubCommandTypeEnum.LOCK: isLocked = true; break;
            case PortInputFormatSetupCombinedSubCommandTypeEnum.SET_MODE_AND_DATA
                when setup.rawInputValue is [var index, .. var dataSets] && index < Combinations.Count && dataSets.All(Exists):
                wished = new(index, dataSets);
                break;
            case PortInputFormatSetupCombinedSubCommandTypeEnum.UNLOCK_AND_START_MULTI_UPDATE_ENABLED: Unlock(multiUpdate: 0x80); break;
            case PortInputFormatSetupCombinedSubCommandTypeEnum.UNLOCK_AND_START_MULTI_UPDATE_DISABLED: Unlock(multiUpdate: 0); break;
            case PortInputFormatSetupCombinedSubCommandTypeEnum.RESET: (isLocked, combined) = (false, CombinedFormat.None); break;
            default: Hub?.Complain(setup, ErrorType.INVALID_USE); break;
        }

        bool Exists(byte dataSet) => dataSet >> 4 < Modes.Count && (dataSet & 0x0F) < Modes[dataSet >> 4].Count;
    }

    private void Unlock(int multiUpdate)
    {
        (isLocked, combined, wished) = (false, wished, CombinedFormat.None);
        if (!combined.IsActive) return;
        var all = (1 << combined.DataSets.Length) - 1;
        Hub?.Send(new MessagePortInputFormatCombined(0, Id, (uint)(combined.Index | multiUpdate), HighByteFirst(all)));
        ReportCombined();
    }

    private void ReportValue() => Hub?.Send(new MessagePortValueSingle(0, Id, values[mode]));

    private void ReportCombined(int? only = null)
    {
        var which = 0;
        var bytes = new List<byte>();
        for (var i = 0; i < combined.DataSets.Length; i++)
        {
            var (of, number) = (combined.DataSets[i] >> 4, combined.DataSets[i] & 0x0F);
            if (only is not null && of != only) continue;
            which |= 1 << i;
            bytes.AddRange(values[of].AsSpan(number * Modes[of].Width, Modes[of].Width));
        }
        if (which != 0) Hub?.Send(new MessagePortValueCombined(0, Id, HighByteFirst(which), [.. bytes]));
    }

    /// <summary>Masks of data sets travel high byte first, unlike all other numbers.</summary>
    private static ushort HighByteFirst(int mask) => BinaryPrimitives.ReverseEndianness((ushort)mask);

    /// <param name="DataSets">What is reported, in this order: the mode in the high half of each byte, which of its numbers in
    /// the low.</param>
    private sealed record CombinedFormat(int Index, byte[] DataSets)
    {
        public static readonly CombinedFormat None = new(0, []);
        public bool IsActive => DataSets.Length > 0;
    }
}
