namespace App.UI.Navigation.Screens;

/// <summary>Base class of the parameters with which screens are opened. Every screen that takes parameters has its own type.</summary>
public abstract class ScreenParameter;
