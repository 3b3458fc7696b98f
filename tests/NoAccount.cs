using App.Data;
using Engine.Injection;

/// <summary>Without an account every sync succeeds at once.</summary>
internal sealed class NoAccount : Installer, ISyncController
{
    public SyncState SyncState { get; } = new();
    public override void InstallBindings() => Bind<NoAccount>().ToInterfaces().From(this);
    public void SyncAll(bool isLoginSync, Action? onChange) { }
    public Task<AppStateSyncResult> SyncCoinCount() => Done;
    public Task<AppStateSyncResult> SyncRacingStats() => Done;
    public Task<AppStateSyncResult> SyncTrainingState() => Done;
    public Task<AppStateSyncResult> SyncFavoriteState(bool isLoginSync) => Done;
    public Task ResetProgress(Action? onChange) => Task.CompletedTask;

    private static Task<AppStateSyncResult> Done => Task.FromResult(new AppStateSyncResult(IsLocalOutdated: false, Success: true));
}
