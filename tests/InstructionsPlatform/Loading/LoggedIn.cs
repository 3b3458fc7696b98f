using ModelToolkit.Ostrel;

namespace InstructionsPlatform.Tests.Loading;

/// <summary>A user who may see protected content.</summary>
internal sealed class LoggedIn(string key) : IContentKeyRoot, IOSTRELProvider
{
    public event Action? OnInitializeDone { add { } remove { } }

    public bool IsInitialized => true;
    public IOSTRELProvider OSTRELProvider => this;
    public IReadOnlyDictionary<string, string> GetOSTRELKeys { get; } = new Dictionary<string, string>
    {
        ["127.0.0.1"] = key,
        ["localhost"] = key,
    };

    public void Initialize() { }
    public void InitializeOSTREL() { }
    public void SetHTTPServiceOSTREL() { }
    public void Login(Action<bool, bool> whenDone, bool fromSetup) => whenDone(true, true);
}
