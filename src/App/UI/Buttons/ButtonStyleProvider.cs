using App.Utility;
using Engine.Maths;
using Engine.Objects;
using static App.UI.Buttons.ButtonStyle;

namespace App.UI.Buttons;

[Template]
public sealed class ButtonStyleProvider(IReadOnlyList<ButtonStyle> buttonStyles)
{
    public ButtonStyle GetButtonStyle(ButtonStyleType styleType) => buttonStyles.First(style => style.Style == styleType);

    private static ButtonStyleProvider Make() => new(
    [
        new(ButtonStyleType.Primary, ColorLibrary.Yellow, ColorLibrary.YellowLip, ColorLibrary.AlmostBlack),
        new(ButtonStyleType.Secondary, ColorLibrary.Blue, ColorLibrary.DarkBlue, Color.White),
        new(ButtonStyleType.Alert, ColorLibrary.Red, ColorLibrary.DarkRed, Color.White),
        new(ButtonStyleType.Link, ColorLibrary.AlmostWhite, ColorLibrary.WhiteLip, ColorLibrary.Blue),
        new(ButtonStyleType.Login, ColorLibrary.DarkBlue, ColorLibrary.Night, Color.White),
    ]);
}
