using System.Reflection;
using App.Data;
using App.Data.CloudStates;
using App.Data.Serialization;
using App.Data.UserData;
using App.Toys;
using App.Toys.Levels;
using Engine;
using Engine.Injection;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace App.Tests.Data;

public sealed class RoomTests : DataTestBase
{
    [Fact]
    public void A_new_room_is_found_saved_and_synced_without_being_registered_elsewhere()
    {
        using var services = Services.Open(new DataInstaller(), new NeighboursInstaller());
        var stickers = services.Get<StickerRoom>();
        stickers.Add("star");
        var synced = services.Get<IEnumerable<ISyncedRoom>>().ToArray();
        Assert.Contains(stickers, synced);
        Assert.Contains(services.Get<CoinRoom>(), synced);
        Assert.Distinct(synced.Select(static room => room.GetType()));

        var file = new UserStateFile("userstate", new JSONSerializer<UserStateStore>());
        Assert.Equal(["star"], new StickerRoom(file).All);
        Assert.Equal(["star"], JObject.Parse(File.ReadAllText(FileOf("userstate")))["stickers"]!.Values<string>());
    }

    [Fact]
    public void Each_account_has_its_own_data_in_every_synced_room()
    {
        var shared = HouseTypes.All.Where(static room => room is { IsAbstract: false } && room.IsAssignableTo(typeof(ISyncedRoom))
            && room.GetNestedTypes(BindingFlags.NonPublic).Any(static part =>
                part.IsAssignableTo(typeof(IKept)) && !part.IsAssignableTo(typeof(IOwned))));
        Assert.Equal([typeof(CoinRoom)], shared); // the ledger keeps the coins of the accounts apart
    }

    /// <summary>All rooms write into one record.</summary>
    [Fact]
    public void Each_kept_value_has_a_name_and_a_number_of_its_own()
    {
        var places = UserStateStore.PartTypes.SelectMany(static part => part.GetMembers(BindingFlags.Public | BindingFlags.Instance))
            .Select(static member => member.GetCustomAttribute<JsonPropertyAttribute>()).OfType<JsonPropertyAttribute>().ToArray();
        Assert.Distinct(places.Select(static place => place.PropertyName));
        Assert.Distinct(places.Select(static place => place.Order).Where(static number => number != 0));
    }

    private sealed class NeighboursInstaller : Installer
    {
        public override void InstallBindings() => Bind<FigureModelManager>().With(new GamePlayEventDataCollection([])).ToInterfaces();
    }
}

/// <summary>A room with user data that exists only in this test.</summary>
public sealed class StickerRoom(UserStateFile file)
    : SyncedRoom<StickerCloudState>(file, new("Stickers", "stickerstate", "Syncing stickers."))
{
    public IReadOnlyList<string> All => Get<State>().Stickers;

    public void Add(string sticker)
    {
        Change<State>(kept => kept.Stickers.Add(sticker));
        Save();
    }

    protected override Merged Merge(StickerCloudState? remote) => new(IsLocalOutdated: false);
    protected override StickerCloudState ForCloud() => new();

    private sealed class State : IOwned
    {
        [JsonProperty("stickers")] public List<string> Stickers = [];
        public void Receive(IOwned shown, IOwned before) => Stickers.AddRange(((State)shown).Stickers.Except(((State)before).Stickers));
        public bool ShouldSerializeStickers() => Stickers.Count > 0;
    }
}

public sealed class StickerCloudState : SynchronizedUserState;
