using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Foundation.Logging;

namespace DeviceSdk.Hubs.Interrogation;

/// <summary>Learns the seven facts about one mode of a port.</summary>
internal sealed class ServiceModeInterrogator(
    ZEKODevice device, byte portID, uint modeNr, ServiceInfoCache cacheItem, Action minorProgress, Action<ZEKOModeInformation> completion)
    : CheckListBase<PortModeInformationType, MessagePortModeInformationRequest, ZEKOModeInformation>(minorProgress, completion),
    MessagePortModeInformation_Visitor<Void>
{
    private static readonly ILog log = LogManager.GetLogger<ServiceModeInterrogator>();
    private static readonly PortModeInformationType[] facts = Enum.GetValues<PortModeInformationType>();

    private ZEKOModeInformation mode = new() { Number = (int)modeNr };

    public void Initialize()
    {
        Suspended = true;
        foreach (var fact in facts)
        {
            var request = new MessagePortModeInformationRequest(0, portID, modeNr, fact);
            var known = cacheItem.LookupInfo(request);
            log.Debug($"Using cached answer for {portID}#{modeNr}/{fact} ? {known is not null}");
            if (known is not null) known.visitWith(this, default);
            else
            {
                MarkAsPending(fact, request);
                device.SendMessage(request);
            }
        }
        Suspended = false;
    }

    public void DidReceivePortModeInformation(MessagePortModeInformation reply)
    {
        reply.visitWith(this, default);
        CheckOff(reply.information);
    }

    public override void ResendMissing()
    {
        foreach (var request in WaitingFor.Values) device.SendMessage(request);
    }

    protected override ZEKOModeInformation Result() => mode;

    void MessagePortModeInformation_Visitor<Void>.handle_MessagePortModeInformationName(MessagePortModeInformationName reply, Void arg)
    {
        log.Debug($"MessagePortModeInformationName portId:{portID}/{reply.information} NAME:{reply.name}");
        mode = mode with { Name = reply.name };
    }

    void MessagePortModeInformation_Visitor<Void>.handle_MessagePortModeInformationRaw(MessagePortModeInformationRaw reply, Void arg) =>
        mode = mode with { MinRaw = reply.minRaw, MaxRaw = reply.maxRaw };

    void MessagePortModeInformation_Visitor<Void>.handle_MessagePortModeInformationPct(MessagePortModeInformationPct reply, Void arg) =>
        mode = mode with { MinPct = reply.minPct, MaxPct = reply.maxPct };

    void MessagePortModeInformation_Visitor<Void>.handle_MessagePortModeInformationSI(MessagePortModeInformationSI reply, Void arg) =>
        mode = mode with { MinSI = reply.minSI, MaxSI = reply.maxSI };

    void MessagePortModeInformation_Visitor<Void>.handle_MessagePortModeInformationSymbol(MessagePortModeInformationSymbol reply,
        Void arg) =>
        mode = mode with { Symbol = reply.symbol };

    void MessagePortModeInformation_Visitor<Void>.handle_MessagePortModeInformationMapping(MessagePortModeInformationMapping reply,
        Void arg)
    { }

    void MessagePortModeInformation_Visitor<Void>.handle_MessagePortModeInformationValueFormat(MessagePortModeInformationValueFormat reply,
        Void arg) =>
        mode = mode with
        {
            ValueFormatDataSetCount = reply.valueFormatCount,
            ValueFormatDataSetType = (ZEKOModeInformationValueFormatType)reply.valueFormatType,
            ValueFormatFigures = reply.valueFormatFigures,
            ValueFormatDecimals = reply.valueFormatDecimals,
        };
}
