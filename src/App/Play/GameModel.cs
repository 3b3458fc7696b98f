using App.Data;
using App.Data.UserData;
using App.Utility;
using Engine.Time;
using Foundation.Logging;
using Foundation.Timing;

namespace App.Play;

/// <summary>The user's progress in the game. Each change is saved, reported to observers and synchronized with the account.</summary>
public interface IGameModel
{
    /// <summary>Provides the actions that add and remove an observer.</summary>
    void InitObserver(ref Action<IGameView>? addObserverCallback, ref Action<IGameView>? removeObserverCallback);
    void AddReportedPost(string postId);
    void AddFavoriteContent(string identifier);
    void RemoveFavoriteContent(string identifier);
    void SetExerciseCompleted(int uid);
    void SyncStateController(bool isLoginSync);

    /// <summary>Deletes the progress that is stored for the account.</summary>
    Task<ResetResult> ResetProgress();
    void AddToTotalCoinCount(int amount);
    void SaveRace(int raceCoins);
}

/// <summary>Observes the progress. Called once when it is added, and then after every change.</summary>
public interface IGameView
{
    void UpdateModel(IGameModel model);
}

public sealed class GameModel : IGameModel
{
    private readonly IMoskLogger logger = new MoskLogger<GameModel>();
    private readonly List<IGameView> observerViews = [];
    private readonly CoinRoom coins;
    private readonly RaceRoom races;
    private readonly TrainingRoom training;
    private readonly CommunityRoom community;
    private readonly FavoriteRoom favorites;
    private readonly ISyncController syncController;

    /// <summary>Loads the user's data, so that it is available to all objects that are created later.</summary>
    public GameModel(ProgressFiles files, CoinRoom coins, RaceRoom races, TrainingRoom training, CommunityRoom community,
        FavoriteRoom favorites, ISyncController syncController)
    {
        (this.coins, this.races, this.training) = (coins, races, training);
        (this.community, this.favorites, this.syncController) = (community, favorites, syncController);
        files.Load();
    }

    public void InitObserver(ref Action<IGameView>? addObserverCallback, ref Action<IGameView>? removeObserverCallback) =>
        (addObserverCallback, removeObserverCallback) = (AddObserver, view => observerViews.Remove(view));

    public void AddToTotalCoinCount(int amount)
    {
        coins.AddToTotalCoinCount(amount);
        Notify();
        NotifyAfter(syncController.SyncCoinCount());
        coins.Save();
    }

    public void SaveRace(int raceCoins)
    {
        races.SaveRaceStats(raceCoins);
        Notify();
        NotifyAfter(syncController.SyncRacingStats());
        races.Save();
    }

    public void SetExerciseCompleted(int uid)
    {
        training.SetExerciseCompleted(uid);
        Notify();
        NotifyAfter(syncController.SyncTrainingState());
    }

    public void AddReportedPost(string postId)
    {
        community.AddReportedPost(postId);
        Notify();
        RemoveFavoriteContent(postId);
    }

    public void AddFavoriteContent(string identifier)
    {
        if (favorites.AddFavoriteContent(identifier, DateTimeUtility.ToGeneralText(Clock.UtcNow))) KeepFavorites();
    }

    public void RemoveFavoriteContent(string identifier)
    {
        if (favorites.RemoveFavoriteContent(identifier)) KeepFavorites();
    }

    public void SyncStateController(bool isLoginSync) => syncController.SyncAll(isLoginSync, Notify);
    public Task<ResetResult> ResetProgress() => syncController.ResetProgress(Notify);

    private void KeepFavorites()
    {
        favorites.Save();
        Notify();
        NotifyAfter(syncController.SyncFavoriteState(isLoginSync: false));
    }

    private void AddObserver(IGameView view)
    {
        if (observerViews.Contains(view)) logger.Warning($"Trying to add {view} as an observer more than once (skipping)!");
        else observerViews.Add(view);
        view.UpdateModel(this);
    }

    private void Notify()
    {
        foreach (var view in observerViews.ToArray()) Guard.Run(view.UpdateModel, this, view);
    }

    /// <summary>Notifies observers after the sync; callers do not wait for it.</summary>
    private void NotifyAfter(Task<AppStateSyncResult> sync) => sync.ResultWithCallback(
        result =>
        {
            if (result.Success) Notify();
        },
        error => logger.Error("A sync failed", error));
}
