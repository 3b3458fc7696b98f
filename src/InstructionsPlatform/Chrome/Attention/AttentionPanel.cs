/*
 * Shows a row of icon cards for a step, at the top middle of the screen or beside a point in the
 * scene. The agent builds the control, which remembers the chosen flags and passes them to the
 * presentation. The template makes one card per flag and names it after the flag, and the
 * presentation finds the cards by these names. Choosing icons and showing the row are separate:
 * SetAttentionIcons switches cards, while the show and hide methods change the opacity of the
 * whole row.
 */
using System.Numerics;
using DesignSystem.Panels;
using DesignSystem.Tokens;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Chrome.Attention;

/// <summary>
/// The values are single bits, so icons can be combined. The member names also serve as card names
/// and as the last part of the picture paths, so renaming a member needs a picture of the new name.
/// </summary>
[Flags]
public enum AttentionIcon { None = 0, DontShootInEye = 1, Rotation = 2, Click = 4 }

/// <summary>Up to three icons for special features of a step.</summary>
public interface IAttentionPanelControl : IControl, IShowHideControl
{
    AttentionIcon ActiveAttentionIcons { get; }
    void SetAttentionIcons(AttentionIcon icons);

    /// <summary>Sets the position in the scene.</summary>
    void SetPosition(Vector3 position);
    void SetDefaultPosition();
}

internal sealed class AttentionPanelAgent() : Agent<IAttentionPanelControl>(static made =>
    new AttentionPanelControl(made.Presentation<AttentionPanelPresentation>(), new(), made.Parent));

public sealed class AttentionPanelControl(AttentionPanelPresentation presentation, Abstraction abstraction, IMediator parent)
    : ShowHideControl<AttentionPanelPresentation, Abstraction>(presentation, abstraction, parent), IAttentionPanelControl
{
    public AttentionIcon ActiveAttentionIcons { get; private set; }

    public void SetAttentionIcons(AttentionIcon icons) => Presentation.SetAttentionIcons(ActiveAttentionIcons = icons);
    public void SetPosition(Vector3 position)
    {
        // Pivot x = 0 puts the left edge of the row at the position.
        Presentation.Icons.Rect.Pivot = Vector2.UnitY; // the icons stand in a row to the right of the position
        Presentation.Icons.Rect.Position = position;
    }

    /// <summary>
    /// Undoes SetPosition: the pivot returns to the middle of the row, and the offset from the
    /// anchor at the top middle returns to zero.
    /// </summary>
    public void SetDefaultPosition() => (Presentation.Icons.Rect.Pivot, Presentation.Icons.Rect.Position2) = (new(0.5f, 1), Vector2.Zero);
}

public sealed class AttentionPanelPresentation : Presentation
{
    private const double FADE_DURATION = 0.5;

    private Tween? fade;

    [field: Designed] internal UiGroup Icons { get; set; } = null!;

    public override void Show(Action? onComplete = null) => AnimateAlpha(1, FADE_DURATION, onComplete);
    public override void Hide(Action? onComplete = null) => AnimateAlpha(0, FADE_DURATION, onComplete);
    public override void ShowImmediate() => AnimateAlpha(1, 0, null);
    public override void HideImmediate() => AnimateAlpha(0, 0, null);
    public override bool IsShowing() => !IsHidden();
    /// <summary>
    /// Hidden means fully transparent, so a row that is still fading out counts as showing until
    /// the fade has reached 0.
    /// </summary>
    public override bool IsHidden() => Icons.Opacity == 0;

    public void SetAttentionIcons(AttentionIcon icons)
    {
        // With Rotation and Click chosen (2 + 4 = 6), those two cards become active and
        // DontShootInEye (1) becomes inactive. Enum.Parse throws on an unknown name, so the row
        // may have no children but the cards.
        foreach (var icon in Icons.Object.Children) icon.Active = icons.HasFlag(Enum.Parse<AttentionIcon>(icon.Name));
    }

    /// <summary>Fades the panel. The callback of an interrupted fade is not called.</summary>
    private void AnimateAlpha(float alpha, double seconds, Action? onComplete)
    {
        // A running fade must stop first, or it would go on to overwrite the opacity set here.
        fade?.Kill();
        if (seconds == 0)
        {
            Icons.Opacity = alpha;
            return;
        }
        // The high refresh rate begins as this line runs, and its handle is disposed when the
        // tween ends.
        fade = Tween.To(() => Icons.Opacity, value => Icons.Opacity = value, alpha, seconds).With(Ease.InOutQuad).On(this)
            .WhenEnded(BeginHighRefreshRate(HighRefreshRateType.TwoDimensional).Dispose);
        if (onComplete is not null) fade.WhenCompleted(onComplete);
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class AttentionPanelTemplate
{
    /// <summary>The height of the row; the icons are centred in it.</summary>
    public static float RowHeight => CardSize * 1.5f;

    /// <summary>The size of an icon, which is that of buttons: on a phone larger icons would cover the model.</summary>
    public static float CardSize => Device.IsTablet ? Size.Xl2 : Size.Md;

    public static AttentionPanelPresentation Make()
    {
        var root = SceneObject.NewUi("AttentionPanel");
        root.Rect.Fill();
        root.Add<Canvas>(static canvas => canvas.CatchesTouches = false);
        var icons = root.Put<Row>("Icons", static row =>
        {
            row.Spacing = Space.Between.Xs2;
            row.SizesWidth = false;
            row.SizesHeight = false;
            row.Align = Align.Middle;
        });
        // Only the height is fixed here; the width follows from the cards through FitContent.
        icons.Rect.Pin(new(0.5f, 1), new(0, 0), new(0, RowHeight));
        icons.Object.Add<FitContent>(static fit => fit.Width = Fit.Preferred);
        foreach (var icon in Enum.GetValues<AttentionIcon>())
        {
            // None needs no card, and HasFlag is true for a zero flag, so a card for it would be
            // on with every choice.
            if (icon == AttentionIcon.None) continue;
            var card = icons.Object.Put<StylizedPanel>($"{icon}", static panel => panel.SetRounding(BorderRadius.Md));
            card.Rect.ExtraSize = new(CardSize);
            card.Object.Active = false;
            card.Object.Put<Picture>("Picture",
                picture => picture.Sprite = Packaged.Load<Sprite>($"DesignSystem/Attention/{icon}")).Rect.Fill(8, 8, 8, 8);
        }
        // The group sits on the row itself, so that one opacity fades all cards together.
        return root.Add<AttentionPanelPresentation>(one => one.Icons = icons.Object.Add<UiGroup>());
    }
}
