using System.Numerics;
using Engine.Layout;
using Engine.Objects;
using UiTools.Layout;
using UiTools.TweenSequencer;

namespace App.UI.EllipsisMenu;

/// <summary>Puts the menu into its open or closed state, animated or at once.</summary>
public abstract class AMenuAnimator : Component
{
    [field: Designed] public TweenAnimationController TweenAnimationController { get; set; } = null!;
    [field: Designed] public ContentSizeFitterTweenable MenuItemsContainerFitter { get; set; } = null!;
    [field: Designed] public UiRect MenuItemsContainerTransform { get; set; } = null!;

    /// <summary>Darkens the screen behind the menu.</summary>
    [field: Designed] public Element ImageDarken { get; set; } = null!;

    public void Play() => TweenAnimationController.Play();

    public abstract void Cleanup();

    protected void Cleanup(bool isOpen, float darkenAlpha)
    {
        TweenAnimationController.Kill(complete: false);
        ImageDarken.Tint = ImageDarken.Tint.WithOpacity(darkenAlpha);
        ImageDarken.Object.Active = isOpen;
        MenuItemsContainerFitter.HeightLerp = isOpen ? 1 : 0;
        MenuItemsContainerTransform.Object.Active = isOpen;
        MenuItemsContainerTransform.Position2 = Vector2.Zero;
    }
}

public sealed class MenuAnimatorOpen : AMenuAnimator
{
    [field: Designed] public float DarkenAlpha { get; set; } = 0.6f;

    public override void Cleanup() => Cleanup(isOpen: true, DarkenAlpha);
}

public sealed class MenuAnimatorClose : AMenuAnimator
{
    public override void Cleanup() => Cleanup(isOpen: false, 0);
}
