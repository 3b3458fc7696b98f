namespace App.Sets;

/// <summary>A set's document names its texts without them.</summary>
public static class LocalizationPrefixes
{
    public const string TRAINING = "MOSK_TRAINING/", BUILDING_INSTRUCTIONS = "MOSK_BI/", RACING = "MOSK_RACING/";
}
