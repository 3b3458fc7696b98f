using App.UI.Texts;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using static App.UI.Buttons.ButtonIcon;
using static App.UI.Buttons.ButtonStyle;

namespace App.UI.Buttons;

/// <summary>Gives a labelled button its text, icons and colours.</summary>
public sealed class ExpandableButtonView : Component
{
    /// <summary>The lip below the face.</summary>
    [field: Designed] public Shape HardShadow { get; set; } = null!;
    [field: Designed] public Localize Text { get; set; } = null!;
    [field: Designed] public Picture IconLeft { get; set; } = null!;
    [field: Designed] public Picture IconRight { get; set; } = null!;

    [field: Designed] public ColorIfDisabled BackgroundColorIfDisabled { get; set; } = null!;
    [field: Designed] public ColorIfDisabled TextColorIfDisabled { get; set; } = null!;
    [field: Designed] public ColorIfDisabled IconLeftColorIfDisabled { get; set; } = null!;
    [field: Designed] public ColorIfDisabled IconRightColorIfDisabled { get; set; } = null!;

    [field: Designed] public ButtonIconProvider ButtonIconProvider { get; set; } = null!;
    [field: Designed] public ButtonStyleProvider ButtonStyleProvider { get; set; } = null!;

    public void ApplyButtonData(ButtonData buttonData)
    {
        var style = ButtonStyleProvider.GetButtonStyle(buttonData.StyleType);
        UpdateIcon(IconLeft, buttonData.IconLeft, buttonData.IconLeftColor ?? style.ForegroundColor, IconLeftColorIfDisabled);
        UpdateIcon(IconRight, buttonData.IconRight, buttonData.IconRightColor ?? style.ForegroundColor, IconRightColorIfDisabled);
        SetText(buttonData.TextTerm);
        UpdateStyle(buttonData.StyleType);
    }

    /// <summary>Leaves the icon as it is if the type is None.</summary>
    public void UpdateIcon(Picture icon, ButtonIconType iconType, Color iconColor, ColorIfDisabled colorIfDisabledComponent)
    {
        if (iconType == ButtonIconType.None) return;
        icon.Object.Active = true;
        icon.Sprite = ButtonIconProvider.GetIconSprite(iconType).Sprite;
        colorIfDisabledComponent.NormalColor = iconColor;
    }

    public void UpdateStyle(ButtonStyleType styleType)
    {
        var style = ButtonStyleProvider.GetButtonStyle(styleType);
        TextColorIfDisabled.NormalColor = style.ForegroundColor;
        BackgroundColorIfDisabled.NormalColor = style.BackgroundColor;
        HardShadow.Tint = style.HardShadowColor;
    }

    public void SetText(string term) => Text.SetTerm(term);
}
