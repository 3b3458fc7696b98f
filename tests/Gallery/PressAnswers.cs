/*
 * Compares the device's picture before and during a simulated press on each button, and reports
 * buttons whose pixels stay the same. The presses run one after the other on the shared hand
 * clock, so each must be cancelled and given time to fade before the next picture is taken.
 */
using System.Numerics;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Machine;
using Engine.Time;
using SkiaSharp;

namespace Gallery;

/// <summary>Presses all buttons on the screen and looks whether they show it.</summary>
public static class PressAnswers
{
    private const double Soon = 2 * HandClock.FrameTime, Rest = 0.3;

    /// <summary>Buttons that look the same two frames after the press. Those that cover most of the screen do not count.</summary>
    public static List<string> Find()
    {
        var found = new List<string>();
        // The array fixes the list before any press can change the scene. Distinct drops buttons
        // that are found again through a canvas inside another.
        foreach (var button in Canvases.All.SelectMany(static canvas => canvas.Object.AllBelow<Button>()).Distinct().ToArray())
        {
            var middle = Hand.Middle(button.Rect);
            var area = AreaOf(button);
            if (!button.IsUsable || area.IsEmpty || !TouchAreas.Reaches(button, middle)) continue;
            // On a screen of 1280 by 800, a button of more than 512,000 pixels is left out.
            if (area.Width * area.Height > Device.Pixels.X * Device.Pixels.Y / 2) continue;
            using var before = SKBitmap.Decode(Window.DevicePicture());
            Hand.Press(middle);
            HandClock.Advance(Soon);
            using var pressed = SKBitmap.Decode(Window.DevicePicture());
            Hand.Cancel(middle);
            HandClock.Advance(Rest);
            if (AreAlike(before, pressed, area)) found.Add($"shows no press ({Legibility.PathOf(button.Object)})");
        }
        return found;
    }

    /// <summary>
    /// World corners count upwards and picture rows downwards, so the height is flipped: on 800
    /// rows, a button from 100 to 144 covers rows 656 to 700. Parts off the screen are cut away,
    /// which can leave an empty area.
    /// </summary>
    private static SKRectI AreaOf(Button button)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        button.Rect.WorldCorners(corners);
        var (width, height) = ((int)Device.Pixels.X, (int)Device.Pixels.Y);
        return SKRectI.Intersect(new(0, 0, width, height),
            new((int)corners[0].X, height - (int)corners[2].Y, (int)corners[2].X, height - (int)corners[0].Y));
    }

    /// <summary>
    /// Compares raw bytes row by row, with offsets taken from the first picture, so both must have
    /// the same size and pixel format. One different byte is enough.
    /// </summary>
    private static bool AreAlike(SKBitmap one, SKBitmap other, SKRectI area)
    {
        for (var y = area.Top; y < area.Bottom; y++)
        {
            var from = y * one.RowBytes + area.Left * one.BytesPerPixel;
            var length = area.Width * one.BytesPerPixel;
            if (!one.GetPixelSpan().Slice(from, length).SequenceEqual(other.GetPixelSpan().Slice(from, length))) return false;
        }
        return true;
    }
}
