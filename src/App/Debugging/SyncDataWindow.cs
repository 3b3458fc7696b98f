using System.Globalization;
using App.AccountService;
using App.Data;
using App.Data.CloudStates;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;

namespace App.Debugging;

/// <summary>Shows the user's data in the developers' menu as they are stored in the cloud, and the result of the last sync.</summary>
public sealed class SyncDataWindow : Component
{
    private const double SecondsBetweenLooks = 5;
    private const float TimeoutDuration = 10;

    private ISyncController syncController = null!;
    private ILoginUtility loginUtility = null!;
    private IAppStateServiceFacade appStateService = null!;
    private (StateSyncType Type, Label Text)[] states = [];
    private Label result = null!;
    private double nextLook;

    public void InjectDependencies(ISyncController syncController, IEnumerable<ISyncedRoom> rooms, ILoginUtility loginUtility,
        IAppStateServiceFacade appStateService)
    {
        this.syncController = syncController;
        this.loginUtility = loginUtility;
        this.appStateService = appStateService;
        result = Object.PutLabel("Result", "", SmallBuilding.TextSize, 700);
        states = [.. rooms.Select(room => (room.Type, Object.PutLabel(room.Type.StateName, "", SmallBuilding.TextSize)))];
    }

    protected override void Enabled() => nextLook = 0;

    protected override void EachFrame()
    {
        if (Clock.RealNow < nextLook) return;
        nextLook = Clock.RealNow + SecondsBetweenLooks;
        result.Text = Describe(syncController.SyncState);
        foreach (var (type, text) in states) Show(type, text).Unawaited();
    }

    private string Describe(SyncState sync) =>
        !loginUtility.IsAuthenticated ? "Nobody is signed in."
        : sync.State == SyncResult.NotSynced ? $"{sync.State}"
        : string.Create(CultureInfo.InvariantCulture, $"{sync.State}, {sync.SyncTimestamp:HH:mm:ss}");

    private async Task Show(StateSyncType type, Label text)
    {
        text.Object.Active = loginUtility.IsAuthenticated;
        if (!loginUtility.IsAuthenticated) return;
        string state;
        try { state = $"{(await appStateService.DownloadState(type.StateName, TimeoutDuration)).Content?["content"]}"; }
        catch (Exception error) { state = error.Message; }
        if (text.Exists()) text.Text = $"{type.Name}: {state}";
    }
}
