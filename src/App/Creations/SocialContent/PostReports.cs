using App.Data.UserData;
using App.Utility;
using Engine.Injection;
using Foundation.Logging;

namespace App.Creations.SocialContent;

/// <summary>
/// Reports photos to the community. What cannot be sent waits on this device until it can, also after a restart. If another user is signed
/// in by then, it is sent in nobody's name.
/// </summary>
public sealed class PostReports : IInitialize, IDisposable
{
    private const string Reason = "Other";

    private readonly IMoskLogger logger = new MoskLogger<PostReports>();
    private readonly CommunityRoom room;
    private readonly OwnerRoom owners;
    private readonly ISocialContentService service;
    private readonly Retry sending;

    public PostReports(CommunityRoom room, OwnerRoom owners, ISocialContentService service)
    {
        (this.room, this.owners, this.service) = (room, owners, service);
        sending = new(SendAll);
    }

    public void Report(string postId)
    {
        logger.Info("Reporting post.");
        room.AddUnsentReport(postId, owners.SignedIn);
        sending.Begin();
    }

    public void Initialize() => sending.Begin();
    public void Dispose() => sending.Dispose();

    private async Task<bool> SendAll()
    {
        foreach (var postId in room.GetUnsentReports())
            if (await TrySend(postId) && !sending.HasEnded) room.RemoveUnsentReport(postId);
        return room.GetUnsentReports().Count == 0;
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
