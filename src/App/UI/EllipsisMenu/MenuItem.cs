using App.UI.Texts;
using Engine.Controls;
using Engine.Input;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.EllipsisMenu;

public sealed class MenuItem : Component, ITakesPresses
{
    private const float PressedScale = 0.9f, PressTime = 0.1f;

    [Designed] private Picture icon = null!;
    private Tween? press;
    private bool isDown;

    [field: Designed] public Label TextComponent { get; set; } = null!;
    [field: Designed] public Button Button { get; set; } = null!;

    /// <summary>The part that shrinks while it is pressed.</summary>
    [field: Designed] public SceneObject Content { get; set; } = null!;
    [field: Designed] public AnimatorFade AnimatorFade { get; set; } = null!;

    public bool IsInteractable { get => Button.Usable; set => Button.Usable = value; }
    public Sprite? Icon { get => icon.Sprite; set => icon.Sprite = value; }
    public Picture IconPicture { set => icon = value; }

    public void SetColor(Color color) => icon.Tint = TextComponent.Tint = color;

    /// <param name="text">Called again when the language has changed, because screens keep their menus while they are hidden.</param>
    public void ShowText(Func<string> text) => TextComponent.ShowComposed(text);

    void ITakesPresses.Pressed(Pointer pointer)
    {
        if (!IsInteractable) return;
        isDown = true;
        ScaleTo(PressedScale);
    }

    void ITakesPresses.Released(Pointer pointer)
    {
        if (!isDown) return;
        isDown = false;
        ScaleTo(1);
    }

    protected override void Disabled()
    {
        press?.Kill();
        isDown = false;
        Content.Place.LocalScale = new(1);
    }

    private void ScaleTo(float scale)
    {
        press?.Kill();
        press = Tween.To(() => Content.Place.LocalScale, size => Content.Place.LocalScale = size, new(scale), PressTime)
            .With(Ease.InOutSine).On(this);
    }
}
