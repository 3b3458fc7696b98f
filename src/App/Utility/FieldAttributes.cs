using System.Text.RegularExpressions;

namespace App.Utility;

/// <summary>Marks a text that holds a hexadecimal number with the given number of digits.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class HexInputAttribute(int decimals) : Attribute
{
    public string DefaultHexValue { get; } = "0x" + new string('0', decimals);
    public Regex ValidHexRegex { get; } = new($"^0x[0-9a-f]{{{decimals}}}\\z", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);
}

/// <summary>Marks a text that holds the key of a translated text.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class LocalizationAttribute(bool isEmptyKeyAllowed = false) : Attribute
{
    public bool IsEmptyKeyAllowed => isEmptyKeyAllowed;
}

/// <summary>Defines the limits of a <see cref="MinMaxFloat"/>.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class MinMaxSliderAttribute(float min = 0, float max = 1) : Attribute
{
    public float Min => min;
    public float Max => max;
}
