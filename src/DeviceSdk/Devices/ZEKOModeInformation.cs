namespace DeviceSdk.Devices;

/// <summary>What is known about one mode of an attached IO.</summary>
public sealed record ZEKOModeInformation
{
    public string Name { get; init; } = "";
    public int Number { get; init; }
    public float MinRaw { get; init; }
    public float MaxRaw { get; init; }
    public float MinPct { get; init; }
    public float MaxPct { get; init; }
    public float MinSI { get; init; }
    public float MaxSI { get; init; }

    /// <summary>The unit of the SI values.</summary>
    public string Symbol { get; init; } = "";

    /// <summary>How many numbers one value has.</summary>
    public int ValueFormatDataSetCount { get; init; }
    public ZEKOModeInformationValueFormatType ValueFormatDataSetType { get; init; }
    public int ValueFormatFigures { get; init; }
    public int ValueFormatDecimals { get; init; }

    /// <summary>Bytes of one number, and of a whole value.</summary>
    public int ValueDataSetSize => ValueFormatDataSetType.ByteSize;
    public int ValueDataLength => ValueFormatDataSetCount * ValueDataSetSize;

    public float[]? ConvertRawToPct(float[]? raw) => ConvertRaw(raw, MinPct, MaxPct);
    public float[]? ConvertRawToSI(float[]? raw) => ConvertRaw(raw, MinSI, MaxSI);

    /// <summary>Maps the raw range to the target range, ends included; null when the mode has no raw range.</summary>
    private float[]? ConvertRaw(float[]? raw, float min, float max)
    {
        var span = MaxRaw - MinRaw;
        if (raw is null || span == 0) return null;
        var converted = new float[raw.Length];
        for (var i = 0; i < raw.Length; i++)
        {
            var value = (max - min) * (raw[i] - MinRaw) / span + min;
            converted[i] = value < min ? min : value > max ? max : value;
        }
        return converted;
    }

    public override string ToString() =>
        $"[ZEKOModeInformation: Name={Name}, Number={Number}, Symbol={Symbol}, ValueDataLength={ValueDataLength}, " +
        $"ValueDataSetSize={ValueDataSetSize}, MinRaw={MinRaw}, MaxRaw={MaxRaw}, MinPct={MinPct}, MaxPct={MaxPct}, MinSI={MinSI}, " +
        $"MaxSI={MaxSI}, ValueFormatDataSetCount={ValueFormatDataSetCount}, ValueFormatDataSetType={ValueFormatDataSetType}, " +
        $"ValueFormatFigures={ValueFormatFigures}, ValueDataSetSize={ValueDataSetSize}, ValueFormatDecimals={ValueFormatDecimals}]";
}

/// <summary>All modes of an attached IO, and which of them can be reported together.</summary>
public sealed record ZEKOAttachedIOModeInformation
{
    public int[] InputModes { get; init; } = [];
    public int[] OutputModes { get; init; } = [];

    /// <summary>The same combinations as mode numbers and as masks.</summary>
    public int[][] AllowedModeCombinations { get; init; } = [];
    public uint[] AllowedModeCombinationMasks { get; init; } = [];

    public int ModeCount { get; init; }
    public ZEKOModeInformation[] AttachedIOModeInformation { get; init; } = [];

    public ZEKOModeInformation? ModeInformationForModeNumber(int mode)
    {
        foreach (var information in AttachedIOModeInformation)
            if (information.Number == mode) return information;
        return null;
    }

    public ZEKOModeInformation? ModeInformationForName(string name) =>
        AttachedIOModeInformation.FirstOrDefault(information => information.Name == name);

    public override string ToString()
    {
        return $"[ZEKOAttachedIOModeInformation: InputModes={Joined(InputModes)}, OutputModes={Joined(OutputModes)}, " +
            $"ModeCount={ModeCount}]";

        static string Joined(int[] modes) => modes.Length == 0 ? "NotExist/Empty" : string.Join(", ", modes);
    }
}
