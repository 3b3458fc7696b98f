using App.AccountService;

namespace App.Creations.SocialContent;

public interface IBlockingUserUtility
{
    /// <summary>
    /// Returns whether the user is blocked now. A failure is told on whichever page the child is by then. Listeners reload their lists in
    /// any case.
    /// </summary>
    Task<bool> BlockUser(string userId, string userName);

    /// <summary>Returns whether the user is no longer blocked. Otherwise like <see cref="BlockUser"/>.</summary>
    Task<bool> UnblockUser(string userId);
}

public sealed class BlockingUserUtility(ISocialContentService service, BlockedPeople blocked, IProfileServiceFacade profile)
    : IBlockingUserUtility
{
    public async Task<bool> BlockUser(string userId, string userName)
    {
        var isBlocked = await IsSo(service.BlockUser(userId, userName), userId, isBlocked: true, "MOSK_UI/Notification Not Blocked");
        if (isBlocked) blocked.Add(userId);
        NavigationEventBus.OnUserBlocked.Publish(userId);
        return isBlocked;
    }

    public async Task<bool> UnblockUser(string userId)
    {
        var isFree = await IsSo(service.UnblockUser(userId), userId, isBlocked: false, "MOSK_UI/Notification Still Blocked");
        if (isFree) blocked.Remove(userId);
        NavigationEventBus.OnUserUnblocked.Publish(userId);
        return isFree;
    }

    /// <summary>Asks how things stand after a failure, as only the answer may have been lost.</summary>
    /// <param name="failure">The term that tells the child who has asked. Another one may have signed in since.</param>
    private async Task<bool> IsSo(Task<BlockUserData?> request, string userId, bool isBlocked, string failure)
    {
        var asker = profile.CurrentUser;
        var isDone = await request is not null;
        if (asker != profile.CurrentUser) return false;
        if (isDone || (await service.GetBlockedUsers())?.Exists(user => user.UserId == userId) == isBlocked) return true;
        if (asker == profile.CurrentUser) NavigationEventBus.OnRequestFailed.Publish(failure);
        return false;
    }
}
