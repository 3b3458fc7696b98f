using System.IO.Pipes;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Engine.Storage;
using Engine.Time;

namespace Engine.Machine;

/// <summary>
/// Lets only one instance of the program run on a folder; later instances pass their link to it, or an empty text if they have none. Only
/// the same user can connect.
/// </summary>
internal sealed partial class SingleStart : IDisposable
{
    private const int LongestLink = 8192, Writing = 2;
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(5);

    private readonly CancellationTokenSource ending = new();
    private readonly FileStream claim;
    private readonly Task listening;

    private SingleStart(FileStream claim, string folder, Action<string> linkCame)
    {
        this.claim = claim;
        listening = Listen(NameOf(folder), linkCame);
        listening.Unawaited();
    }

    /// <summary>Returns null if another instance has the folder. The system releases the claim of an instance that was killed.</summary>
    /// <exception cref="HeldFileException">The program may not write there.</exception>
    public static SingleStart? TryClaim(string folder, Action<string> linkCame)
    {
        var place = Path.Combine(folder, "running");
        try
        {
            return new(new FileStream(place, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None), folder, linkCame);
        }
        catch (IOException error) when (SafeFile.IsInUse(error)) { return null; }
        catch (UnauthorizedAccessException error) { throw new HeldFileException(File.Exists(place) ? place : folder, error); }
    }

    /// <exception cref="TimeoutException">The running instance does not answer.</exception>
    public static void HandOver(string folder, string link)
    {
        try
        {
            using var pipe = new NamedPipeClientStream(".", NameOf(folder), PipeDirection.Out, PipeOptions.CurrentUserOnly);
            pipe.Connect(patience);
            pipe.Write(Encoding.UTF8.GetBytes(link));
        }
        catch (Exception error) when (error is TimeoutException or IOException or SocketException or UnauthorizedAccessException)
        {
            throw new TimeoutException("The program runs already, but does not answer", error);
        }
    }

    public void Dispose()
    {
        ending.Cancel();
        // The next start could not listen beside this one. An error has been reported already.
        ((IAsyncResult)listening).AsyncWaitHandle.WaitOne(patience);
        claim.Dispose();
    }

    private async Task Listen(string name, Action<string> linkCame)
    {
        while (!ending.IsCancellationRequested)
        {
            await using var pipe = new NamedPipeServerStream(name, PipeDirection.In, 1, PipeTransmissionMode.Byte,
                PipeOptions.CurrentUserOnly | PipeOptions.Asynchronous);
            var buffer = new byte[LongestLink];
            try
            {
                await pipe.WaitForConnectionAsync(ending.Token).ConfigureAwait(false);
                using var limit = CancellationTokenSource.CreateLinkedTokenSource(ending.Token);
                limit.CancelAfter(patience);
                var count = await pipe.ReadAtLeastAsync(buffer, LongestLink, throwOnEndOfStream: false, limit.Token).ConfigureAwait(false);
                if (count < LongestLink) linkCame(Encoding.UTF8.GetString(buffer, 0, count));
            }
            // The other instance has ended, or was another user's.
            catch (Exception error) when (error is IOException or OperationCanceledException or UnauthorizedAccessException) { }
        }
    }

    private static string NameOf(string folder)
    {
        var place = Encoding.UTF8.GetBytes(WithoutLinks(Path.GetFullPath(folder)));
        var name = "companion-" + Convert.ToHexStringLower(SHA256.HashData(place))[..16];
        if (OperatingSystem.IsWindows()) return name;
        // Another user cannot take the name first there. The folder for temporary files may be another one for each instance, and too long
        // for a socket.
        var own = $"/run/user/{UserId()}";
        return Path.Combine(Reach(own, Writing) == 0 ? own : "/tmp", name);
    }

    [LibraryImport("libc", EntryPoint = "geteuid")]
    private static partial uint UserId();

    /// <summary>Returns 0 if this user may do that there. In some containers the folder is there, but not the user's.</summary>
    [LibraryImport("libc", EntryPoint = "access", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int Reach(string place, int toDo);

    /// <summary>Both instances must find the same name, even if one of them was given a linked folder.</summary>
    private static string WithoutLinks(string folder)
    {
        if (Path.GetDirectoryName(folder) is not { } above) return folder;
        var place = Path.Combine(WithoutLinks(above), Path.GetFileName(folder));
        return Directory.ResolveLinkTarget(place, returnFinalTarget: true) is { } target ? WithoutLinks(target.FullName) : place;
    }
}
