namespace Foundation.Text;

public static class UriExtensions
{
    /// <summary>Joins with exactly one slash between the parts.</summary>
    public static Uri Append(this Uri uri, params IEnumerable<string> paths) =>
        new(paths.Aggregate(uri.AbsoluteUri, (address, path) => $"{address.TrimEnd('/')}/{path.TrimStart('/')}"));
}
