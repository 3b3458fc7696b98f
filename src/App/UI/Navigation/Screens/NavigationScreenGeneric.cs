namespace App.UI.Navigation.Screens;

/// <summary>A screen with its own type of parameters. Parameters of another type arrive as null.</summary>
public abstract class NavigationScreenGeneric<T> : NavigationScreenBase where T : ScreenParameter
{
    public sealed override void SetParameters(ScreenParameter? parameter) => SetSpecificParameters(parameter as T);

    protected virtual void SetSpecificParameters(T? parameters) { }
}
