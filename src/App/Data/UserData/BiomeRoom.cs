using App.Sets;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>The biomes on the home field, in the order in which they are shown.</summary>
public sealed class BiomeRoom(UserStateFile file) : Room(file)
{
    public IEnumerable<BiomeState> GetBiomeStates() => Get<State>().Biomes;

    /// <summary>Saves.</summary>
    public void AddBiomeType(BiomeType biomeType)
    {
        var now = Clock.LocalNow;
        Change<State>(kept =>
        {
            if (!kept.Biomes.Exists(state => state.BiomeType == biomeType)) kept.Biomes.Add(new(biomeType, now));
        });
        Save();
    }

    /// <summary>Saves.</summary>
    public void RemoveBiomeType(BiomeType biomeType)
    {
        Change<State>(kept =>
        {
            if (kept.Biomes.Find(state => state.BiomeType == biomeType) is { } state) kept.Biomes.Remove(state);
        });
        Save();
    }

    private sealed class State : IOwned
    {
        [JsonProperty("serializedBiomeState", Order = 14)] public List<BiomeState> Biomes = [];

        public void Receive(IOwned shown, IOwned before) => Biomes.AddRange(((State)shown).Biomes
            .ExceptBy(((State)before).Biomes.Concat(Biomes).Select(static one => one.BiomeType), static one => one.BiomeType));
    }
}
