using System.Globalization;
using App.Data.UserCreations;
using App.Sets;
using App.Toys.Levels;

namespace App.Creations.SocialContent;

/// <summary>A level for the community and creation screens, made by the user or by another one.</summary>
public sealed class MoskInspirationContentData : IContentData
{
    private readonly int uid;

    /// <summary>Creates the data for one of the user's own creations.</summary>
    public MoskInspirationContentData(UserCreation creation)
    {
        uid = creation.GetUID();
        InspirationUrl = ThumbnailUrl = uid.ToString(CultureInfo.InvariantCulture);
        var share = creation.ShareData;
        VessaroUser = new(share?.UserId ?? "", share?.Username ?? "", new(share?.UserId));
        VessaroPostId = share?.Id ?? "";
        (DisplayTitle, VessaroChallengeId, VessaroCoinScore) = (creation.Title, creation.ChallengeId, creation.CoinCount);
        (GameEventList, CustomBlockSettings) = (creation.GameEventList, creation.CustomBlockSettings);
        (PlayPortalType, GameModeActiveHex) = (creation.PlayPortalType, creation.GameModeActiveHex);
    }

    /// <summary>Creates the data for the weekly challenge itself, which has no author.</summary>
    public MoskInspirationContentData(WeeklyChallengeResponseData challenge)
    {
        uid = -1;
        VessaroPostId = VessaroChallengeId = AnalyticsEvent = challenge.ChallengeId ?? "";
        DisplayTitle = DisplayHeader = challenge.Title;
        DisplayBody = challenge.Body?.Replace("</p>", "\n\n").Replace("<p>", "");
        InspirationUrl = ThumbnailUrl = challenge.ImageUrl ?? "";
    }

    /// <summary>Creates the data for a shared post, which must have a picture.</summary>
    public MoskInspirationContentData(SharedPost post, string? challengeId = null)
    {
        uid = -1;
        VessaroPostId = AnalyticsEvent = post.Id ?? "";
        (DisplayTitle, VessaroChallengeId) = (post.Title, challengeId);
        VessaroUser = new(post.UserData?.Puid ?? "", post.UserData?.DisplayName ?? "", new(post.UserData?.Puid));
        var picture = post.Images?[0].ImageUrls;
        (InspirationUrl, ThumbnailUrl) = (picture?.Medium?.Url ?? "", picture?.Small?.Url ?? "");
    }

    /// <summary>The suffix that analytics add to the name of the screen.</summary>
    public string? AnalyticsEvent { get; }

    // These texts are only set for the weekly challenge.
    public string? DisplayHeader { get; }
    public string? DisplayBody { get; }

    public int GameModeActiveHex { get; }
    public IReadOnlyList<LevelPlayGameEvent>? GameEventList { get; }
    public IReadOnlyList<CustomBlockSetting>? CustomBlockSettings { get; }
    public PlayPortalType PlayPortalType { get; }

    /// <summary>Null if the level does not belong to a weekly challenge.</summary>
    public string? VessaroChallengeId { get; }

    /// <summary>The id of a weekly challenge without its suffix for a language.</summary>
    public static string ChallengeInAnyLanguage(string? id) => id?.LastIndexOf('_') is >= 0 and var end ? id[..end] : id ?? "";

    public int VessaroCoinScore { get; }
    public string? DisplayTitle { get; }

    /// <summary>The address of the large picture; for the user's own creations, the creation's number.</summary>
    public string InspirationUrl { get; }
    public string ThumbnailUrl { get; }

    /// <summary>Empty for one of the user's own creations that was never shared.</summary>
    public string VessaroPostId { get; }

    /// <summary>Null for the weekly challenge.</summary>
    public User? VessaroUser { get; }

    public int GetUID() => uid;
}

public sealed record User(string UserId, string UserName, InspirationAvatar UserAvatar);

/// <summary>The user whose avatar is shown.</summary>
public sealed class InspirationAvatar(string? userId)
{
    public string? UserId { get; } = userId;
}
