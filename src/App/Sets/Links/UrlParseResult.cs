namespace App.Sets.Links;

/// <summary>The target of a link.</summary>
public enum UrlContentType
{
    /// <summary>A set's training page.</summary>
    BuildingInstructions = 0,
    /// <summary>The figure roster.</summary>
    FigureUpdate = 1,
}

public record UrlParseResult(bool IsValid, string ContentIdentifier = "", string DeepLinkingId = "",
    UrlContentType ContentType = UrlContentType.BuildingInstructions);

/// <param name="Error">The reason, which is written to the log.</param>
public sealed record InvalidUrlParseResult(string Error) : UrlParseResult(false)
{
    public override string ToString() => Error;
}
