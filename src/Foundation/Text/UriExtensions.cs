namespace Foundation.Text;

public static class UriExtensions
{
    /// <summary>Appends the parts, separated by exactly one slash.</summary>
    public static Uri Append(this Uri uri, params IEnumerable<string> paths) =>
        new(paths.Aggregate(uri.AbsoluteUri, (address, path) => $"{address.TrimEnd('/')}/{path.TrimStart('/')}"));
}
