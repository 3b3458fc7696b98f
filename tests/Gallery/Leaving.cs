namespace Gallery;

/// <summary>What a page does when the next one comes; an object of it owns this.</summary>
internal sealed class Leaving(Action end) : IDisposable
{
    public void Dispose() => end();
}
