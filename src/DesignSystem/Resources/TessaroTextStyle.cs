using DesignSystem.Tokens;
using Engine.Controls;

namespace DesignSystem.Resources;

public static class TessaroTextStyle
{
    /// <summary>
    /// Gives a label the font and size of a token. For a style in capitals the present text is converted; later texts are not.
    /// </summary>
    public static Label SetTextStyle(this Label label, Typography.TextStyle style)
    {
        (label.Font, label.Weight, label.Size) = (TessaroResources.DefaultFont, style.Weight, style.Size);
        if (style.Uppercase) label.Text = label.Text.ToUpper();
        return label;
    }
}
