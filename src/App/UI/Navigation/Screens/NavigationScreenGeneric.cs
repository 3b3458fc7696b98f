namespace App.UI.Navigation.Screens;

/// <summary>A screen with parameters of its own; those of another class are none.</summary>
public abstract class NavigationScreenGeneric<T> : NavigationScreenBase where T : ScreenParameter
{
    public sealed override void SetParameters(ScreenParameter? parameter) => SetSpecificParameters(parameter as T);

    protected virtual void SetSpecificParameters(T? parameters) { }
}
