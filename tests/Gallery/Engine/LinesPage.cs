/*
 * Renders a small 3D world into a texture and shows it on the page: a spiral and a star drawn as
 * lines, and a pillar that sways. Build sets up the camera and the light, and its local function
 * Line makes the two lines. Tail then builds a chain of bones and a mesh tied to it by weights.
 * From then on Sway turns the bones in each frame, and the mesh bends with them.
 */
using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;

namespace Gallery.Engine;

/// <summary>Lines that face the camera, and a mesh that bends with its bones.</summary>
public sealed class LinesPage : GalleryPage
{
    public override string Title => "Lines, and a bending mesh";
    public override double BestAfter => 0.6;

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = Color.Hex("DDF3FC"));
        var world = new SceneObject("World");
        var camera = new SceneObject("Camera", world).Add<Camera>(camera =>
        {
            // Twice the root's size in both directions, which gives the picture four pixels for
            // each unit of area.
            camera.Target = new((int)root.Rect.Width * 2, (int)root.Rect.Height * 2);
            (camera.Background, camera.FieldOfView) = (Color.Clear, 30);
        });
        // Hands the texture to the camera, so that it is released along with it.
        camera.Own(camera.Target!);
        camera.Place.Position = new(0, 5, -14);
        camera.Place.LookAt(new(0, 1.6f, 0));
        new SceneObject("Sun", world).Add<Light>(light => light.Intensity = 0.5f).Place.LocalAngles = new(50, -30, 0);
        root.Put<TexturePicture>("View", picture => picture.Texture = camera.Target).Rect.Fill();

        // The angle grows by 0.2 radians a point and the radius from 0.1 to 1.68, which makes
        // about two and a half turns.
        var spiral = Enumerable.Range(0, 80).Select(i => new Vector3(MathF.Cos(i / 5f), MathF.Sin(i / 5f), 0) * (0.1f + i / 50f)).ToArray();
        Line("Spiral", ColorLibrary.Blue, spiral, 0.3f,
            new Curve(new CurveKey(0, 0.1f), new CurveKey(0.8f, 1), new CurveKey(1, 0))).Place.Position = new(-3.8f, 1.6f, 0);
        // Ten points, 36 degrees apart, lie in turn on radius 1.4 and 0.6, which gives five tips,
        // the first at the top.
        var star = Enumerable.Range(0, 10)
            .Select(i => new Vector3(MathF.Sin(i * MathF.PI / 5), MathF.Cos(i * MathF.PI / 5), 0) * (i % 2 == 0 ? 1.4f : 0.6f)).ToArray();
        var closed = Line("Star", ColorLibrary.Orange, star, 0.16f, null);
        // Joins the last point to the first, which the array does not repeat.
        closed.IsClosed = true;
        closed.Place.Position = new(3.6f, 1.6f, 0);

        LineView Line(string name, Color color, Vector3[] points, float width, Curve? curve)
        {
            var material = new Material(PlainShaders.UnlitSeeThrough, name);
            material.Set(Material.MainColor, color);
            return new SceneObject(name, world).Add<LineView>(line =>
            {
                line.Points = points;
                line.Width = width;
                line.WidthCurve = curve;
                line.Material = material;
            });
        }

        Tail(world);
    }

    /// <summary>Adds a pillar whose rings follow a swaying chain of bones.</summary>
    private static void Tail(SceneObject world)
    {
        const int bones = 8, rings = 33;
        var body = new SceneObject("Tail", world);
        var chain = new SceneObject[bones];
        for (var i = 0; i < bones; i++)
        {
            // Each bone hangs from the one before, so a turn carries on to the bones above it and
            // the bends add up.
            chain[i] = new SceneObject($"Bone {i}", i == 0 ? body : chain[i - 1]);
            if (i > 0) chain[i].Place.LocalPosition = new(0, 0.4f, 0);
        }
        var (positions, weights, triangles) = (new List<Vector3>(), new List<BoneWeights>(), new List<int>());
        for (var ring = 0; ring < rings; ring++)
        {
            // The height counted in bones, from 0 at the lowest ring to 7 at the highest; ring 16
            // gives 3.5.
            var up = ring / (rings - 1f) * (bones - 1);
            // Ring 16 gets low 3 and part 0.5, so bones 3 and 4 share it equally. The cap at 6
            // keeps low + 1 a valid index: the top ring gets low 6 and part 1, and so follows bone
            // 7 alone.
            var (low, part) = ((int)MathF.Min(up, bones - 2), up - MathF.Min(MathF.Floor(up), bones - 2));
            for (var side = 0; side < 24; side++)
            {
                var (sin, cos) = MathF.SinCos(MathF.Tau * side / 24);
                // Shrinks from 0.55 at the foot to almost nothing at the top, which closes the
                // pillar without a lid.
                var radius = 0.55f * MathF.Cos(ring / (rings - 1f) * MathF.PI / 2);
                positions.Add(new(cos * radius, up * 0.4f, sin * radius));
                weights.Add(new(low, low + 1, 0, 0, new(1 - part, part, 0, 0)));
                if (ring == rings - 1) continue;
                // Relies on 24 vertices having been added for each ring, in order. The remainder
                // joins side 23 to side 0.
                var (here, next) = (ring * 24 + side, ring * 24 + (side + 1) % 24);
                triangles.AddRange([here, here + 24, next + 24, here, next + 24, next]);
            }
        }
        // Bone i rests at height 0.4 * i, and its bind pose takes that away again. The 0.4 must
        // stay the same here, in the chain and in the positions, or the mesh would be bent at
        // rest.
        var mesh = new Mesh("Tail")
        {
            Positions = [.. positions],
            Triangles = [.. triangles],
            Weights = [.. weights],
            BindPoses = [.. Enumerable.Range(0, bones).Select(i => Matrix4x4.CreateTranslation(0, -0.4f * i, 0))],
        };
        mesh.RecalculateNormals();
        var material = new Material(PlainShaders.Lit, "Green");
        material.Set(Material.MainColor, ColorLibrary.Green);
        body.Add<SkinnedView>(view => (view.Mesh, view.Bones, view.Material) = (mesh, chain, material));
        body.Add<Sway>(sway => sway.Bones = chain);
    }

    private sealed class Sway : Component
    {
        public SceneObject[] Bones = [];

        protected override void EachFrame()
        {
            // Bone 0 stays still as the foot. Each further bone lags 0.4 radians behind the one
            // below, so the swing runs up the pillar as a wave.
            for (var i = 1; i < Bones.Length; i++) Bones[i].Place.LocalAngles = new(0, 0, MathF.Sin((float)Clock.Now * 2 - i * 0.4f) * 14);
        }
    }
}
