using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using ModelToolkit.Rendering;

namespace RenderingCore.Tests;

public sealed class SettledBricksTests : Scene
{
    private const float Stud = 0.8f, High = 0.96f;

    [Fact]
    public void Bricks_that_are_drawn_as_one_look_as_each_by_itself_whatever_changes_later()
    {
        // Four layers of bricks with knobs, all but the topmost of them under other bricks.
        var (bricks, random) = (new List<MeshView>(), new Random(7));
        for (var i = 0; i < 64; i++)
        {
            var at = new Vector3(i % 4 * Stud, i / 16 * High, i / 4 % 4 * Stud);
            var color = new Color(random.NextSingle(), random.NextSingle(), random.NextSingle());
            bricks.Add(Add(Hollow(Shapes.Box(new(Stud, High, Stud))), at + new Vector3(0, High / 2, 0), color));
            Add(Shapes.Pillar(0.24f, 0.17f), at + new Vector3(0, High + 0.17f / 2, 0), color);
        }
        Camera.IsOrthographic = false;
        Camera.FieldOfView = 30;
        Camera.Target = new(200, 200);
        Zrp.ShadowStrength = 1;
        Zrp.MainLight = new SceneObject("Sun", Camera.Object).Add<Light>(static light => light.Shadows = new(1));
        LookFrom(new(8, 9, -7));
        for (var i = 0; i < 10_000 && !bricks[0].IsJoined; i++) Camera.DrawNow();
        Assert.All(bricks, static brick => Assert.True(brick.IsJoined));

        SeeTheSame("as it was");
        LookFrom(new(-5, -8, 6));
        SeeTheSame("from below, where light falls into the hollow bricks");
        LookFrom(new(8, 9, -7));
        bricks[50].Object.Layer = RenderConstants.INVISIBLE_LAYER;
        SeeTheSame("without a brick, under which a knob comes out");
        bricks[60].Place.Position += new Vector3(0, 1, 0);
        SeeTheSame("with one that flies");
        bricks[48].Material!.Set(Material.MainColor, new Color(1, 0, 1));
        SeeTheSame("with another colour");
        bricks[51].Object.Active = false;
        SeeTheSame("without a further brick");
    }

    /// <summary>Opens a box at the bottom: its lower face moves up to just below the upper one.</summary>
    private static Mesh Hollow(Mesh box)
    {
        var positions = (Vector3[])box.Positions.Clone();
        for (var i = 0; i < positions.Length; i++)
            if (box.Normals[i].Y < -0.9f) positions[i].Y = box.Bounds.Max.Y - 0.12f;
        box.Positions = positions;
        return box;
    }

    private static MeshView Add(Mesh mesh, Vector3 at, Color color)
    {
        var view = Put(color);
        (view.Mesh, view.Place.Position) = (mesh, at);
        return view;
    }

    private void LookFrom(Vector3 eye)
    {
        Camera.Place.Position = eye;
        Camera.Place.LookAt(new(1.5f * Stud, 2 * High, 1.5f * Stud));
    }

    /// <summary>Compares the picture with one from a new pipeline, which has not joined any bricks yet.</summary>
    private void SeeTheSame(string when)
    {
        Camera.DrawNow();
        var joined = Camera.Target!.ToTexture();
        using var other = new ZekoRenderPipelineAsset().CreatePipeline();
        Pipeline.Current = other;
        Camera.DrawNow();
        Pipeline.Current = Drawing;
        var single = Camera.Target.ToTexture();
        var different = 0;
        for (var y = 0; y < single.Height; y++)
            for (var x = 0; x < single.Width; x++)
                if (Vector4.Distance(joined[x, y].AsVector, single[x, y].AsVector) > 0.1f) different++;
        Assert.True(different < 30, $"{when}: {different} pixels differ");
    }
}
