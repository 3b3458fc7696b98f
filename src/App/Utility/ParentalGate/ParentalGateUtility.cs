using App.ZEKORootFacades;
using Engine.Injection;
using ServiceSdk.Windows;

namespace App.Utility.ParentalGate;

/// <summary>Stands before what only grown-ups may use.</summary>
public interface IParentalGateUtility
{
    /// <summary>Asks the person who holds the device; false for a child and for who gives up.</summary>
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
