using App.UI.Navigation;
using Engine.Objects;

namespace App.UI.SafeAreas;

/// <summary>Marks a rectangle that must stay inside the display's safe area.</summary>
public sealed class MoskSafeAreaElement : Component
{
    private INavigationController navigationController = null!;

    public UiRect SafeAreaTransform { get; set; } = null!;

    public void InjectDependencies(INavigationController navigationController) => this.navigationController = navigationController;

    protected override void Created()
    {
        SafeAreaTransform = Rect;
        navigationController.AddSafeAreaElement(this);
    }

    protected override void Destroyed() => navigationController.RemoveSafeAreaElement(this);
}
