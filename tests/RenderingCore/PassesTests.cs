using System.Numerics;
using Engine.Maths;
using Engine.Pictures;
using Engine.ThreeD;
using ModelToolkit.Rendering;
using ModelToolkit.Settings;
using RenderingCore.Cameras;
using RenderingCore.Settings;

namespace RenderingCore.Tests;

public sealed class PassesTests : Scene
{
    private static readonly Color red = new(1, 0, 0), green = new(0, 1, 0);

    [Theory]
    [InlineData(TransparencyRenderingMode.DepthPeeling)]
    [InlineData(TransparencyRenderingMode.Simple)]
    public void See_through_bricks_colour_what_lies_behind_them_in_whatever_order_they_were_made(TransparencyRenderingMode mode)
    {
        Asset.Settings = new() { TransparencyRenderingMode = mode };
        var behind = Put(new(1, 1, 1), away: 8, size: 1.5f);
        Put(green with { A = 0.5f }, RenderConstants.TRANSPARENT_LAYER, away: 6);
        Put(red with { A = 0.8f }, RenderConstants.TRANSPARENT_LAYER, away: 4);
        var redInFront = See();
        Assert.True(redInFront.R > redInFront.G && redInFront.G > redInFront.B * 0.9f, redInFront.ToString());
        behind.Place.Position = new(0, 0, 2);
        Assert.InRange(See().B, 0.6f, 1);

        Zrp.ShouldRenderTransparentOverride = ZRPCamera.TransparentOverride.DisableTransparency;
        behind.Object.Active = false;
        Assert.True(IsBluish(See()));
    }

    [Fact]
    public void See_through_bricks_on_nothing_stay_see_through()
    {
        Camera.Background = Color.Clear;
        Put(red with { A = 0.5f }, RenderConstants.TRANSPARENT_LAYER);
        Zrp.CameraType = ZRPCameraType.SnapshotCamera;
        Assert.InRange(See().A, 0.1f, 0.9f);
        Assert.Equal(0, See(2, 2).A);
    }

    [Theory]
    [InlineData(Constants.SN_ZRP_FOIL_ONE_SIDED)]
    [InlineData(Constants.SN_ZRP_FOIL_DOUBLE_SIDED)]
    public void Pictures_on_foil_through_which_light_falls_are_seen(string shader)
    {
        using var picture = new Texture(1, 1);
        picture.Edit(static pixels => pixels[0] = new(255, 0, 0, 255));
        var foil = Put(green, RenderConstants.TRANSPARENT_LAYER);
        foil.Material = new(Shader.Find(shader)!);
        foil.Material.Set("_BaseMap", picture);
        Assert.True(IsReddish(See()));
    }

    [Fact]
    public void Touching_faces_of_see_through_bricks_do_not_flicker_while_the_camera_turns()
    {
        (Camera.IsOrthographic, Camera.FieldOfView) = (false, 14);
        Put(new(1, 1, 1)).Place.Position = new(0.03f, -1, 10);
        Put(new(0, 0, 0.4f, 0.6f), RenderConstants.TRANSPARENT_LAYER).Place.Position = new(0, 0, 10);
        Put(red with { A = 0.6f }, RenderConstants.TRANSPARENT_LAYER).Place.Position = new(-0.03f, 1, 10);
        Camera.Place.Position = new(0, 5, 0);
        Camera.Place.LocalAngles = new(27, 0, 0);
        var (changes, before) = (new float[64 * 64], (Color[]?)null);
        for (var i = 0; i < 16; i++)
        {
            Camera.Place.TurnAround(new(0, 0, 10), Vector3.UnitY, 0.001f);
            Camera.DrawNow();
            var picture = Camera.Target!.ToTexture();
            Color[] now = [.. Enumerable.Range(0, 64 * 64).Select(at => picture[at % 64, at / 64])];
            for (var at = 0; at < now.Length && before is not null; at++)
                changes[at] += (now[at].AsVector - before[at].AsVector).Length();
            before = now;
        }
        // The few pixels over which an edge moves change once.
        Assert.InRange(changes.Count(static change => change > 0.1f), 0, 10);
    }

    [Fact]
    public void A_see_through_face_keeps_its_light_where_its_rounding_begins_to_turn_away()
    {
        var pane = Put(new(1, 0.9f, 0.4f, 0.5f), RenderConstants.TRANSPARENT_LAYER);
        var (towards, away) = (Lit(-0.05f), Lit(0.05f));
        Assert.InRange((towards.AsVector - away.AsVector).Length(), 0, 0.05f);

        Color Lit(float turned)
        {
            var mesh = Shapes.Box(new(1));
            mesh.Normals = [.. mesh.Normals.Select(_ => Vector3.Normalize(new(1, 0, turned)))];
            pane.Mesh = mesh;
            return See();
        }
    }

