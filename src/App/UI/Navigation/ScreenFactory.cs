using App.UI.Navigation.Bars;
using App.UI.Navigation.Screens;
using Engine.Objects;

namespace App.UI.Navigation;

/// <summary>Makes screens that have their services.</summary>
internal sealed class ScreenFactory
{
    public NavigationScreenBase Create(Template template, SceneObject parent) => template.Copy<NavigationScreenBase>(parent);
}

/// <summary>Makes navigation bars that have their services.</summary>
internal sealed class NavigationBarFactory
{
    public NavigationBarBase Create(Template template, SceneObject parent) => template.Copy<NavigationBarBase>(parent);
}
