/*
 * Builds links to a set's page or to the figure roster, and takes them apart again. ParseUrl cuts
 * a link at its slashes, reads the content type and leaves the rest to one of two checks: building
 * instructions need an identifier that begins a known set number, while figure updates also need
 * the right Go number and a starter course. A refusal is returned with its reason, not thrown.
 * MakeUrl and ParseUrl rely on the same order of pieces, so they must change together.
 */
using App.Configuration;
using Engine.Injection;

namespace App.Sets.Links;

/// <summary>Parses the links that are printed on boxes and in instructions. Links are untrusted, so any text gets a result.</summary>
public sealed class UrlParser(ContentIndex contents, SkuSearchInputValidator skuSearchInputValidator, BuildConfiguration buildConfiguration)
{
    /// <summary>The number that a link for figure updates must contain.</summary>
    public const string MoskGoURL = "371";

    /// <summary>
    /// Must stay in small letters, because ParseUrl lowers the whole link before this word is
    /// compared.
    /// </summary>
    private const string FigureUpdate = "update";

    private string Start => $"https://{buildConfiguration.WebDomain}/go";

    /// <summary>Shortens an untrusted text to a single line for the log.</summary>
    public static string Shown(string text) => new([.. text.Take(200).Select(static letter => char.IsControl(letter) ? ' ' : letter)]);

    /// <summary>Creates a link that <see cref="ParseUrl"/> converts back into these values.</summary>
    public string MakeUrl(string contentIdentifier, UrlContentType contentType, string deepLinkingId = "") =>
        $"{Start}/{MoskGoURL}/{contentIdentifier}/{(contentType == UrlContentType.FigureUpdate ? FigureUpdate : "build")}/{deepLinkingId}";

    public UrlParseResult ParseUrl(string? url)
    {
        if (string.IsNullOrWhiteSpace(url)) return new InvalidUrlParseResult("Nothing to parse");
        // This lowers the exercise's identifier too, so the result holds it in small letters.
        url = url.ToLowerInvariant();
        if (!url.StartsWith(Start, StringComparison.Ordinal)) return new InvalidUrlParseResult("Url does not contain scheme and/or domain");
        // The two slashes of the scheme leave an empty piece at index 1. With a plain domain at 2
        // and go at 3, the Go number is at 4, the set's identifier at 5, the content type at 6 and
        // the exercise at 7.
        var pieces = url.Split('/');
        if (pieces.Length < 5) return new InvalidUrlParseResult("Url does not contain Go number");
        if (pieces.Length < 6) return new InvalidUrlParseResult("Url does not contain SKU number");
        if (pieces.Length < 7) return new InvalidUrlParseResult("Url does not contain content type");
        // Leading zeros are dropped, so 0071045 becomes 71045. The exercise is optional and stays
        // empty without an eighth piece; later pieces are ignored.
        var (goNumber, contentIdentifier, deepLinkingId) = (pieces[4], pieces[5].TrimStart('0'), pieces.Length > 7 ? pieces[7] : "");
        return ParseContentType(pieces[6]) == UrlContentType.FigureUpdate
            ? TryParseFigureUpdateUrl(goNumber, contentIdentifier, deepLinkingId)
            : TryParseBuildingInstructionUrl(contentIdentifier, deepLinkingId);
    }

    /// <summary>
    /// An unfamiliar word is not refused but counts as building instructions.
    /// </summary>
    private static UrlContentType ParseContentType(string word) =>
        word == FigureUpdate ? UrlContentType.FigureUpdate : UrlContentType.BuildingInstructions;

    /// <summary>
    /// The Go number plays no part here. The beginning of a set number is enough, and the result
    /// then holds just that beginning.
    /// </summary>
    private UrlParseResult TryParseBuildingInstructionUrl(string contentIdentifier, string deepLinkingId) =>
        skuSearchInputValidator.IsInputValid(contentIdentifier)
            ? new UrlParseResult(true, contentIdentifier, deepLinkingId, UrlContentType.BuildingInstructions)
            : new InvalidUrlParseResult("Content Identifier is not valid");

    private UrlParseResult TryParseFigureUpdateUrl(string goNumber, string contentIdentifier, string deepLinkingId)
    {
        if (goNumber != MoskGoURL) return new InvalidUrlParseResult("Invalid Go Url number");
        if (!skuSearchInputValidator.IsInputValid(contentIdentifier)) return new InvalidUrlParseResult("Content Identifier is not valid");
        // only the beginning of a number
        if (contents.FindFirst(contentIdentifier) is not { } content) return new InvalidUrlParseResult("Unknown error when parsing Url");
        return content.IsStarterCourse
            ? new UrlParseResult(true, contentIdentifier, deepLinkingId, UrlContentType.FigureUpdate)
            : new InvalidUrlParseResult("Content is not a Starter Course");
    }
}

internal sealed class UrlParserInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<SkuSearchInputValidator>().NewEachTime();
        Bind<UrlParser>().AtOnce();
    }
}
