using App.Utility;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>A favourite post. Its time is stored as it was received.</summary>
public sealed class FavoriteState
{
    [JsonProperty("_identifier")] private string identifier = "";
    [JsonProperty("_creationTime")] private string creationTime = "";

    private FavoriteState()
    {
    }

    public FavoriteState(string identifier) : this(identifier, DateTimeUtility.ToGeneralText(Clock.UtcNow))
    {
    }

    public FavoriteState(string identifier, string creationTime)
    {
        this.identifier = identifier;
        this.creationTime = creationTime;
    }

    public string GetIdentifier() => identifier;
    public string GetCreationTime() => creationTime;
}
