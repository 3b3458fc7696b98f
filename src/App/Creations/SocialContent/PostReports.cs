using App.Data.UserData;
using Engine.Devices;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;

namespace App.Creations.SocialContent;

/// <summary>
/// Reports photos to the community. What cannot be sent waits on this device until it can, also after a restart. If another user is signed
/// in by then, it is sent in nobody's name.
/// </summary>
public sealed class PostReports(CommunityRoom room, OwnerRoom owners, ISocialContentService service) : IInitialize, IDisposable
{
    private const string Reason = "Other";
    private const double SecondsBetweenLooks = 1, ShortestWait = 4, LongestWait = 300;

    private readonly IMoskLogger logger = new MoskLogger<PostReports>();
    private readonly CancellationTokenSource end = new();
    private bool isSending;

    public void Report(string postId)
    {
        logger.Info("Reporting post.");
        room.AddUnsentReport(postId, owners.SignedIn);
        Send();
    }

    public void Initialize() => Send();
    public void Dispose() => end.Cancel();

    private void Send()
    {
        if (!isSending) SendAll().Unawaited();
    }

    private async Task SendAll()
    {
        isSending = true;
        try
        {
            for (var wait = ShortestWait; ; wait = Math.Min(2 * wait, LongestWait))
            {
                foreach (var postId in room.GetUnsentReports())
                    if (await TrySend(postId) && !end.IsCancellationRequested) room.RemoveUnsentReport(postId);
                if (room.GetUnsentReports().Count == 0) return;
                await Frames.RealDelay(wait, end.Token);
                while (!Device.HasNetwork) await Frames.RealDelay(SecondsBetweenLooks, end.Token);
            }
        }
        finally { isSending = false; }
    }

    private async Task<bool> TrySend(string postId)
    {
        try
        {
            var isSigned = room.GetReporter(postId) is { Length: > 0 } reporter && reporter == owners.SignedIn;
            if (await service.ReportPost(new(postId, Reason, isSigned)) is not { Data: { } report }) return false;
            logger.Debug($"Reported post. Post id: {report.AlbumId}. Reason: {report.ReportReason}.");
            return true;
        }
        catch (Exception error)
        {
            logger.Error($"Reporting post {postId} failed: {error.Message}");
            return false;
        }
    }
}

internal sealed class PostReportsInstaller : Installer
{
    public override void InstallBindings() => Bind<PostReports>().AtOnce();
}
