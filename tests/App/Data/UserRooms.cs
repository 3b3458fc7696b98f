using App.Data;
using App.Data.CloudStates;
using App.Data.Serialization;
using App.Data.UserCreations;
using App.Data.UserData;
using App.Play;
using App.Sets;
using App.Toys;

namespace App.Tests.Data;

/// <summary>Creates the rooms with the same dependencies as the container, but fast enough for thousands of restarts.</summary>
internal sealed class UserRooms
{
    public UserRooms(ISerializer<UserStateStore> states, ISerializer<UserCreationDataStore> creations, IFigureModelManager figures)
    {
        File = new("userstate", states);
        Onboarding = new(File, figures);
        Accounts = new(File);
        var (accounts, contents, training) = (Accounts, new ContentIndex(), new TrainingRoom(File));
        var (coins, races, favorites) = (new CoinRoom(File, accounts), new RaceRoom(File), new FavoriteRoom(File, Onboarding));
        var collection = new CollectionRoom(File, contents, training);
        Owners = new(File, accounts, coins, new(File), favorites);
        Synced = [coins, races, training, favorites, collection];
        Creations = new(new("usercreationdata", creations, Owners), Owners);
        Coins = coins;
        var (files, community) = (new ProgressFiles(File, Creations, Onboarding, coins, races), new CommunityRoom(File));
        Data = new(files, File, Onboarding, coins, races, training, favorites, collection,
            new(File), community, new(File, figures), accounts, new(File), Creations, contents);
        MakeGame = sync => new(files, coins, races, training, community, favorites, sync);
    }

    public UserStateFile File { get; }
    public CreationRoom Creations { get; }
    public OnboardingRoom Onboarding { get; }
    public AccountRoom Accounts { get; }
    public CoinRoom Coins { get; }
    public OwnerRoom Owners { get; }
    public ISyncedRoom[] Synced { get; }
    public DataManager Data { get; }
    public Func<ISyncController, GameModel> MakeGame { get; }
}
