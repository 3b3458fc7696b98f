using System.Globalization;
using System.Text;
using DeviceSdk.Messages;
using Foundation.Logging;

namespace DeviceSdk.Interrogation;

/// <summary>
/// What is known about one kind of IO, as the answers that the hub would give. The file has a line for each fact:
/// "MODE_COUNT:2" for the port, "0/NAME:COUNT" for a mode.
/// </summary>
internal sealed class ServiceInfoCache
{
    private static readonly ILog log = LogManager.GetLogger<ServiceInfoCache>();

    private readonly string filePath;
    private readonly OrderedDictionary<string, object> serviceData = [];
    private readonly OrderedDictionary<int, OrderedDictionary<string, object>> portModeData = [];
    private bool contentChanged;

    public ServiceInfoCache(string filePath)
    {
        this.filePath = filePath;
        foreach (var line in ReadFile().Split(['\n', '\r'], StringSplitOptions.RemoveEmptyEntries))
        {
            try { ReadLine(line); }
            catch (Exception error) when (error is FormatException or OverflowException)
            {
                log.Warn($"Skipping line: {line}: {error.Message}");
            }
        }
        log.Info($"Read cache for service {Path.GetFileName(filePath)}: sizes={serviceData.Count},{portModeData.Count}");
    }

    public MessagePortInformation? LookupInfo(MessagePortInformationRequest request) => request.information switch
    {
        PortInformationType.MODE_INFO when
            serviceData.Number("CAPABILITIES") is { } capabilities && serviceData.Number("MODE_COUNT") is { } count &&
            serviceData.Number("INPUT_MODES") is { } input && serviceData.Number("OUTPUT_MODES") is { } output
            => new MessagePortInformationModeInfo(request.hubID, request.portID, capabilities, count, input, output),
        PortInformationType.ALLOWED_MODE_COMBINATIONS when serviceData.Text("ALLOWED_COMBINATIONS") is { } text && Masks(text) is { } masks
            => new MessagePortInformationAllowedCombinations(request.hubID, request.portID, masks),
        _ => null,
    };

    public MessagePortModeInformation? LookupInfo(MessagePortModeInformationRequest request)
    {
        if (!portModeData.TryGetValue(request.mode, out var facts)) return null;
        var (hub, port, mode) = (request.hubID, request.portID, request.mode);
        return request.information switch
        {
            PortModeInformationType.NAME when facts.Text("NAME") is { } name => new MessagePortModeInformationName(hub, port, mode, name),
            PortModeInformationType.SYMBOL when facts.Text("SYMBOL") is { } symbol => new MessagePortModeInformationSymbol(hub, port, mode, symbol),
            PortModeInformationType.RAW when facts.Range("RAW") is { } raw => new MessagePortModeInformationRaw(hub, port, mode, raw.Min, raw.Max),
            PortModeInformationType.PCT when facts.Range("PCT") is { } pct => new MessagePortModeInformationPct(hub, port, mode, pct.Min, pct.Max),
            PortModeInformationType.SI when facts.Range("SI") is { } si => new MessagePortModeInformationSI(hub, port, mode, si.Min, si.Max),
            PortModeInformationType.MAPPING when
                facts.Number("MAPPING_INPUT") is { } input && facts.Number("MAPPING_OUTPUT") is { } output
                => new MessagePortModeInformationMapping(hub, port, mode, output, input),
            PortModeInformationType.VALUE_FORMAT when
                facts.Number("VALUE_FORMAT_COUNT") is { } count && facts.Number("VALUE_FORMAT_TYPE") is { } type &&
                facts.Number("VALUE_FORMAT_FIGURES") is { } figures && facts.Number("VALUE_FORMAT_DECIMALS") is { } decimals
                => new MessagePortModeInformationValueFormat(hub, port, mode, count, (ModeInformationValueFormatType)type, figures, decimals),
            _ => null,
        };
    }

    public void PopulateWith(MessagePortInformation reply)
    {
        contentChanged = true;
        switch (reply)
        {
            case MessagePortInformationModeInfo info:
                serviceData["CAPABILITIES"] = (int)info.capabilities;
                serviceData["MODE_COUNT"] = (int)info.modeCount;
                serviceData["INPUT_MODES"] = (int)info.inputModes;
                serviceData["OUTPUT_MODES"] = (int)info.outputModes;
                break;
            case MessagePortInformationAllowedCombinations combinations:
                serviceData["ALLOWED_COMBINATIONS"] = Convert.ToBase64String(combinations.allowedCombinations);
                break;
        }
    }

