namespace ModelToolkit.Ostrel;

/// <summary>For contents that need no access keys, and so no log-in.</summary>
public sealed class NoContentKeys : IContentKeyRoot
{
    public event Action? OnInitializeDone { add { } remove { } }

    public bool IsInitialized => true;
    public IOSTRELProvider? OSTRELProvider => null;

    public void Initialize() { }
    public void InitializeOSTREL() { }
    public void SetHTTPServiceOSTREL() { }
}
