using Engine.Content;
using Engine.Storage;
using Newtonsoft.Json;

namespace LocalServices.Community;

/// <summary>A creation that an account has shared.</summary>
/// <param name="Challenge">
/// The weekly challenge that it is for, if any. Posts from before challenges were named by their week only have its kind.
/// </param>
public sealed record Post(string Id, string Owner, string Title, DateTime SharedAt, string? Challenge)
{
    /// <summary>How long a picture waits for approval unless a grown-up decides earlier.</summary>
    public static readonly TimeSpan Look = TimeSpan.FromSeconds(20);
    private static readonly TimeSpan waiting = TimeSpan.FromSeconds(5);

    /// <summary>
    /// When the owner has asked for another look at the refused photo. That is possible once, and only a grown-up can decide then.
    /// </summary>
    public DateTime? AppealedAt { get; init; }

    /// <summary>When the time of waiting has begun anew, because the clock had been set back to before the photo was shared.</summary>
    public DateTime? WaitingSince { get; init; }

    /// <summary>What a grown-up has decided on the service's page.</summary>
    public bool? Decision { get; init; }

    /// <summary>Why it was not approved; a term of the services' texts.</summary>
    public string? Reason { get; init; }

    [JsonIgnore] public DateTime BeganWaiting => WaitingSince ?? SharedAt;

    public (string Status, string? Reason) Judge(DateTime now)
    {
        if (Decision is { } decision) return decision ? ("Approved", null) : ("Rejected", Reason ?? PostReasons.Other);
        if (AppealedAt is not null) return ("PendingModeration", null);
        var age = now - BeganWaiting;
        if (age < Look) return (age < waiting ? "PendingModeration" : "InModeration", null);
        return PostReasons.TellsTooMuch(Title) ? ("Rejected", PostReasons.Personal) : ("Approved", null);
    }
}

internal static class PostReasons
{
    public const string Personal = "ReasonPersonal", Other = "ReasonOther";

    /// <summary>The reasons that a grown-up can choose for a photo.</summary>
    public static readonly string[] All = [Personal, "ReasonPerson", "ReasonUnkind", Other];

    /// <summary>Whether the title seems to contain an address or a phone number, which children should not hand out.</summary>
    public static bool TellsTooMuch(string title) =>
        title.Contains('@', StringComparison.Ordinal) || title.Contains("www.", StringComparison.OrdinalIgnoreCase)
            || title.Contains("://", StringComparison.Ordinal) || title.Count(char.IsDigit) >= 6;
}

/// <summary>A post that comes with the program: a folder with "post.json" and "photo.svg".</summary>
/// <param name="Title">By locale.</param>
/// <param name="DaysAgo">Less than a week, so that it always lies in what apps ask for.</param>
internal sealed record SamplePost(string Id, IReadOnlyDictionary<string, string> Title, string Author, int Likes, double DaysAgo,
    string? Challenge)
{
    public static string Folder => Path.Combine(Folders.Packaged, "community");

    [JsonIgnore] public string Photo { get; private init; } = "";

    public static IReadOnlyList<SamplePost> ReadAll() =>
    [
        .. from name in Packaged.Named("post")
           where name.StartsWith("community/", StringComparison.Ordinal)
           let post = Packaged.Read(name, JsonConvert.DeserializeObject<SamplePost>)
           where post is not null
           select post with { Photo = Path.Combine(Folders.Packaged, Path.GetDirectoryName(name)!, "photo.svg") },
    ];
}

/// <summary>A building challenge that comes with the program: a document and a picture of the same name. The week chooses it.</summary>
internal sealed record Challenge(string Id, IReadOnlyDictionary<string, string> Title, IReadOnlyDictionary<string, string> Body)
{
    private static readonly DateTime aMonday = new(1970, 1, 19);

    [JsonIgnore] public string Photo => Path.Combine(SamplePost.Folder, Id + ".svg");

    public static IReadOnlyList<Challenge> ReadAll() =>
    [
        .. from name in Packaged.Names.Distinct()
           where Path.GetDirectoryName(name) == "community"
           let challenge = Packaged.Read(name, JsonConvert.DeserializeObject<Challenge>)
           where challenge is not null
           select challenge,
    ];

    /// <summary>Null if there is none.</summary>
    public static Challenge? OfWeek(IReadOnlyList<Challenge> all, DateTime now) => all.Count == 0 ? null : all[WeekOf(now) % all.Count];

    /// <summary>The same challenge comes again after some weeks, as a new one: "boats-2952".</summary>
    public static string InWeek(string id, DateTime time) => id.Contains('-', StringComparison.Ordinal) ? id : $"{id}-{WeekOf(time)}";

    /// <summary>Apps know a challenge by its name in one language: "boats-2952_en-gb".</summary>
    public static string NameFor(string id, string locale) => $"{id}_{locale.ToLowerInvariant()}";
    public static string? IdOf(string? name, DateTime now) => string.IsNullOrEmpty(name) ? null : InWeek(name.Split('_')[0], now);

    private static int WeekOf(DateTime time) => (int)((time - aMonday).TotalDays / 7);
}
