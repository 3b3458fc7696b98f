namespace App.UI.Navigation;

/// <summary>Observes the navigation state: called once on subscription, then at every change.</summary>
public interface INavigationView
{
    void UpdateModel(INavigationModel navigationModel);
}
