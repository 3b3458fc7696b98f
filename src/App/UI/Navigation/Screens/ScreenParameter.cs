namespace App.UI.Navigation.Screens;

/// <summary>What a screen is opened with. Every screen that takes input has its own kind.</summary>
public abstract class ScreenParameter;