    [Fact]
    public void The_rim_of_a_round_brick_has_no_flickering_dots_while_the_camera_turns()
    {
        (Camera.IsOrthographic, Camera.FieldOfView) = (false, 14);
        var brick = Put(new(1, 0.9f, 0.4f));
        brick.Mesh = Shapes.Pillar(0.5f, 1.2f);
        brick.Place.Position = new(0, 0, 10);
        brick.Place.LocalAngles = new(0, 0, 3);
        var (flickering, before, last) = (0, Array.Empty<Color>(), Array.Empty<Color>());
        for (var i = 0; i < 60; i++)
        {
            Camera.Place.TurnAround(new(0, 0, 10), new(0.02f, 1, 0), 0.05f);
            Camera.Place.Position += Camera.Place.Right * 0.004f;
            Camera.DrawNow();
            var picture = Camera.Target!.ToTexture();
            Color[] now = [.. Enumerable.Range(0, 64 * 64).Select(at => picture[at % 64, at / 64])];
            for (var at = 0; at < before.Length; at++)
            {
                var (came, goes) = (last[at].AsVector - before[at].AsVector, last[at].AsVector - now[at].AsVector);
                if (Vector4.Dot(came, goes) > 0 && MathF.Min(came.Length(), goes.Length()) > 0.08f) flickering++;
            }
            (before, last) = (last, now);
        }
        Assert.Equal(0, flickering);
    }

    [Fact]
    public void A_fine_edge_that_bends_away_has_no_dark_dots_while_the_view_moves()
    {
        var gray = new Color(0.6f, 0.6f, 0.6f);
        var brick = Put(gray);
        brick.Mesh = new("Bevelled")
        {
            // A face towards the camera, and a strip narrower than a pixel that leads around its edge.
            Positions = [new(-0.5f, -0.5f, 0), new(-0.5f, 0.5f, 0), new(0.4f, -0.5f, 0), new(0.5f, 0.5f, 0), new(0.42f, -0.5f, 0.02f),
                new(0.52f, 0.5f, 0.02f)],
            Normals = [-Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ, new(0.7f, 0, 0.7f), new(0.7f, 0, 0.7f)],
            Triangles = [0, 1, 2, 2, 1, 3, 2, 3, 4, 4, 3, 5],
        };
        Put(gray, away: 6, size: 1.8f);
        var face = See(24).R;
        var picture = Camera.Target!.ToTexture();
        var darkest = Enumerable.Range(20, 24).Min(y => Enumerable.Range(20, 32).Min(x => picture[x, y].R));
        Assert.InRange(darkest, face * 0.8f, 1);
    }

    [Fact]
    public void Ghosts_and_silhouettes_are_faint_and_only_there_while_the_camera_says_so()
    {
        Put(red, RenderConstants.GHOST_LAYER);
        Put(red, RenderConstants.SILHOUETTE_LAYER, away: 3);
        Assert.True(IsBluish(See()));
        Zrp.HasGhosts = true;
        var ghost = See();
        Assert.InRange(ghost.R, 0.05f, 0.5f);

        (Zrp.HasSilhouettes, Zrp.SilhouetteColor, Zrp.SilhouetteAlpha) = (true, green, 0.5f);
        var both = See();
        Assert.InRange(both.G, 0.5f, 0.8f);
        Assert.InRange(both.R, 0.02f, ghost.R);
        Put(red, away: 2);
        Assert.True(IsReddish(See()));
    }

    [Fact]
    public void The_outline_runs_between_different_marks_only()
    {
        Zrp.EnableOutline = true;
        var (left, right) = (Put(red), Put(red));
        left.Place.Position = new(-0.5f, 0, 5);
        right.Place.Position = new(0.5f, 0, 5);
        Mark(left, 0.2f);
        Mark(right, 0.2f);
        Assert.True(IsReddish(See()));
        Mark(right, 0.4f);
        Assert.Equal(new(1, 1, 0), See());
        Assert.Equal(new(1, 1, 0), See(32 + 16, 48));
        Assert.True(IsReddish(See(48)));
        Zrp.RenderOnlyStandardShader = true;
        Assert.True(IsReddish(See()));

        static void Mark(MeshView brick, float mark) => brick.Material!.Set("_Mark", mark);
    }

