using App.Data;
using Engine.Injection;

/// <summary>Without an account every sync succeeds at once.</summary>
internal sealed class NoAccount : ISyncController
{
    public SyncState SyncState { get; } = new();
    public void SyncAll(bool isLoginSync, Action? onChange) { }
    public Task<AppStateSyncResult> SyncCoinCount() => Done;
    public Task<AppStateSyncResult> SyncRacingStats() => Done;
    public Task<AppStateSyncResult> SyncTrainingState() => Done;
    public Task<AppStateSyncResult> SyncFavoriteState(bool isLoginSync) => Done;
    public Task ResetProgress(Action? onChange) => Task.CompletedTask;

    private static Task<AppStateSyncResult> Done => Task.FromResult(new AppStateSyncResult(IsLocalOutdated: false, Success: true));

    /// <summary>Nested, so that no program finds it by itself and goes without its account.</summary>
    public sealed class Bindings : Installer
    {
        public override void InstallBindings() => Bind<NoAccount>().ToInterfaces();
    }
}
