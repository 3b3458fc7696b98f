using System.Globalization;
using System.Text;
using DeviceSdk.Messages;
using Foundation.Logging;

namespace DeviceSdk.Hubs.Interrogation;

/// <summary>
/// What is known about one kind of IO, as the answers that the hub would give. The file has a line for each fact:
/// "MODE_COUNT:2" for the port, "0/NAME:COUNT" for a mode.
/// </summary>
internal sealed class ServiceInfoCache(string filePath, AttachedIOIdentificationKey key) : CacheableMetadata(filePath)
{
    private static readonly ILog log = LogManager.GetLogger<ServiceInfoCache>();

    private static readonly HashSet<string> StringKeys = ["NAME", "SYMBOL", "ALLOWED_COMBINATIONS"];
    private static readonly HashSet<string> FloatKeys = ["MIN_RAW", "MAX_RAW", "MIN_PCT", "MAX_PCT", "MIN_SI", "MAX_SI"];
    private static readonly char[] Separators = ['\n', '\r'];

    private readonly ValueDictionary serviceData = [];
    private readonly OrderedDictionary<int, ValueDictionary> portModeData = [];

    public MessagePortInformation? LookupInfo(MessagePortInformationRequest request) => request.information switch
    {
        PortInformationType.MODE_INFO when
            serviceData.TryGetValue("CAPABILITIES", out byte capabilities) && serviceData.TryGetValue("MODE_COUNT", out byte count) &&
            serviceData.TryGetValue("INPUT_MODES", out ushort input) && serviceData.TryGetValue("OUTPUT_MODES", out ushort output)
            => new MessagePortInformationModeInfo(request.hubID, request.portID, capabilities, count, input, output),
        PortInformationType.ALLOWED_MODE_COMBINATIONS when
            serviceData.TryGetValue("ALLOWED_COMBINATIONS", out string text) && Masks(text) is { } masks
            => new MessagePortInformationAllowedCombinations(request.hubID, request.portID, masks),
        _ => null,
    };

    public MessagePortModeInformation? LookupInfo(MessagePortModeInformationRequest request)
    {
        if (!portModeData.TryGetValue(request.mode, out var facts)) return null;
        var (hub, port, mode) = (request.hubID, request.portID, request.mode);
        return request.information switch
        {
            PortModeInformationType.NAME when facts.TryGetValue("NAME", out string name) =>
                new MessagePortModeInformationName(hub, port, mode, name),
            PortModeInformationType.SYMBOL when facts.TryGetValue("SYMBOL", out string symbol) =>
                new MessagePortModeInformationSymbol(hub, port, mode, symbol),
            PortModeInformationType.RAW when facts.TryGetValue("MIN_RAW", out float min) && facts.TryGetValue("MAX_RAW", out float max)
                => new MessagePortModeInformationRaw(hub, port, mode, min, max),
            PortModeInformationType.PCT when facts.TryGetValue("MIN_PCT", out float min) && facts.TryGetValue("MAX_PCT", out float max)
                => new MessagePortModeInformationPct(hub, port, mode, min, max),
            PortModeInformationType.SI when facts.TryGetValue("MIN_SI", out float min) && facts.TryGetValue("MAX_SI", out float max)
                => new MessagePortModeInformationSI(hub, port, mode, min, max),
            PortModeInformationType.MAPPING when
                facts.TryGetValue("MAPPING_INPUT", out byte input) && facts.TryGetValue("MAPPING_OUTPUT", out byte output)
                => new MessagePortModeInformationMapping(hub, port, mode, output, input),
            PortModeInformationType.VALUE_FORMAT when
                facts.TryGetValue("VALUE_FORMAT_COUNT", out byte count) && facts.TryGetValue("VALUE_FORMAT_TYPE", out uint type) &&
                facts.TryGetValue("VALUE_FORMAT_FIGURES", out byte figures) && facts.TryGetValue("VALUE_FORMAT_DECIMALS", out byte decimals)
                => new MessagePortModeInformationValueFormat(hub, port, mode, count, (ModeInformationValueFormatType)type,
                    figures, decimals),
            _ => null,
        };
    }

