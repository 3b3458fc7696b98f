namespace App.Sets;

/// <summary>The prefixes of text keys. The documents of the sets contain the keys without them.</summary>
public static class LocalizationPrefixes
{
    public const string TRAINING = "MOSK_TRAINING/", BUILDING_INSTRUCTIONS = "MOSK_BI/", RACING = "MOSK_RACING/";
}
