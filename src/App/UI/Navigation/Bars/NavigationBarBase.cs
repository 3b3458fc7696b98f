using Engine.Objects;

namespace App.UI.Navigation.Bars;

/// <summary>A strip that is shared by several screens: each screen lists the bars that are shown with it.</summary>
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

    /// <summary>Called when a screen that shows this bar has arrived.</summary>
    public virtual void OnScreenTransitionInEnd() { }
}
