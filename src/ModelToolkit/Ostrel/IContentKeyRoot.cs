namespace ModelToolkit.Ostrel;

/// <summary>What the access keys need of the account service: the log-in that hands them out.</summary>
public interface IContentKeyRoot
{
    bool IsInitialized { get; }

    /// <summary>Null until <see cref="InitializeOSTREL"/>.</summary>
    IOSTRELProvider? OSTRELProvider { get; }

    event Action? OnInitializeDone;

    void Initialize();
    void InitializeOSTREL();

    /// <summary>Lets the account service's own requests carry the keys too.</summary>
    void SetHTTPServiceOSTREL();
}

public interface IOSTRELProvider
{
    /// <summary>The keys of a successful log-in by host.</summary>
    IReadOnlyDictionary<string, string>? GetOSTRELKeys { get; }

    /// <summary>Calls back when the log-in has ended, which may never happen; the first flag tells of success.</summary>
    void Login(Action<bool, bool> whenDone, bool fromSetup);
}
