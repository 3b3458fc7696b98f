using App.UI.Navigation.Bars;
using App.UI.Navigation.Screens;
using Engine.Objects;

namespace App.UI.Navigation;

/// <summary>Creates screens with their services injected.</summary>
internal sealed class ScreenFactory
{
    public NavigationScreenBase Create(Template template, SceneObject parent) => template.Copy<NavigationScreenBase>(parent);
}

/// <summary>Creates navigation bars with their services injected.</summary>
internal sealed class NavigationBarFactory
{
    public NavigationBarBase Create(Template template, SceneObject parent) => template.Copy<NavigationBarBase>(parent);
}
