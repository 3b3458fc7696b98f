using System.Numerics;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;

namespace Gallery;

/// <summary>Measures the areas in which touches reach the buttons on the screen; they may be larger than what is drawn.</summary>
public static class TouchAreas
{
    private const float Smallest = 48;

    /// <summary>The developers' tools, which are used with a mouse.</summary>
    private static readonly string[] forMouse = ["BrickAnimationsEditorTemplate(Clone)", "DebugPanelTemplate(Clone)"];

    /// <summary>
    /// Buttons that are too small for a finger. Those that are cut by the screen's edge or covered in their middle do not
    /// count.
    /// </summary>
    public static List<string> Find()
    {
        var found = new List<string>();
        foreach (var button in Canvases.All.SelectMany(static canvas => canvas.Object.AllBelow<Button>()).Distinct())
        {
            var middle = Hand.Middle(button.Rect);
            if (!button.IsUsable || !Reaches(button, middle) || IsForMouse(button)) continue;
            var (left, right) = (Reach(button, middle, -Vector2.UnitX), Reach(button, middle, Vector2.UnitX));
            var (down, up) = (Reach(button, middle, -Vector2.UnitY), Reach(button, middle, Vector2.UnitY));
            var (low, high) = (middle - new Vector2(left, down), middle + new Vector2(right, up));
            if (low.X < 1 || low.Y < 1 || high.X > Device.Pixels.X - 2 || high.Y > Device.Pixels.Y - 2) continue;
            var size = (high - low + Vector2.One) / Device.Density;
            if (Math.Min(size.X, size.Y) < Smallest - 1)
                found.Add($"{size.X:0} x {size.Y:0} ({Legibility.PathOf(button.Object)})");
        }
        return found;
    }

    /// <summary>Whether it belongs to a tool, or to the gallery itself.</summary>
    private static bool IsForMouse(Button button)
    {
        if (button.Look == SidePanel.Grey) return true;
        for (var at = button.Object; at is not null; at = at.Parent)
            if (forMouse.Contains(at.Name)) return true;
        return false;
    }

    private static float Reach(Button button, Vector2 from, Vector2 step)
    {
        var length = 0;
        while (length < Smallest * Device.Density && Reaches(button, from + (length + 1) * step)) length++;
        return length;
    }

    internal static bool Reaches(Button button, Vector2 pixel)
    {
        for (var at = Canvases.At(pixel)?.Object; at is not null; at = at.Parent)
            if (at.Components.Any(static component => component is ITakesClicks && component.IsActiveAndOn)) return at == button.Object;
        return false;
    }
}
