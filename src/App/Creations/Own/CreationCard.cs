using System.Numerics;
using App.UI.Navigation.Screens;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;

namespace App.Creations.Own;

/// <summary>The layout shared by all pages of the child's own creations: a white card and the column beside it.</summary>
internal static class CreationCard
{
    public static float Left => Device.IsTablet ? 104 : 88;
    public static float SideWidth => Device.IsTablet ? 304 : 328;
    public static float CardWidth =>
        Device.Points.X - Left - SideWidth - ScreenBuilding.Edge - (Device.IsTablet ? 16 : ScreenBuilding.Edge);
    public static float Inset => Device.IsTablet ? 16 : 12;
    public static float Space => Device.IsTablet ? 16 : 8;
    public static float PhotoHeight => MathF.Round((CardWidth - 2 * Inset) * 9 / 16);
    public static float ScorebarHeight => Device.IsTablet ? 88 : 49;

    /// <summary>The card is as high as its contents; <paramref name="height"/> is the available height.</summary>
    public static SceneObject PutCreationCard(this SceneObject root, float height)
    {
        var place = new SceneObject("Place", root); // a screenshot shows the card at its position in its parent
        place.Rect.Pin(Vector2.UnitY, new(Left, -ScreenBuilding.Edge), new(CardWidth, height));
        var card = place.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4)).Object;
        card.Rect.Pin(Vector2.UnitY, default, new(CardWidth, height));
        card.Add<Column>(column => (column.Padding, column.Spacing, column.StretchesWidth) = ((int)Inset, Space, true));
        card.Add<FitContent>(fit => (fit.Width, fit.Height) = (Fit.Free, Fit.Preferred));
        return card;
    }
}
