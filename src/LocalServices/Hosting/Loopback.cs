using Engine.Time;

namespace LocalServices.Hosting;

/// <summary>Other programs on this machine.</summary>
internal static class Loopback
{
    /// <summary>Whether somebody answers at the address, and takes what it says.</summary>
    public static async Task<bool> Answers(string address, TimeSpan patience)
    {
        using var work = RealWork.Begin(); // the one that answers may be this program
        using var client = new HttpClient(new SocketsHttpHandler { UseProxy = false, AllowAutoRedirect = false }) { Timeout = patience };
        try
        {
            using var answer = await client.GetAsync(new Uri(address)).ConfigureAwait(false);
            return answer.IsSuccessStatusCode;
        }
        catch (Exception error) when (error is HttpRequestException or OperationCanceledException) { return false; }
    }
}
