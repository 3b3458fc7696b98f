using System.Numerics;
using Engine.ThreeD;
using ModelToolkit.Rendering;

namespace RenderingCore.Tests;

public sealed class CoveredKnobsTests : Scene
{
    [Fact]
    public void Knobs_are_left_out_only_while_something_solid_stands_on_all_of_them()
    {
        // Two knobs side by side, on top of a brick at height 0.
        var knobs = Put(new(1, 0, 0));
        knobs.Mesh = Shapes.Box(new(0.8f + 0.48f, 0.17f, 0.48f));
        (knobs.Object.Name, knobs.CastsShadows, knobs.Place.Position) = ("Knobs", false, new(0, 0.085f, 5));
        Assert.False(IsCovered());

        var one = Brick(-0.4f, new(0.8f, 0.96f, 0.8f));
        Assert.False(IsCovered());
        var other = Brick(0.4f, new(0.8f, 0.96f, 0.8f));
        Assert.True(IsCovered());

        other.Place.Position += new Vector3(0, 0.5f, 0); // on its way
        Assert.False(IsCovered());
        other.Place.Position -= new Vector3(0, 0.5f, 0);
        Assert.True(IsCovered());
        one.Object.Layer = RenderConstants.GHOST_LAYER;
        Assert.False(IsCovered());
        one.Object.Layer = RenderConstants.OPAQUE_LAYER;
        one.Mesh = Shapes.Pillar(0.4f, 0.96f);
        Assert.False(IsCovered());

        bool IsCovered()
        {
            See();
            return knobs.IsCovered;
        }

        static MeshView Brick(float x, Vector3 size)
        {
            var brick = Put(new(0, 1, 0));
            (brick.Mesh, brick.Place.Position) = (Shapes.Box(size), new(x, size.Y / 2, 5));
            return brick;
        }
    }
}
