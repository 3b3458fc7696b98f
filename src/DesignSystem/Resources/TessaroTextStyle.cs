using DesignSystem.Tokens;
using Engine.Controls;

namespace DesignSystem.Resources;

public static class TessaroTextStyle
{
    /// <summary>Gives a text the font and size of a token. One in capitals is turned as it stands now.</summary>
    public static Label SetTextStyle(this Label label, Typography.TextStyle style)
    {
        (label.Font, label.Weight, label.Size) = (TessaroResources.DefaultFont, style.Weight, style.Size);
        if (style.Uppercase) label.Text = label.Text.ToUpper();
        return label;
    }
}
