using App.UI.Navigation.Screens;
using App.Utility;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;

namespace App.UI.EllipsisMenu;

/// <summary>
/// A list of actions behind a button with three dots. The screen that owns the menu clears it and adds the items again whenever the state
/// of one of them changes.
/// </summary>
public sealed class Menu : Component, IOpenOverPage
{
    public enum ButtonState { Enabled = 0, Disabled = 1, Hidden = 2 }

    /// <summary>Items between two separator lines.</summary>
    public sealed record MenuItemDemoGroup(params MenuItemDemo[] Items);

    public sealed record MenuItemDemo(AMenuItemPreset Preset, ButtonState State = ButtonState.Enabled);

    private readonly List<AnimatorFade> animatorsFade = [];
    private bool groupEnded;

    [field: Designed] public Button ButtonEllipsis { get; set; } = null!;

    /// <summary>Offset of the button's upper right corner from that of the screen. The list hangs below the button.</summary>
    [field: Designed] public UiRect Corner { get; set; } = null!;

    /// <summary>Covers the screen around the open menu; a tap there closes it.</summary>
    [field: Designed] public Button? ButtonOutside { get; set; }
    [field: Designed] public Template TemplateMenuItem { get; set; } = null!;
    [field: Designed] public Template TemplateMenuSeparator { get; set; } = null!;

    /// <summary>Holds the items and separator lines in their order.</summary>
    [field: Designed] public SceneObject Content { get; set; } = null!;

    /// <summary>Hidden while the menu is empty.</summary>
    [field: Designed] public SceneObject ButtonHolder { get; set; } = null!;
    [field: Designed] public MenuAnimatorOpen AnimatorOpen { get; set; } = null!;
    [field: Designed] public MenuAnimatorClose AnimatorClose { get; set; } = null!;
    [field: Designed] public Color ColorDisabled { get; set; } = ColorLibrary.MidGrey;
    [field: Designed] public PresetColors PresetColors { get; set; } = new(ColorLibrary.AlmostBlack, ColorLibrary.DarkRed);
    [field: Designed] public bool ShouldCloseOnButtonClick { get; set; } = true;

    /// <summary>Sample items for viewing the menu without its screen.</summary>
    [field: Designed] public List<MenuItemDemoGroup> DemoMenu { get; set; } = [];

    public bool IsOpen { get; private set; }
    public bool IsMenuEmpty => Content.ChildCount == 0;

    /// <summary>Empties the menu before it returns, so that two callers that rebuild it in the same frame do not add items twice.</summary>
    public void ClearMenu()
    {
        animatorsFade.Clear();
        groupEnded = false;
        ButtonHolder.Active = false;
        Content.DeleteChildren();
    }

    /// <summary>Adds an item below the others. Does nothing if <paramref name="state"/> is Hidden.</summary>
    public void AddButton(AMenuItemPreset preset, Action onClick, ButtonState state)
    {
        if (state == ButtonState.Hidden) return;
        if (state is not (ButtonState.Enabled or ButtonState.Disabled)) throw new ArgumentOutOfRangeException(nameof(state), state, null);
        ButtonHolder.Active = true;
        if (groupEnded && !IsMenuEmpty) animatorsFade.Add(TemplateMenuSeparator.Copy<AnimatorFade>(Content));
        groupEnded = false;

        var item = TemplateMenuItem.Copy<MenuItem>(Content);
        animatorsFade.Add(item.AnimatorFade);
        item.SetColor(state == ButtonState.Enabled ? ColorOf(preset) : ColorDisabled);
        item.ShowText(preset.GetText);
        item.Icon = preset.Icon;
        item.IsInteractable = state == ButtonState.Enabled;
        item.Button.Clicked += () =>
        {
            if (!IsOpen) return; // ignores a second tap while the menu is closing
            CloseOnButtonClick();
            onClick();
        };
    }

    /// <summary>Puts a separator line above the next item, if there is one.</summary>
    public void EndGroup() => groupEnded = true;

    public void Open(bool instant)
    {
        IsOpen = true;
        if (instant) AnimatorOpen.Cleanup();
        else
        {
            AnimatorClose.Cleanup();
            AnimatorOpen.Play();
        }
        foreach (var fade in animatorsFade)
        {
            fade.CleanupFadeOut();
            fade.FadeIn();
        }
    }

    public void Close(bool instant)
    {
        if (instant) AnimatorClose.Cleanup();
        else if (IsOpen)
        {
            AnimatorOpen.Cleanup();
            AnimatorClose.Play();
        }
        IsOpen = false;
        foreach (var fade in animatorsFade)
        {
            fade.CleanupFadeIn();
            fade.FadeOut();
        }
    }

    void IOpenOverPage.Close() => Close(instant: false);

    public void ToggleIsOpened(bool instant)
    {
        if (IsOpen) Close(instant);
        else Open(instant);
    }

    public void ToggleIsOpenedInstant() => ToggleIsOpened(instant: true);

    public void CloseOnButtonClick()
    {
        if (ShouldCloseOnButtonClick) Close(instant: false);
    }

    /// <summary>Closes the menu without animation. Screens call it when they are shown.</summary>
    public void Prepare()
    {
        IsOpen = false;
        AnimatorClose.Cleanup();
    }

    public void SpawnDemoItems() => SetDemoMenuItemGroups(DemoMenu);

    public void SetDemoMenuItemGroups(IEnumerable<MenuItemDemoGroup> groups)
    {
        ClearMenu();
        foreach (var group in groups)
        {
            foreach (var item in group.Items) AddButton(item.Preset, static () => { }, item.State);
            EndGroup();
        }
    }

    protected override void Created()
    {
        ButtonEllipsis.Clicked += () => ToggleIsOpened(instant: false);
        ButtonOutside?.Clicked += () => Close(instant: false);
    }

    private Color ColorOf(AMenuItemPreset preset) => preset.ColorOption switch
    {
        PresetColor.Custom => preset.CustomColor,
        PresetColor.Black => PresetColors.Black,
        PresetColor.Red => PresetColors.Red,
        _ => throw new ArgumentOutOfRangeException(nameof(preset), preset.ColorOption, null),
    };
}
