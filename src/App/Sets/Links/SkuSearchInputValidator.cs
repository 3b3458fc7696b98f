namespace App.Sets.Links;

/// <summary>Checks whether a text is the beginning of a set's number.</summary>
public sealed class SkuSearchInputValidator(ContentIndex contents)
{
    public bool IsInputValid(string input) =>
        contents.All.Values.Any(content =>
            content.IsIdentifierBaseSku && content.ContentIdentifier.StartsWith(input, StringComparison.Ordinal));
}
