/*
 * Builds the picture area of a pop-up on a rounded panel. Without a sign the named picture fills
 * the panel; with one, a hill, the picture and the sign are placed separately, with sizes and
 * anchors for the wide or the narrow form.
 */
using System.Numerics;
using DesignSystem.Panels;
using DesignSystem.Tokens;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace InstructionsPlatform.Chrome.Popups;

/// <summary>Draws a pop-up's picture: alone, or in a landscape with a sign beside it for the kind of problem.</summary>
internal static class PopupPicture
{
    public static SceneObject Put(SceneObject parent, string image, string? sign, bool isWide)
    {
        var ground = parent.Put<StylizedPanel>("Picture", static panel =>
            panel.SetOptions(new StylizedPanelOptions
            {
                PrimaryColor = Colors.Franchise.DefaultBxLight,
                Rounding = 48,
                ShadowEnabled = false,
            })).Object;
        // Cuts the contents off at the panel's shape.
        ground.Add<Mask>();
        if (sign is null)
        {
            Put(ground, image).Rect.Fill();
            return ground;
        }
        var hill = Put(ground, "DesignSystem/Popups/Hill");
        // The hill spans the full width at a fixed height, so it has to be free to stretch.
        hill.KeepsAspect = false;
        (hill.Rect.AnchorLow, hill.Rect.AnchorHigh, hill.Rect.Pivot) = (Vector2.Zero, new(1, 0), Vector2.Zero);
        (hill.Rect.ExtraSize, hill.Rect.Position2) = (new(0, isWide ? 76 : 60), Vector2.Zero);
        Put(ground, image).Rect.Pin(isWide ? new(0, 0.5f) : new(1, 0), isWide ? new(40, 0) : new(-24, 12),
            isWide ? new(236, 212) : new(212, 190));
        Put(ground, $"DesignSystem/Popups/{sign}").Rect.Pin(isWide ? new(1, 0.5f) : new(0, 1), isWide ? new(-76, 4) : new(12, -12),
            new(isWide ? 150 : 80));
        return ground;
    }

    /// <summary>
    /// The object is named after the last part of the path: "DesignSystem/Popups/Hill" becomes
    /// "Hill".
    /// </summary>
    private static Picture Put(SceneObject ground, string name) =>
        ground.Put<Picture>(Path.GetFileName(name), picture => (picture.Sprite, picture.KeepsAspect) = (Packaged.Load<Sprite>(name), true));
}
