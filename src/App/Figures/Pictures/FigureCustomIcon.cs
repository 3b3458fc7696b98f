using App.Toys;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Foundation.Logging;

namespace App.Figures.Pictures;

/// <summary>The sign that a child gave a figure. Hidden if there is none.</summary>
public sealed class FigureCustomIcon : Component
{
    private readonly IMoskLogger logger = new MoskLogger<FigureCustomIcon>();

    [field: Designed] public Shape BackgroundImage { get; set; } = null!;
    [field: Designed] public Picture IconImage { get; set; } = null!;
    [field: Designed] public DeviceIconDataContainer DeviceIconDataContainer { get; set; } = null!;

    /// <summary>Puts a circle of the given size with a white ring inside its edge.</summary>
    public static FigureCustomIcon Put(SceneObject parent, float size) => Lifecycle.Build(() =>
    {
        var ring = size / 14;
        var background = parent.Put<Shape>("CustomIcon", shape => (shape.Corners, shape.Ring, shape.RingGap) = (Corners.Pill, ring, -ring));
        background.Rect.ExtraSize = new(size);
        var icon = background.Object.Put<Picture>("Icon");
        icon.Rect.Fill();
        background.Object.Active = false;
        return background.Object.Add<FigureCustomIcon>(sign =>
        {
            (sign.BackgroundImage, sign.IconImage) = (background, icon);
            sign.DeviceIconDataContainer = Packaged.Load<DeviceIconDataContainer>(nameof(DeviceIconDataContainer))!;
        });
    });

    /// <summary>Reads the sign from <paramref name="deviceName"/>, the name that the figure advertises.</summary>
    public void UpdateFigureCustomIcon(string? deviceName)
    {
        var name = DeviceInfoSerializer.DeserializedDeviceInfo(deviceName);
        if (TryGetSpriteAndBackgroundColorData(name, DeviceIconDataContainer, out var icon, out var color))
            ShowFigureCustomIcon(icon.Icon, color.Color);
        else
        {
            logger.Verbose("Figure has no Device Icon.");
            HideDeviceIcon();
        }
    }

    public void ShowFigureCustomIcon(Sprite? icon, Color color)
    {
        BackgroundImage.Tint = color;
        IconImage.Sprite = icon;
        IconImage.Tint = icon is null ? Color.Clear : InkOn(color); // without a symbol there is nothing to tint
        Object.Active = true;
    }

    /// <summary>The colour of a symbol on <paramref name="color"/>: dark on yellow, where white is unreadable.</summary>
    public static Color InkOn(Color color) => color == ColorLibrary.Yellow ? ColorLibrary.AlmostBlack : Color.White;

    public void HideDeviceIcon() => Object.Active = false;

    /// <summary>True if the name has both keys, even if no symbol or colour belongs to them.</summary>
    public static bool TryGetSpriteAndBackgroundColorData(DeviceNameInfo name, DeviceIconDataContainer container, out KeyIconPair icon,
        out KeyColorPair color)
    {
        (icon, color) = (default, default);
        if (name is not { IconKey.Length: > 0, ColorKey.Length: > 0 }) return false;
        (icon, color) = (container.GetKeyIconPair(name.IconKey), container.GetKeyColorPair(name.ColorKey));
        return true;
    }
}
