using System.Net;
using System.Text.RegularExpressions;
using LocalServices.Hosting;

/// <summary>The page on which grown-ups judge shared photos, behind a sum that small children cannot do yet.</summary>
internal static partial class PhotosPage
{
    public static async Task<string> Open(ServiceHost services, HttpClient client)
    {
        var address = AddressOf(services);
        var question = await client.GetStringAsync(address);
        var (sum, id) = (Sums().Match(question), Value(question, "sum"));
        var (a, b) = (int.Parse(sum.Groups["a"].Value), int.Parse(sum.Groups["b"].Value));
        using var form = new FormUrlEncodedContent([new("sum", id), new("answer", $"{(sum.Groups["sign"].Value == "x" ? a * b : a / b)}")]);
        using var answer = await client.PostAsync(address, form);
        return await answer.Content.ReadAsStringAsync();
    }

    /// <param name="reason">Why the photo is refused; null approves it.</param>
    public static async Task Judge(ServiceHost services, HttpClient client, string post, string? reason)
    {
        var key = Value(await Open(services, client), "key");
        using var form = new FormUrlEncodedContent([new("key", key), new("post", post),
            reason is null ? new("decision", "yes") : new("reason", reason)]);
        using var answer = await client.PostAsync(AddressOf(services), form);
        Assert.Equal(HttpStatusCode.OK, answer.StatusCode);
    }

    private static string AddressOf(ServiceHost services) => services.AddressOf("community") + "/";
    private static string Value(string page, string field) => page.Split($"name=\"{field}\" value=\"")[1].Split('"')[0];

    [GeneratedRegex(@"(?<a>\d+) (?<sign>[x/]) (?<b>\d+) =")]
    private static partial Regex Sums();
}
