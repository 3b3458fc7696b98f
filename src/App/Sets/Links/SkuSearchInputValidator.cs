using App.Data;

namespace App.Sets.Links;

/// <summary>Whether there is a set whose number begins like this.</summary>
public sealed class SkuSearchInputValidator(ContentIndex contents)
{
    public bool IsInputValid(string input) =>
        contents.All.Values.Any(content => content.IsIdentifierBaseSku && content.ContentIdentifier.StartsWith(input, StringComparison.Ordinal));
}
