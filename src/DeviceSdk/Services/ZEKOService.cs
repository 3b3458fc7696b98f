using System.Buffers.Binary;
using DeviceSdk.Commands;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Foundation.Logging;

namespace DeviceSdk.Services;

/// <summary>
/// The service of any IO; those with more to offer derive from it. It starts nothing by itself: it answers calls of the
/// app and messages of the device, all on the main thread.
/// </summary>
public partial class ZEKOService : IZEKOService, MessagePortDynamicsRelated_Visitor<Void>
{
    private static readonly ILog log = LogManager.GetLogger<ZEKOService>();

    private readonly AbstractZEKODevice device;
    private readonly ServiceCommandTracker commandTracker;
    private readonly Dictionary<int, ZEKOValue> valueByMode = [];
    private IZEKOServiceDelegate[] delegates = []; // replaced as a whole, so that a notification sees it as it was
    private CombinedModeBuilder? combinedModeBuilder;
    private ModeDataSet[] pendingModeDatasets = [];

    protected ZEKOService(Builder builder)
    {
        (device, ConnectInfo, ModeInformation) = (builder.Device, builder.ConnectInfo, builder.ModeInformation);
        commandTracker = new(() => OnReadyForNextCommand?.Invoke());
    }

    /// <summary>Raised when a command that may have to wait can be sent again.</summary>
    public event Action? OnReadyForNextCommand;

    /// <summary>Raised when a command was refused because too many wait.</summary>
    public event Action<int>? OnSendBufferFull;

    public IZEKODevice Device => device;
    public ZEKOConnectInfo ConnectInfo { get; }
    public ZEKOAttachedIOModeInformation ModeInformation { get; }
    public ServiceState State { get; private set; } = ServiceState.Disconnected;
    public ZEKOInputFormat? InputFormat { get; private set; }
    public ZEKOInputFormatCombined? InputFormatCombined { get; private set; }
    public bool IsInternalService => ConnectInfo.IsInternal;
    public IOType ioType => ConnectInfo.Type;
    private byte PortID => (byte)ConnectInfo.PortID;

    public virtual string ServiceName => "Undefined";
    public virtual int DefaultModeNumber => 0;
    public virtual int DefaultInputFormatDelta => 1;
    public virtual ZEKOInputFormat.InputFormatUnit DefaultInputFormatUnit => ZEKOInputFormat.InputFormatUnit.ZEInputFormatUnitSI;
    public virtual bool DefaultInputFormatEnableNotifications => true;

    public ZEKOInputFormat DefaultInputFormat => new(
        ConnectInfo.PortID, ioType, DefaultModeNumber, DefaultInputFormatDelta, DefaultInputFormatUnit,
        DefaultInputFormatEnableNotifications);

    public ZEKOModeInformation? modeInformationForModeNo(int mode) => ModeInformation.ModeInformationForModeNumber(mode);
    public ZEKOModeInformation? modeInformationForModeName(string modeName) => ModeInformation.ModeInformationForName(modeName);
    public ZEKOValue? ValueForMode(int mode) => valueByMode.GetValueOrDefault(mode);

    public void UpdateInputFormat(ZEKOInputFormat inputFormat)
    {
        if (inputFormat is null) throw new ArgumentException("InputFormat is null");
        if (inputFormat.Mode < 0) throw new ArgumentException("Negative mode number");
        if (inputFormat.DeltaInterval < 0) throw new ArgumentException("Negative delta interval");
        log.Debug($"Sending new input format for {ioType} with connect ID: {ConnectInfo.PortID}");
        SetUp(inputFormat);
    }

    public void UpdateCurrentInputFormatWithNewMode(int mode)
    {
        if (mode < 0) throw new ArgumentException("Negative mode number");
        SetUp((InputFormat ?? DefaultInputFormat) with { Mode = mode });
    }

    public void UpdateCurrentInputFormatWithNewDeltaInterval(int deltaInterval)
    {
        if (deltaInterval < 0) throw new ArgumentException("Negative delta interval");
        SetUp((InputFormat ?? DefaultInputFormat) with { DeltaInterval = deltaInterval });
    }

    public void SendReadValueRequest() => SendMessage(new MessagePortInformationRequest(0, PortID, PortInformationType.VALUE));
    public void SendResetStateRequest() => SendCommand(new WriteDataDirectCommand { HexDataString = "4411AA" });

    // For services whose IO has behaviours of its own.
    public virtual void ActivateBehaviorNumber(int behavior) { }
    public virtual void DeactivateActiveBehavior() { }

    public void AddCombinedMode(int modeNumber, int deltaInterval) =>
        (combinedModeBuilder ??= new(this)).AddMode(modeNumber, deltaInterval, updateTrigger: true);

    public void ActivateCombinedModes()
    {
        log.Debug($"Activating Combined Modes for DeviceID: {device.DeviceID} ConnectInfo.Port: {ConnectInfo.PortID}");
        if (combinedModeBuilder is null)
        {
            log.Error("No combined modes have been built!");
            return;
        }
        foreach (var message in combinedModeBuilder.BuildMessageSequence() ?? []) SendMessage(message);
        pendingModeDatasets = combinedModeBuilder.DataSetOrder();
        combinedModeBuilder = null;
    }