    public void PopulateWith(MessagePortInformation reply)
    {
        MarkAsChanged();
        switch (reply)
        {
            case MessagePortInformationModeInfo info:
                serviceData["CAPABILITIES"] = info.capabilities;
                serviceData["MODE_COUNT"] = info.modeCount;
                serviceData["INPUT_MODES"] = info.inputModes;
                serviceData["OUTPUT_MODES"] = info.outputModes;
                break;
            case MessagePortInformationAllowedCombinations combinations:
                serviceData["ALLOWED_COMBINATIONS"] = Convert.ToBase64String(combinations.allowedCombinations);
                break;
        }
    }

    public void PopulateWith(MessagePortModeInformation reply)
    {
        MarkAsChanged();
        var facts = FactsOf(reply.mode);
        switch (reply)
        {
            // A text with a line break would spoil the file; such a fact is asked for each time.
            case MessagePortModeInformationName { name: var text } when text.IndexOfAny(Separators) < 0:
                facts["NAME"] = text;
                break;
            case MessagePortModeInformationSymbol { symbol: var text } when text.IndexOfAny(Separators) < 0:
                facts["SYMBOL"] = text;
                break;
            case MessagePortModeInformationRaw raw:
                facts["MIN_RAW"] = raw.minRaw;
                facts["MAX_RAW"] = raw.maxRaw;
                break;
            case MessagePortModeInformationPct pct:
                facts["MIN_PCT"] = pct.minPct;
                facts["MAX_PCT"] = pct.maxPct;
                break;
            case MessagePortModeInformationSI si:
                facts["MIN_SI"] = si.minSI;
                facts["MAX_SI"] = si.maxSI;
                break;
            case MessagePortModeInformationMapping mapping:
                facts["MAPPING_INPUT"] = mapping.mappingInput;
                facts["MAPPING_OUTPUT"] = mapping.mappingOutput;
                break;
            case MessagePortModeInformationValueFormat format:
                facts["VALUE_FORMAT_COUNT"] = format.valueFormatCount;
                facts["VALUE_FORMAT_DECIMALS"] = format.valueFormatDecimals;
                facts["VALUE_FORMAT_FIGURES"] = format.valueFormatFigures;
                facts["VALUE_FORMAT_TYPE"] = (int)format.valueFormatType;
                break;
        }
    }

    protected override void PopulateFromFileData(string? text)
    {
        serviceData.Clear();
        portModeData.Clear();
        foreach (var line in (text ?? "").Split(Separators, StringSplitOptions.RemoveEmptyEntries))
        {
            try { ReadLine(line); }
            catch (Exception error) when (error is FormatException or OverflowException)
            {
                log.Warn($"Skipping line: {line}: {error.Message}");
            }
        }
        log.Info($"Read cache for service {key.getIdentifier()}: sizes={serviceData.Count},{portModeData.Count}");
    }

    protected override string ToFileData()
    {
        var text = new StringBuilder();
        foreach (var (name, value) in serviceData) text.Append($"{name}:{Written(value)}\n");
        foreach (var (mode, facts) in portModeData)
            foreach (var (name, value) in facts) text.Append($"{mode}/{name}:{Written(value)}\n");
        return text.ToString();

        static string Written(object value) => value is float number ? number.ToString("G7", CultureInfo.InvariantCulture) : $"{value}";
    }

    private ValueDictionary FactsOf(int mode)
    {
        if (!portModeData.TryGetValue(mode, out var facts)) portModeData[mode] = facts = [];
        return facts;
    }

    private void ReadLine(string line)
    {
        if (line.IndexOf(':') is not (>= 0 and var colon)) return;
        var (name, value) = (line[..colon], line[(colon + 1)..]);
        var facts = serviceData;
        if (name.IndexOf('/') is >= 0 and var slash)
        {
            facts = FactsOf(int.Parse(name[..slash], CultureInfo.InvariantCulture));
            name = name[(slash + 1)..];
        }
        if (StringKeys.Contains(name)) facts[name] = value;
        else if (FloatKeys.Contains(name)) facts[name] = float.Parse(value, CultureInfo.InvariantCulture);
        else facts[name] = int.Parse(value, CultureInfo.InvariantCulture);
    }

    private static byte[]? Masks(string base64)
    {
        var masks = new byte[base64.Length];
        return Convert.TryFromBase64String(base64, masks, out var length) && length % 2 == 0 ? masks[..length] : null;
    }
}
