using System.Numerics;
using Engine.ThreeD;
using Engine.Time;
using InstructionsLibrary.Bricks;
using InstructionsPlatform.Agents;
using InstructionsPlatform.StepView.Stickers;
using ModelToolkit.Model;

namespace InstructionsPlatform.Tests.StepView;

public sealed class StickerTests : StepViewTest
{
    [Theory, InlineData("a square"), InlineData("three to four"), InlineData("a disc"), InlineData("a splinter")]
    public void Sheets_are_divided_finely_and_without_cracks(string shape)
    {
        var sheet = Flat(shape switch
        {
            "a square" => [new(0, 0), new(0, 1), new(1, 1), new(1, 0)],
            "three to four" => [new(0, 0), new(0, 3), new(4, 3), new(4, 0)],
            "a splinter" => [new(0, 0), new(3, 0.1f), new(3, 0)],
            _ => [.. Enumerable.Range(0, 24).Select(static i => new Vector2(MathF.Sin(i * MathF.Tau / 24), MathF.Cos(i * MathF.Tau / 24)))],
        });
        var divided = TesselationController.Tesselate(sheet, 0.1f);
        Assert.Equal(sheet.Positions, divided.Positions[..sheet.Positions.Length]);
        Assert.Equal(AreaOf(sheet), AreaOf(divided), 3);
        var edges = EdgesOf(divided).ToList();
        Assert.All(edges, edge => Assert.True(Length(divided, edge) <= 0.1001f));
        // Each inner edge belongs to two triangles, once in either direction; the length of the rim has not changed.
        Assert.Equal(edges.Count, edges.Distinct().Count());
        Assert.Equal(RimOf(sheet), RimOf(divided), 3);

        static float Length(Mesh mesh, (int From, int To) edge) => Vector3.Distance(mesh.Positions[edge.From], mesh.Positions[edge.To]);
        static float RimOf(Mesh mesh) => EdgesOf(mesh).ToHashSet() is var all
            ? all.Where(edge => !all.Contains((edge.To, edge.From))).Sum(edge => Length(mesh, edge))
            : 0;
    }

    [Fact]
    public void An_edge_is_cut_into_equal_pieces()
    {
        var divided = TesselationController.Tesselate(Flat([new(0, 0), new(0, 0.9f), new(2.5f, 0)]), 1);
        Assert.Equal([2.5f / 3, 5 / 3f],
            divided.Positions.Where(static at => at.Y == 0 && at.X is > 0 and < 2.5f).Select(static at => at.X).Order(),
            static (a, b) => MathF.Abs(a - b) < 1e-4f);
    }

    [Fact]
    public void Stickers_are_laid_down_one_after_another()
    {
        SceneBrick[] stickers = [PutSticker(-2), PutSticker(2)];
        var views = stickers.Select(static brick => brick.Renderers[0]).ToArray();
        var meshes = views.Select(static view => view.Mesh).ToArray();
        View.SetupStickers(stickers);
        View.ToggleStickerAnimations(stickers, true, 1, 1);
        HandClock.Advance(0.2);
        Assert.Equal((true, false), (views[0].On, views[1].On));
        var height = HeightOf(views[0]);
        Assert.InRange(height, 0.5f, 3);

        View.PauseStickerAnimations(skipToEnd: false);
        HandClock.Advance(5);
        Assert.Equal(height, HeightOf(views[0]));
        Assert.False(Presentation.OdrController.IsODRActive);
        View.ResumeStickerAnimations();
        HandClock.Advance(0.5);
        Assert.InRange(HeightOf(views[0]), 0.01f, height);
        HandClock.Advance(0.7);
        Assert.Equal((true, true), (views[0].On, views[1].On));
        Assert.Same(meshes[0], views[0].Mesh);
        Assert.Equal(["StickerPressed"], Sounds);

        // When the animation is cut short, all stickers lie flat at once.
        View.ToggleStickerAnimations(stickers, false, 1, 1);
        Assert.Single(Sounds);
        Assert.Equal(meshes, views.Select(static view => view.Mesh));
        Assert.All(views, static view => Assert.True(view.On));
        Assert.Equal(HighRefreshRateType.None, Presentation.GetHighRefreshRateType());

        // Measured away from the surface, which faces the camera.
        static float HeightOf(MeshView view) => view.Mesh!.Positions.Max(static at => -at.Z);
    }

    private static SceneBrick PutSticker(float x)
    {
        var brick = Put(x, new(1, 1, 1));
        var view = brick.Renderers[0];
        view.Object.Name = "Shell";
        view.Mesh = Flat([new(0, 0), new(0, 1), new(1, 1), new(1, 0)]);
        brick.QuickSetup(null!, new Brick { Design = new(1, "1"), Parts = [new() { Design = new(1, "1"), PartType = Part.Type.Sticker }] });
        return brick;
    }

    /// <summary>A flat mesh of triangles around the first corner, facing −z.</summary>
    private static Mesh Flat(Vector2[] corners)
    {
        var sheet = new Mesh
        {
            Positions = [.. corners.Select(static at => new Vector3(at, 0))], Normals = [.. corners.Select(static _ => -Vector3.UnitZ)],
            Triangles = [.. Enumerable.Range(1, corners.Length - 2).SelectMany(static i => new[] { 0, i, i + 1 })],
        };
        sheet.SetUv(0, corners);
        return sheet;
    }

    private static IEnumerable<(int From, int To)> EdgesOf(Mesh mesh) =>
        mesh.Triangles.Chunk(3).SelectMany(static t => new[] { (t[0], t[1]), (t[1], t[2]), (t[2], t[0]) });

    private static float AreaOf(Mesh mesh) => mesh.Triangles.Chunk(3)
        .Sum(t => -Vector3.Cross(mesh.Positions[t[1]] - mesh.Positions[t[0]], mesh.Positions[t[2]] - mesh.Positions[t[0]]).Z / 2);
}
