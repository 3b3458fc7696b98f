using Newtonsoft.Json;

namespace LocalServices.Identity;

/// <summary>An account with which a user can sign in.</summary>
public sealed record Account(string Id, string Nickname, string Username, bool IsAdult)
{
    public const string SharePhotos = "consent://global/share-photos";

    public const int LongestName = 24;

    public string Country { get; init; } = "GB";
    public string Email { get; init; } = "";
    public bool IsEmailVerified { get; init; }

    /// <summary>One of the pictures that the avatar service has.</summary>
    public string Avatar { get; init; } = "";

    /// <summary>What the account may do, by consent of a grown-up.</summary>
    public IReadOnlyList<string> Consents { get; init; } = [];

    /// <summary>What a grown-up has said no to. A consent that is neither here nor among the others has no answer yet.</summary>
    public IReadOnlyList<string> Refusals { get; init; } = [];

    /// <summary>Whether a grown-up allows that others see the account's photos; one of the <see cref="Consents"/>.</summary>
    [JsonIgnore]
    public bool MaySharePhotos
    {
        get => Consents.Contains(SharePhotos);
        init
        {
            string[] answered = [SharePhotos];
            Consents = [.. Consents.Except(answered), .. value ? answered : []];
            Refusals = [.. Refusals.Except(answered), .. value ? [] : answered];
        }
    }
}