    public void ResetCombinedModesConfiguration()
    {
        SendCombinedReset();
        combinedModeBuilder = null;
    }

    public void RegisterDelegate(IZEKOServiceDelegate listener)
    {
        if (!delegates.Contains(listener)) delegates = [.. delegates, listener];
    }

    public void UnregisterDelegate(IZEKOServiceDelegate listener) => delegates = [.. delegates.Where(known => known != listener)];

    public void SendCommand(ZEKOServiceCommand command, Action<bool>? completionAction = null)
    {
        if (!command.ExecuteImmediately && !commandTracker.HasRoomForMoreQueued)
        {
            log.Error("Service command queue is full - will not send command");
            completionAction?.Invoke(false);
            OnSendBufferFull?.Invoke(0);
            return;
        }
        var feedback = new ObservablePacketDropFeedback();
        SendMessage(command.AsMessage(0, PortID), new(ConnectInfo.PortID + 100, feedback));
        commandTracker.CommandSent(command.RequestFeedback ? completionAction : null, feedback);
        // Last, as it can send the next one.
        if (!command.RequestFeedback) completionAction?.Invoke(true);
    }

    protected void SendMessage(ZekoMessage message, PacketDroppingInfo? packetDroppingInfo = null) =>
        device.SendPacket(message.unparse(), packetDroppingInfo);

