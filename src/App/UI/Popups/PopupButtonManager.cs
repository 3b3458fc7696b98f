using App.UI.Buttons;
using App.Utility;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Popups;

/// <summary>The row of buttons below the content.</summary>
public sealed class PopupButtonManager : Component
{
    [field: Designed] public SceneObject ButtonContainer { get; set; } = null!;

    /// <summary>Keeps buttons with short texts easy to hit.</summary>
    [field: Designed] public float MinButtonWidth { get; set; }

    public void CreateButtons(IReadOnlyList<ButtonData> buttons)
    {
        ButtonContainer.DeleteChildren();
        foreach (var data in buttons)
        {
            var button = ButtonContainer.PutExpandableButton(data).Object;
            button.Name = "Btn" + data.TextTerm.Replace(" ", "");
            button.Get<SizeHints>()!.MinWidth = MinButtonWidth;
            button.Get<ButtonAudio>()!.Type = data.StyleType == ButtonStyle.ButtonStyleType.Secondary
                ? ButtonAudio.AudioType.DismissButton
                : ButtonAudio.AudioType.ConfirmButton;
        }
    }
}
