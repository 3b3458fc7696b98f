namespace App.Creations.SocialContent;

public interface IBlockingUserUtility
{
    /// <summary>Returns whether the service has confirmed the request. Listeners reload their lists in any case.</summary>
    Task<bool> BlockUser(string userId, string userName);

    /// <inheritdoc cref="BlockUser"/>
    Task<bool> UnblockUser(string userId);
}

public sealed class BlockingUserUtility(ISocialContentService service, BlockedPeople blocked) : IBlockingUserUtility
{
    public async Task<bool> BlockUser(string userId, string userName)
    {
        var answer = await service.BlockUser(userId, userName);
        if (answer is not null) blocked.Add(userId);
        NavigationEventBus.OnUserBlocked.Publish(userId);
        return answer is not null;
    }

    public async Task<bool> UnblockUser(string userId)
    {
        var answer = await service.UnblockUser(userId);
        if (answer is not null) blocked.Remove(userId);
        NavigationEventBus.OnUserUnblocked.Publish(userId);
        return answer is not null;
    }
}
