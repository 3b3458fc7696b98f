using ModelToolkit.Ostrel;
using ServiceSdk;
using ServiceSdk.Access;

namespace App.Instructions;

/// <summary>Provides the account service's login to the content services, for protected instructions.</summary>
public sealed class ContentKeyRoot : IContentKeyRoot
{
    public event Action? OnInitializeDone
    {
        add => ZEKORoot.OnInitializeDone += value;
        remove => ZEKORoot.OnInitializeDone -= value;
    }

    public bool IsInitialized => ZEKORoot.IsInitialized;
    public IOSTRELProvider? OSTRELProvider => ZEKORoot.OSTRELProvider is { } provider ? new Provider(provider) : null;

    public void Initialize() => ZEKORoot.Initialize();
    public void InitializeOSTREL() => ZEKORoot.InitializeOSTREL();
    public void SetHTTPServiceOSTREL() => ZEKORoot.SetHTTPServiceOSTREL();

    private sealed class Provider(OSTRELProvider provider) : IOSTRELProvider
    {
        public IReadOnlyDictionary<string, string> GetOSTRELKeys => provider.GetOSTRELKeys;
        public void Login(Action<bool, bool> whenDone, bool fromSetup) => provider.Login(whenDone, fromSetup);
    }
}