    [Theory]
    [InlineData(20)]
    [InlineData(80)]
    public void A_flat_face_has_no_corners_to_darken_however_it_slopes_and_however_small_it_is_seen(float away)
    {
        (Camera.IsOrthographic, Camera.FieldOfView) = (false, 25);
        Put(new(0.8f, 0.8f, 0.8f), away: away, size: away / 2).Place.LocalAngles = new(50, 20, 0);
        var plain = Column(0);
        Assert.All(plain.Zip(Column(1)), static seen => Assert.InRange(seen.Second, seen.First - 0.01f, seen.First));

        float[] Column(float strength)
        {
            Asset.Settings = Asset.Settings with { SSAOParameters = new() { Strength = strength } };
            Camera.DrawNow();
            var seen = Camera.Target!.ToTexture();
            return [.. Enumerable.Range(16, 32).Select(y => seen[32, y].R)];
        }
    }

    [Fact]
    public void Parts_are_a_little_darker_beside_their_knobs()
    {
        Zrp.CameraType = ZRPCameraType.SnapshotCamera;
        Camera.Target = new(256, 256);
        var gray = new Color(0.6f, 0.6f, 0.6f);
        Put(gray, size: 2);
        var plain = Row();
        Put(gray, size: 0.5f).Place.Position = new(0, 0, 4); // in the middle, half of it in front of the large one
        var besideKnob = Row();
        Assert.InRange(besideKnob[92], plain[92] * 0.6f, plain[92] * 0.97f);
        Assert.Equal(plain[40], besideKnob[40], 0.01f);

        float[] Row()
        {
            Camera.DrawNow();
            var seen = Camera.Target!.ToTexture();
            return [.. Enumerable.Range(0, 128).Select(x => seen[x, 128].R)];
        }
    }

    [Fact]
    public void A_picture_of_slopes_makes_a_flat_face_uneven()
    {
        var brick = Put(new(0.5f, 0.5f, 0.5f), size: 1.6f);
        var flat = See(20).R;
        using var slopes = new Texture(64, 64) { WrapX = Wrap.Repeat, WrapY = Wrap.Repeat };
        slopes.Edit(static pixels =>
        {
            // The left half faces left, the right half right.
            for (var i = 0; i < pixels.Length; i++) pixels[i] = new((byte)(i % 64 < 32 ? 60 : 196), 128, 236);
        });
        brick.Material!.Set("_BumpMap", slopes);
        brick.Material.Keywords["_NORMALMAP"] = true;
        // The sun is on the left, and what faces the camera is as bright as anything can be.
        Assert.Equal(flat, See(20).R, 0.01f);
        Assert.InRange(See(44).R, 0, flat * 0.92f);
    }

    [Fact]
    public void Corners_of_ghosts_are_darkened_while_they_fade_and_as_soon_as_the_view_stands_still()
    {
        Put(red, RenderConstants.GHOST_LAYER);
        (Camera.IsOrthographic, Zrp.HasGhosts) = (false, true);
        var seen = new HashSet<RenderPassType>();
        Drawing.PassEnded = pass => seen.Add(pass);
        Assert.Equal((false, true), (IsDone(), seen.Contains(RenderPassType.AmbientOcclusion)));
        Zrp.AreGhostsFading = true;
        Assert.True(IsDone());
        (Zrp.AreGhostsFading, Zrp.StillFrames) = (false, 1);
        Assert.True(IsDone());
        (Zrp.StillFrames, Zrp.HasSilhouettes) = (2, true);
        Assert.False(IsDone());

        bool IsDone()
        {
            seen.Clear();
            See();
            return seen.Contains(RenderPassType.GhostingAmbientOcclusion);
        }
    }

    [Fact]
    public void Whichever_pass_comes_last_brings_the_picture_to_the_camera()
    {
        Put(red);
        Put(green with { A = 0.5f }, RenderConstants.SIMPLE_TRANSPARENT_LAYER, away: 3);
        using var bare = new ZekoRenderPipelineAsset
        {
            Settings = new()
            {
                RenderPassCameraConfigurations = [
            new(ZRPCameraType.MainSceneCameraDP, RenderPassType.Opaque)]
            }
        }.CreatePipeline();
        Pipeline.Current = bare;
        var both = See();
        Assert.True(both is { R: > 0.3f, G: > 0.3f }, both.ToString());
        Zrp.OpaqueMaskOverride = 1 << RenderConstants.OPAQUE_LAYER;
        Assert.True(IsReddish(See()));
    }
}