    /// <summary>Tells the listeners of one kind of service, after the general ones.</summary>
    protected virtual void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue) { }

    protected Listeners<T> ListenersOf<T>() where T : class, IZEKOServiceDelegate => new(delegates);

    internal void DidChangeState(ServiceState newState)
    {
        if (newState == State) return;
        var old = State;
        State = newState;
        ResetCommandQueue();
        foreach (var listener in ListenersOf<IZEKOGeneralServiceDelegate>()) listener.DidChangeState(this, old, newState);
    }

    internal void ResetQuaDisconnect() => ResetCommandQueue();
    internal void ResetCommandQueue() => commandTracker.Clear();
    internal void DidReceiveFeedback(byte feedback) => commandTracker.FeedbackReceived(feedback);
    internal void HandleMessage(MessagePortDynamicsRelated message) => message.visitWith(this, default);

    /// <summary>Takes this port's value from the front of a report's data; false when it cannot be read.</summary>
    internal bool DidUpdateValueData(ref ReadOnlyMemory<byte> data)
    {
        if (InputFormat is null)
        {
            log.Error($"Value update error: No mode is set for service {ServiceName}");
            return false;
        }
        if (modeInformationForModeNo(InputFormat.Mode) is not { } mode)
        {
            log.Error($"Value update error: Mode not known: {InputFormat.Mode} for service {ServiceName}");
            return false;
        }
        if (data.Length < mode.ValueDataLength)
        {
            log.Error($"Value update error: Got only {data.Length} bytes of {mode.ValueDataLength}");
            return false;
        }
        var reader = new PacketReader(data.Span);
        var raw = new float[mode.ValueFormatDataSetCount];
        for (var i = 0; i < raw.Length; i++) raw[i] = ReadDataSet(ref reader, mode.ValueFormatDataSetType);
        var value = data;
        data = data[mode.ValueDataLength..];
        UpdateValueAndNotify(mode, raw, value);
        return true;
    }

    void MessagePortDynamicsRelated_Visitor<Void>.handle_MessagePortInputFormatSingle(MessagePortInputFormatSingle message, Void arg)
    {
        var old = InputFormat;
        valueByMode.Clear();
        InputFormatCombined = null;
        InputFormat = new(ConnectInfo.PortID, ioType, message.mode, (int)message.deltaInterval,
            ZEKOInputFormat.InputFormatUnit.ZEInputFormatUnitRaw, message.notificationEnabled);
        foreach (var listener in ListenersOf<IZEKOGeneralServiceDelegate>()) listener.DidUpdateInputFormat(this, old, InputFormat);
    }

    void MessagePortDynamicsRelated_Visitor<Void>.handle_MessagePortInputFormatCombined(MessagePortInputFormatCombined message, Void arg)
    {
        var old = InputFormatCombined;
        valueByMode.Clear();
        InputFormat = null;
        var index = message.CombinationIndex;
        if (index >= ModeInformation.AllowedModeCombinations.Length)
            throw new ArgumentException($"The IO on port {message.portID} has no mode combination {index}");
        InputFormatCombined = message.dataSetPointer == 0
            ? null
            : new(message.portID, index, message.MultiUpdateEnabled, ModeInformation.AllowedModeCombinations[index], pendingModeDatasets);
        foreach (var listener in ListenersOf<IZEKOGeneralServiceDelegate>())
            listener.DidUpdateInputFormatCombined(this, old, InputFormatCombined);
    }

    void MessagePortDynamicsRelated_Visitor<Void>.handle_MessagePortValueCombined(MessagePortValueCombined message, Void arg)
    {
        if (InputFormatCombined is not { } format)
        {
            log.Error($"Received PortValueCombined on port {message.portID} while not in a combined mode.");
            return;
        }
        try { ReadCombined(message, format.ModeDataSets); }
        catch (Exception error)
        {
            log.Error($"Invalid PortValueCombined data on port {message.portID}: {error.Message} " +
                $"on data: {BitConverter.ToString(message.rawInputValues)} bitmask={message.datasetBitmask}");
        }
    }

    // These messages are only sent to hubs, never received.
    void MessagePortDynamicsRelated_Visitor<Void>.handle_MessagePortInputFormatSetupSingle(MessagePortInputFormatSetupSingle message,
        Void arg) =>
        AbstractZEKODevice.ProtocolError(message);

    void MessagePortDynamicsRelated_Visitor<Void>.handle_MessagePortInputFormatSetupCombined(MessagePortInputFormatSetupCombined message,
        Void arg) =>
        AbstractZEKODevice.ProtocolError(message);

    void MessagePortDynamicsRelated_Visitor<Void>.handle_MessagePortOutputCommand(MessagePortOutputCommand message, Void arg) =>
        AbstractZEKODevice.ProtocolError(message);

    /// <summary>A report tells some numbers of some modes; the others keep what they had.</summary>
    private void ReadCombined(MessagePortValueCombined message, ModeDataSet[] order)
    {
        var reader = new PacketReader(message.rawInputValues);
        var rawByMode = new SortedDictionary<int, float[]>();
        // The mask travels high byte first, unlike everything else.
        var mask = BinaryPrimitives.ReverseEndianness(message.datasetBitmask);
        for (var i = 0; mask >> i != 0; i++)
        {
            if ((mask >> i & 1) == 0) continue;
            if (i >= order.Length || modeInformationForModeNo(order[i].mode) is not { } mode)
                throw new ArgumentException($"Data set {i} was not asked for");
            if (!rawByMode.TryGetValue(mode.Number, out var raw))
                rawByMode[mode.Number] = raw = (float[]?)ValueForMode(mode.Number)?.RawValues.Clone()
                    ?? new float[mode.ValueFormatDataSetCount];
            raw[order[i].dataSet] = ReadDataSet(ref reader, mode.ValueFormatDataSetType);
        }
        foreach (var (mode, raw) in rawByMode) UpdateValueAndNotify(modeInformationForModeNo(mode)!, raw, message.rawInputValues);
        if (reader.RemainingBytesInBuffer > 0)
            throw new ArgumentException($"Extra data in PortValueCombined message: {reader.RemainingBytesInBuffer} bytes");
    }

    private static float ReadDataSet(ref PacketReader reader, ZEKOModeInformationValueFormatType type)
    {
        switch (type)
        {
            case ZEKOModeInformationValueFormatType.ZEModeInformationValueFormatType8BIT: return (sbyte)reader.Byte();
            case ZEKOModeInformationValueFormatType.ZEModeInformationValueFormatType16BIT: return (short)reader.UInt16();
            case ZEKOModeInformationValueFormatType.ZEModeInformationValueFormatType32BIT: return (int)reader.UInt32();
            case ZEKOModeInformationValueFormatType.ZEModeInformationValueFormatTypeFloat: return reader.Single();
            default:
                log.Error($"Value update error: Unknown value type: {type}");
                return float.NaN;
        }
    }

    private void UpdateValueAndNotify(ZEKOModeInformation mode, float[] raw, ReadOnlyMemory<byte> rawData)
    {
        var value = new ZEKOValue(mode.Number, mode.Name, raw, mode.ConvertRawToPct(raw), mode.ConvertRawToSI(raw), rawData);
        var old = ValueForMode(mode.Number);
        valueByMode[mode.Number] = value;
        foreach (var listener in ListenersOf<IZEKOGeneralServiceDelegate>()) listener.DidUpdateValueData(this, old, value);
        NotifySpecificObservers(old, value);
    }

    private void SetUp(ZEKOInputFormat format)
    {
        if (InputFormatCombined is not null) SendCombinedReset();
        SendMessage(new MessagePortInputFormatSetupSingle(0, PortID, (uint)format.Mode, (uint)format.DeltaInterval,
            format.NotificationsEnabled));
    }

    private void SendCombinedReset() =>
        SendMessage(new MessagePortInputFormatSetupCombined(0, PortID, PortInputFormatSetupCombinedSubCommandTypeEnum.RESET, []));

    /// <summary>The listeners that implement one interface, walked without garbage.</summary>
    protected struct Listeners<T>(IZEKOServiceDelegate[] all) where T : class, IZEKOServiceDelegate
    {
        private int next;

        public T Current { get; private set; } = null!;
        public readonly Listeners<T> GetEnumerator() => this;

        public bool MoveNext()
        {
            while (next < all.Length)
            {
                if (all[next++] is not T listener) continue;
                Current = listener;
                return true;
            }
            return false;
        }
    }
}
