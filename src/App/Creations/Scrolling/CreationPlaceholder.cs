using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace App.Creations.Scrolling;

/// <summary>An empty tile for a creation that is being loaded or could be added.</summary>
[Template]
public sealed class CreationPlaceholder : Component, ISeen
{
    [field: Designed] public Picture IconView { get; set; } = null!;
    [field: Designed] public Shape Ground { get; set; } = null!;

    public bool IsSeen { get => Ground.Object.Active; set => Ground.Object.Active = value; }

    public void SetIcon(Sprite sprite)
    {
        IconView.Sprite = sprite;
        IconView.Object.Active = true;
    }

    public void Deactivate() => IconView.Object.Active = false;

    private static CreationPlaceholder Make()
    {
        var made = SceneObject.NewUi(nameof(CreationPlaceholder));
        var ground = PutGround(made);
        made.Rect.ExtraSize = new(232, 154);
        made.Add<SizeHints>(hints => (hints.Width, hints.Height) = (232, 154));
        var icon = ground.Object.Put<Picture>("Icon", picture => picture.Tint = ColorLibrary.Blue);
        icon.Rect.Pin(new(0.5f), Vector2.Zero, new(48));
        icon.Object.Active = false;
        return made.Add<CreationPlaceholder>(placeholder => (placeholder.IconView, placeholder.Ground) = (icon, ground));
    }

    /// <summary>The pale area of an empty tile.</summary>
    internal static Shape PutGround(SceneObject tile)
    {
        var ground = tile.Put<Shape>("Ground", shape => (shape.Corners, shape.Tint) = (Device.IsTablet ? 20 : 12, Color.Hex("DCEEF9")));
        ground.Rect.Fill();
        return ground;
    }
}
