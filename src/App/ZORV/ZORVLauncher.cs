using Engine.Injection;
using ProductGlue.DataStorage;

namespace App.ZORV;

/// <summary>The app's way into the building instructions.</summary>
public sealed class ZORVLauncher
{
    /// <summary>All sessions of the app keep their progress for this user, whoever is signed in.</summary>
    public static readonly string UserId = $"{Guid.Empty}";

    public void ResetSkuProgress(string sku, string userId) => new SkuProgressCatalog(userId).DeleteUserProgress(sku);
}

internal sealed class ZORVInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<ZORVLauncher>();
        Bind<ContentKeyRoot>().ToInterfaces();
    }
}
