namespace Gallery;

/// <summary>Runs an action when the page is left; must be owned by one of the page's objects.</summary>
internal sealed class Leaving(Action end) : IDisposable
{
    public void Dispose() => end();
}
