namespace App.UI.Navigation;

/// <summary>Observes the navigation state: told once when it joins, then at every change.</summary>
public interface INavigationView
{
    void UpdateModel(INavigationModel navigationModel);
}
