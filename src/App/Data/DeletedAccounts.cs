using App.AccountService;
using App.Data.UserCreations;
using App.Data.UserData;
using Engine.Injection;
using Engine.Time;

namespace App.Data;

/// <summary>Deletes what this device keeps for an account as soon as that is deleted, here or on another device.</summary>
internal sealed class DeletedAccounts(IIdServiceFacade accounts, OwnerRoom owners, CreationRoom creations) : IInitialize, IDisposable
{
    public void Initialize() => accounts.AccountErased += Forget;
    public void Dispose() => accounts.AccountErased -= Forget;

    private void Forget(string account)
    {
        owners.Forget(account);
        BuildingProgress.Forget(account);
        creations.Release(account);
        Guard.Run(NavigationEventBus.OnOwnerChanged.Publish);
    }
}

internal sealed class DeletedAccountsInstaller : Installer
{
    public override void InstallBindings() => Bind<DeletedAccounts>().AtOnce();
}
