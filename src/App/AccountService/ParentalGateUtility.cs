using Engine.Injection;
using ServiceSdk.Windows;

namespace App.AccountService;

/// <summary>Protects features that only grown-ups may use.</summary>
public interface IParentalGateUtility
{
    /// <summary>Shows the parental gate. Returns false if the user is not a grown-up or closes it.</summary>
    Task<bool> CheckIfParent();
}

public sealed class ParentalGateUtility(IUIManagerFacade uiManagerFacade) : IParentalGateUtility
{
    public Task<bool> CheckIfParent()
    {
        var answer = new TaskCompletionSource<bool>();
        uiManagerFacade.ShowParentalGate(result => answer.TrySetResult(result == Result.IsParent), closeCurrent: true);
        return answer.Task;
    }
}

internal sealed class ParentalGateUtilityInstaller : Installer
{
    public override void InstallBindings() => Bind<ParentalGateUtility>().ToInterfaces();
}
