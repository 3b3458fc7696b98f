using App.Data;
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
    void SaveRace(int coins);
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
    private readonly IDataManager dataManager;
    private readonly ISyncController syncController;

    /// <summary>Loads the user's data, so that it is available to all objects that are created later.</summary>
    public GameModel(IDataManager dataManager, ISyncController syncController)
    {
        (this.dataManager, this.syncController) = (dataManager, syncController);
        dataManager.LoadUserState();
        dataManager.LoadUserCreationDataStore();
    }

    public void InitObserver(ref Action<IGameView>? addObserverCallback, ref Action<IGameView>? removeObserverCallback) =>
        (addObserverCallback, removeObserverCallback) = (AddObserver, view => observerViews.Remove(view));

    public void AddToTotalCoinCount(int amount)
    {
        dataManager.AddToTotalCoinCount(amount);
        Notify();
        NotifyAfter(syncController.SyncCoinCount());
        dataManager.SaveUserState();
    }

    public void SaveRace(int coins)
    {
        dataManager.SaveRace(coins);
        Notify();
        NotifyAfter(syncController.SyncRacingStats());
        dataManager.SaveUserState();
    }

    public void SetExerciseCompleted(int uid)
    {
        dataManager.SetExerciseCompleted(uid);
        Notify();
        NotifyAfter(syncController.SyncTrainingState());
    }

    public void AddReportedPost(string postId)
    {
        dataManager.AddReportedPost(postId);
        Notify();
        RemoveFavoriteContent(postId);
    }

    public void AddFavoriteContent(string identifier)
    {
        if (dataManager.AddFavoriteContent(identifier, DateTimeUtility.ToGeneralText(Clock.UtcNow))) KeepFavorites();
    }

    public void RemoveFavoriteContent(string identifier)
    {
        if (dataManager.RemoveFavoriteContent(identifier)) KeepFavorites();
    }

    public void SyncStateController(bool isLoginSync) => syncController.SyncAll(isLoginSync, Notify);
    public Task<ResetResult> ResetProgress() => syncController.ResetProgress(Notify);

    private void KeepFavorites()
    {
        dataManager.SaveUserState();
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
