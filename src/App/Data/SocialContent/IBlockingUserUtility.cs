namespace App.Data.SocialContent;

/// <summary>Keeps other people's creations away from the user. Both answer whether the community's service did.</summary>
public interface IBlockingUserUtility
{
    Task<bool> BlockUser(string userId, string userName);
    Task<bool> UnblockUser(string userId);
}
