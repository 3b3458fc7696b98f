namespace App.UI.Navigation.Bars;

/// <summary>A bar that observes the navigation while it is shown.</summary>
public abstract class ObservingNavigationBar : NavigationBarBase, INavigationView
{
    private Action<INavigationView>? addNavigationModelObserver, removeNavigationModelObserver;

    protected bool IsObserving { get; private set; }

    public void InjectDependencies(INavigationModel navigationModel) =>
        navigationModel.InitObserver(ref addNavigationModelObserver, ref removeNavigationModelObserver);

    public abstract void UpdateModel(INavigationModel navigationModel);

    protected override void Destroyed() => StopObserving();

    /// <summary>
    /// Subscribes once: the bar arrives again whenever a popup over it closes, and would otherwise be notified twice from then on.
    /// </summary>
    protected void Observe()
    {
        if (IsObserving) return;
        IsObserving = true;
        addNavigationModelObserver!(this);
    }

    protected void StopObserving()
    {
        if (!IsObserving) return;
        IsObserving = false;
        removeNavigationModelObserver!(this);
    }
}
