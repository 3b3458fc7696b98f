using DesignSystem.Tokens;
using Engine.Layout;
using UiTools.Display;

namespace DesignSystem.Resources;

public static class LayoutHelper
{
    /// <summary>Sets the distance between the group's children to that of the token, one step larger on tablets.</summary>
    public static void ApplySpacing(this Line group, SpaceSize spacing = Space.Between.Default)
    {
        if (DisplayUtility.IsTablet() && spacing < SpaceSize.Xl5) spacing++;
        group.Spacing = Space.Between.Values[spacing];
    }
}
