using System.Numerics;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;

namespace Gallery.Engine;

/// <summary>A camera that looks at a small model; its picture is shown inside a panel.</summary>
public sealed class BricksPage : GalleryPage
{
    private SceneObject? model;

    public override string Title => "A turning model inside a panel";

    public override IEnumerable<PageState> States =>
    [
        new("Turn", () => model?.Place.TurnBy(Vector3.UnitY, 45)),
    ];

    public override void Build(SceneObject root)
    {
        var ground = new SceneObject("Ground", root);
        ground.Rect.Fill();
        ground.Add<Shape>(shape => (shape.Tint, shape.LowerColor) = (Color.Hex("A6D5F2"), Color.Hex("DCF0FB")));

        model = Tower();
        Sun();
        var (width, height) = ((int)(root.Rect.Width * 0.7f), (int)(root.Rect.Height * 0.8f));
        var camera = new SceneObject("Camera").Add<Camera>(camera =>
        {
            camera.Target = new(width * 2, height * 2);
            camera.Background = Color.Hex("F2F2F2");
            camera.FieldOfView = 30;
        });
        camera.Own(camera.Target!);
        camera.Place.Position = new(6, 7, -11);
        camera.Place.LookAt(new(0, 2, 0));

        var panel = new SceneObject("Panel", root);
        panel.Rect.Pin(new(0.5f), Vector2.Zero, new(width, height));
        panel.Add<Shape>(shape => (shape.Corners, shape.Shadow) = (24, 4));
        panel.Add<global::Engine.Layout.Mask>();
        var picture = new SceneObject("Picture", panel);
        picture.Rect.Fill();
        picture.Add<TexturePicture>(shown => shown.Texture = camera.Target);
    }

    internal static void Sun() => new SceneObject("Sun").Add<Light>(light => light.Intensity = 0.5f).Place.LocalAngles = new(50, -30, 0);

    /// <summary>Bricks of two by four knobs, in centimetres, three layers high.</summary>
    internal static SceneObject Tower()
    {
        var tower = new SceneObject("Tower");
        string[] colors = ["DE2A21", "FFD237", "0070B4", "009344", "F27524", "FFFFFF"];
        var brick = Brick(4, 2);
        for (var layer = 0; layer < 4; layer++)
            for (var i = 0; i < 2; i++)
            {
                var made = new SceneObject("Brick", tower);
                var across = i == 0 ? -0.8f : 0.8f;
                made.Place.LocalPosition = layer % 2 == 0 ? new(0, layer * 0.96f, across) : new(across, layer * 0.96f, 0);
                made.Place.LocalAngles = new(0, layer % 2 * 90, 0);
                var material = new Material(PlainShaders.Lit, colors[(layer * 2 + i) % colors.Length]);
                material.Set(Material.MainColor, Color.Hex(material.Name));
                material.Set("_Gloss", 0.25f);
                made.Add<MeshView>(view => (view.Mesh, view.Material) = (brick, material));
            }
        return tower;
    }

    internal static Mesh Brick(int wide, int deep)
    {
        const float unit = 0.8f, high = 0.96f;
        var pieces = new List<(Mesh, Matrix4x4)> { (Shapes.Box(new(wide * unit - 0.02f, high - 0.02f, deep * unit - 0.02f)),
            Matrix4x4.CreateTranslation(0, high / 2, 0)) };
        var knob = Shapes.Pillar(0.24f, 0.17f, 20);
        for (var x = 0; x < wide; x++)
            for (var z = 0; z < deep; z++)
                pieces.Add((knob, Matrix4x4.CreateTranslation((x - (wide - 1) / 2f) * unit, high + 0.08f, (z - (deep - 1) / 2f) * unit)));
        return Mesh.Join($"Brick {wide} x {deep}", pieces);
    }
}
