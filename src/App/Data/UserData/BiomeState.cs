using App.Sets;
using App.Utility;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>A biome on the home field.</summary>
public sealed class BiomeState
{
    [JsonProperty("biomeType")] private BiomeType biomeType;
    [JsonProperty("addedTimestamp")] private string added = "";

    private BiomeState()
    {
    }

    public BiomeState(BiomeType biomeType, DateTime? added = null)
    {
        this.biomeType = biomeType;
        this.added = DateTimeUtility.DateToString(added);
    }

    public BiomeType BiomeType => biomeType;
    public DateTime? AddedTimestamp => DateTimeUtility.StringToNullableDate(added);
}