    public void PopulateWith(MessagePortModeInformation reply)
    {
        contentChanged = true;
        if (!portModeData.TryGetValue(reply.mode, out var facts)) portModeData[reply.mode] = facts = [];
        switch (reply)
        {
            case MessagePortModeInformationName name:
                facts.SetText("NAME", name.name);
                break;
            case MessagePortModeInformationSymbol symbol:
                facts.SetText("SYMBOL", symbol.symbol);
                break;
            case MessagePortModeInformationRaw raw:
                facts.SetRange("RAW", raw.minRaw, raw.maxRaw);
                break;
            case MessagePortModeInformationPct pct:
                facts.SetRange("PCT", pct.minPct, pct.maxPct);
                break;
            case MessagePortModeInformationSI si:
                facts.SetRange("SI", si.minSI, si.maxSI);
                break;
            case MessagePortModeInformationMapping mapping:
                facts["MAPPING_INPUT"] = (int)mapping.mappingInput;
                facts["MAPPING_OUTPUT"] = (int)mapping.mappingOutput;
                break;
            case MessagePortModeInformationValueFormat format:
                facts["VALUE_FORMAT_COUNT"] = (int)format.valueFormatCount;
                facts["VALUE_FORMAT_DECIMALS"] = (int)format.valueFormatDecimals;
                facts["VALUE_FORMAT_FIGURES"] = (int)format.valueFormatFigures;
                facts["VALUE_FORMAT_TYPE"] = (int)format.valueFormatType;
                break;
        }
    }

    /// <summary>Writes the file if the hub told anything new.</summary>
    public void CompletedPopulating()
    {
        if (!contentChanged) return;
        log.Debug($"Writing cache file {filePath}");
        var text = new StringBuilder();
        foreach (var (key, value) in serviceData) text.Append($"{key}:{Written(value)}\n");
        foreach (var (mode, facts) in portModeData)
            foreach (var (key, value) in facts) text.Append($"{mode}/{key}:{Written(value)}\n");
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(filePath)!);
            // Written beside and renamed, so that nobody ever reads half a file.
            File.WriteAllText(filePath + ".new", text.ToString());
            File.Move(filePath + ".new", filePath, overwrite: true);
            contentChanged = false;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            log.Error($"Writing cache file {filePath} failed: {error.Message}");
        }
    }

    private static string Written(object value) => value is float number ? number.ToString("G7", CultureInfo.InvariantCulture) : $"{value}";

    private string ReadFile()
    {
        try { return File.ReadAllText(filePath); }
        catch (Exception error) when (error is FileNotFoundException or DirectoryNotFoundException) { return ""; }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            log.Error($"Reading cache file {filePath} failed: {error.Message}");
            return "";
        }
    }

    private void ReadLine(string line)
    {
        if (line.IndexOf(':') is not (>= 0 and var colon)) return;
        var (key, value) = (line[..colon], line[(colon + 1)..]);
        var facts = serviceData;
        if (key.IndexOf('/') is >= 0 and var slash)
        {
            var mode = int.Parse(key[..slash], CultureInfo.InvariantCulture);
            key = key[(slash + 1)..];
            if (!portModeData.TryGetValue(mode, out facts)) portModeData[mode] = facts = [];
        }
        facts[key] = key switch
        {
            "NAME" or "SYMBOL" or "ALLOWED_COMBINATIONS" => value,
            _ when key.StartsWith("MIN_") || key.StartsWith("MAX_") => float.Parse(value, CultureInfo.InvariantCulture),
            _ => int.Parse(value, CultureInfo.InvariantCulture),
        };
    }

    private static byte[]? Masks(string base64)
    {
        var masks = new byte[base64.Length];
        return Convert.TryFromBase64String(base64, masks, out var length) && length % 2 == 0 ? masks[..length] : null;
    }
}

/// <summary>Facts by name: whole numbers, floats and texts. One of the wrong kind reads as missing.</summary>
file static class Facts
{
    extension(OrderedDictionary<string, object> facts)
    {
        public uint? Number(string key) => facts.TryGetValue(key, out var value) && value is int number ? (uint)number : null;
        public string? Text(string key) => facts.TryGetValue(key, out var value) ? value as string : null;

        public (float Min, float Max)? Range(string key) =>
            facts.TryGetValue("MIN_" + key, out var low) && facts.TryGetValue("MAX_" + key, out var high) && (low, high) is (float min, float max)
                ? (min, max)
                : null;

        public void SetRange(string key, float min, float max)
        {
            facts["MIN_" + key] = min;
            facts["MAX_" + key] = max;
        }

        /// <summary>A text with a line break would spoil the file; such a fact is asked for each time.</summary>
        public void SetText(string key, string text)
        {
            if (text.IndexOfAny(['\n', '\r']) < 0) facts[key] = text;
        }
    }
}
