using System.Text;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using DeviceSdk.Services;
using Foundation.Logging;

namespace DeviceSdk.Hubs.Interrogation;

/// <summary>
/// Learns what one port offers and builds its service. What the cache knows of this kind of IO is not asked for, so the
/// port can be complete before <see cref="Initialize"/> returns.
/// </summary>
internal sealed class ServiceInterrogator : CheckListBase<string, object, ZEKOService>,
    MessagePortMetadataRelated_Visitor<Void>, MessagePortInformation_Visitor<Void>
{
    private const string PORT_INFO_PREFIX = "PI:";
    private const string PORT_MODE_INFO_PREFIX = "PMI:";

    /// <summary>The masks of modes have a bit for each. Asking an IO that claims more modes would take minutes.</summary>
    private const int MostModes = 16;

    private static readonly ILog log = LogManager.GetLogger<ServiceInterrogator>();

    private readonly ZEKODevice device;
    private readonly ZEKOService.Builder builder;
    private readonly ServiceInfoCache cacheItem;
    private readonly byte portID;

    public ServiceInterrogator(ZEKODevice device, ZEKOConnectInfo connectInfo, Action minorProgress, Action<ZEKOService> completion)
        : base(minorProgress, completion)
    {
        log.Debug($"ServiceInterrogator created for {device.DeviceID} port {connectInfo.PortID}");
        (this.device, ConnectInfo, portID) = (device, connectInfo, (byte)connectInfo.PortID);
        builder = new(device, connectInfo);
        cacheItem = InterrogationCacheManager.CacheForService(connectInfo.Type, connectInfo.HardwareRevision, connectInfo.SoftwareRevision);
    }

    public ZEKOConnectInfo ConnectInfo { get; }

    public void Initialize()
    {
        Suspended = true;
        RegisterAndSendMessage(PortInformationType.MODE_INFO);
        Suspended = false;
    }

    public void HandleMessage(MessagePortMetadataRelated message) => message.visitWith(this, default);

    public override void ResendMissing()
    {
        foreach (var pending in WaitingFor.Values)
        {
            if (pending is ServiceModeInterrogator mode) mode.ResendMissing();
            else device.SendMessage((ZekoMessage)pending);
        }
    }

    void MessagePortMetadataRelated_Visitor<Void>.handle_MessagePortInformation(MessagePortInformation message, Void arg)
    {
        // A late answer to a question that was asked twice would start the interrogation of all modes anew.
        var key = PORT_INFO_PREFIX + message.informationType;
        if (!WaitingFor.ContainsKey(key)) return;
        message.visitWith(this, arg);
        cacheItem.PopulateWith(message);
        CheckOff(key);
    }

    void MessagePortMetadataRelated_Visitor<Void>.handle_MessagePortModeInformation(MessagePortModeInformation message, Void arg)
    {
        cacheItem.PopulateWith(message);
        OnPendingDo(PORT_MODE_INFO_PREFIX + message.mode, mode => ((ServiceModeInterrogator)mode).DidReceivePortModeInformation(message));
    }

    void MessagePortMetadataRelated_Visitor<Void>.handle_MessagePortInformationRequest(MessagePortInformationRequest message, Void arg) =>
        ZEKODevice.ProtocolError(message);

    void MessagePortMetadataRelated_Visitor<Void>.handle_MessagePortModeInformationRequest(MessagePortModeInformationRequest message,
        Void arg) =>
        ZEKODevice.ProtocolError(message);

    void MessagePortInformation_Visitor<Void>.handle_MessagePortInformationModeInfo(MessagePortInformationModeInfo message, Void arg)
    {
        var modeCount = Math.Min((int)message.modeCount, MostModes);
        builder.SetCoarseModeInfo(modeCount,
            ProtocolUtils.IntegerArrayFromBitSet(message.inputModes), ProtocolUtils.IntegerArrayFromBitSet(message.outputModes));
        if (((ServiceCapabilities)message.capabilities).HasFlag(ServiceCapabilities.Combinable))
            RegisterAndSendMessage(PortInformationType.ALLOWED_MODE_COMBINATIONS);
        for (uint number = 0; number < modeCount; number++)
        {
            var key = PORT_MODE_INFO_PREFIX + number;
            var mode = new ServiceModeInterrogator(device, portID, number, cacheItem, MinorProgressDidHappen, information =>
            {
                builder.SetModeInfo(information.Number, information);
                CheckOff(key);
            });
            MarkAsPending(key, mode);
            mode.Initialize();
        }
    }

    void MessagePortInformation_Visitor<Void>.handle_MessagePortInformationAllowedCombinations(
        MessagePortInformationAllowedCombinations message, Void arg) =>
        builder.SetAllowedModeCombinations(message.ParseAllowedCombinations(), message.ParseAllowedCombinationMasks());

    protected override void DidBecomeStable() => cacheItem.CompletedPopulating();
    protected override ZEKOService Result() => builder.Build();

    protected override void ReportMissingDetails(StringBuilder report, string key, object pending)
    {
        if (pending is not ServiceModeInterrogator mode) return;
        report.Append(" [");
        mode.ReportMissing(report);
        report.Append(" ]");
    }

    private void RegisterAndSendMessage(PortInformationType information)
    {
        var request = new MessagePortInformationRequest(0, portID, information);
        var known = cacheItem.LookupInfo(request);
        log.Debug($"Using cached answer for {portID}/{information} ? {known is not null}");
        if (known is not null) known.visitWith(this, default);
        else
        {
            MarkAsPending(PORT_INFO_PREFIX + information, request);
            device.SendMessage(request);
        }
    }
}
