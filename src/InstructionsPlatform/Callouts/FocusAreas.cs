/*
 * Draws ring-shaped marks at points of the model and turns them towards a camera. The manager
 * creates one object per point, scales them all through one property and destroys them on
 * clearing. Each mark builds its two rings when it is created, and turns itself in every late
 * update as long as it has a camera.
 */
using System.Numerics;
using DesignSystem.Tokens;
using Engine;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Arrows;
using ModelToolkit.Materials;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.Callouts;

/// <summary>Marks points of the model in front of all bricks. All marks change their size together.</summary>
public sealed class FocusAreaManager
{
    private readonly List<WorldBillboard> billboards = [];

    /// <summary>The scale of the marks, from 0 to 1.</summary>
    public float Size
    {
        get;
        set
        {
            field = value;
            foreach (var billboard in billboards) billboard.Place.LocalScale = new(value);
        }
    } = 1;

    /// <param name="viewCameraPosition">The position from which the marks are seen at first.</param>
    /// <param name="camera">The camera that the marks keep facing when it moves.</param>
    public void Create(IEnumerable<Vector3> points, Vector3 viewCameraPosition, Camera? camera)
    {
        // Marks made earlier are kept, so the caller has to clear them first if they should be
        // replaced.
        foreach (var point in points)
        {
            var billboard = new SceneObject("FocusArea") { Layer = RenderConstants.TOP_BILLBOARD_LAYER.GetMask() }
                .Add<WorldBillboard>(one =>
                {
                    one.Point = point;
                    one.Camera = camera;
                });
            // Gives the mark its position and first direction, which are also its last if no
            // camera is passed.
            billboard.TurnTo(viewCameraPosition);
            billboards.Add(billboard);
        }
        // Resets the scale of all marks, including those from earlier calls.
        Size = 1;
    }

    public void Clear()
    {
        foreach (var billboard in billboards)
            if (billboard.Exists()) billboard.Object.DestroyNow();
        billboards.Clear();
    }
}

/// <summary>A ring around a point of the model that always faces the camera.</summary>
public sealed class WorldBillboard : Component
{
    private const int Corners = 40;
    private const float Radius = 0.75f;

    private readonly List<Material> materials = [];

    public Vector3 Point { get; set; }
    public Camera? Camera { get; set; }

    public void TurnTo(Vector3 eye)
    {
        Place.Position = Point;
        Place.Rotation = Turn.Look(Point - eye, Vector3.UnitY);
    }

    protected override void Created()
    {
        // The wider white ring is drawn first and the narrower coloured one over it through the
        // higher queue number, which leaves a white rim on both sides.
        AddRing(Colors.White, 0.26f, BaseConfigureRenderer.AfterBricks);
        AddRing(Color.Hex("EF9F00"), 0.13f, BaseConfigureRenderer.AfterBricks + 1);
    }

    protected override void Late()
    {
        if (Camera.Exists()) TurnTo(Camera!.Place.Position);
    }

    protected override void Destroyed()
    {
        // The materials are created here in code, so they are destroyed together with the mark.
        foreach (var material in materials) material.Destroy();
    }

    private void AddRing(Color color, float width, int queue)
    {
        var material = new Material(ArrowShaders.Line) { Queue = queue };
        material.SetMainColor(color);
        material.Set(Material.DepthTestValue, 8f);
        materials.Add(material);
        new SceneObject("Ring", Object) { Layer = Object.Layer }.Add<LineView>(line =>
        {
            // Forty corners stand 9 degrees apart, from 0 to 351; closing the line draws the last
            // piece.
            line.Points = [.. Enumerable.Range(0, Corners)
                .Select(static at => Vector3.Transform(new Vector3(Radius, 0, 0), Turn.About(Vector3.UnitZ, 360f * at / Corners)))];
            line.Material = material;
            line.Width = width;
            line.IsClosed = true;
            line.CastsShadows = false;
        });
    }
}
