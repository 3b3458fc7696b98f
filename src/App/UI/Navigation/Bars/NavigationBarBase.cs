using Engine.Objects;

namespace App.UI.Navigation.Bars;

/// <summary>A strip that belongs to no single screen: each screen lists the bars that are shown with it.</summary>
public abstract class NavigationBarBase : Component
{
    [field: Designed] public UiNavigationBarType BarType { get; set; }
    [field: Designed] public TransitionConfigType TransitionInType { get; set; } = TransitionConfigType.None;
    [field: Designed] public TransitionConfigType TransitionOutType { get; set; } = TransitionConfigType.None;

    protected INavigationController NavigationController { get; private set; } = null!;

    public void InjectDependencies(INavigationController navigationController) => NavigationController = navigationController;

    public virtual void OnTransitionInStart() { }
    public virtual void OnTransitionInEnd() { }
    public virtual void OnTransitionOutStart() { }
    public virtual void OnTransitionOutEnd() { }

    /// <summary>A screen that shows this bar has come in.</summary>
    public virtual void OnScreenTransitionInEnd() { }
}
