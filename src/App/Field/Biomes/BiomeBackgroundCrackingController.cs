using System.Numerics;
using App.Sets;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using SkiaSharp;

namespace App.Field.Biomes;

/// <summary>The pictures of a biome that cover another biome, break into pieces and fall off.</summary>
public sealed class BiomeBackgroundCrackingController : Component
{
    private const double CrackDuration = 0.35, FallDuration = 0.9, FallDelay = 0.05;
    private const int Pieces = 4;

    private Picture[] pictures = [];
    private UiRect seen = null!;

    public BiomeType BiomeType { get; private set; }

    public Tween Play()
    {
        var sequence = new Sequence();
        var pieces = Break();
        for (var i = 0; i < pieces.Count; i++)
        {
            var piece = pieces[i];
            var fall = CrackDuration + (pieces.Count - i) * FallDelay;
            sequence.Insert(0, piece.ScaleTo(0.96f, CrackDuration).With(Ease.OutBounce));
            sequence.Insert(fall, piece.SlideTo(new(0, -1.4f * Rect.Height), FallDuration).With(Ease.InQuad));
            sequence.Insert(fall, piece.TurnTo(Turn.FromAngles(0, 0, i % 2 == 0 ? 35 : -35), FallDuration).With(Ease.InQuad));
        }
        return sequence.On(this);
    }

    /// <summary>Covers everything in the area of <paramref name="hidden"/>.</summary>
    /// <param name="target">The element whose left edge the cover's pictures follow.</param>
    internal static BiomeBackgroundCrackingController Cover(ParallaxController hidden, BiomeType biomeType, UiRect target)
    {
        var cover = hidden.Area.Object.Put<BiomeBackgroundCrackingController>("Cracking " + biomeType);
        cover.Rect.Fill();
        (cover.BiomeType, cover.seen) = (biomeType, hidden.Target);
        var (background, foreground) = SkuGroupTemplate.PutLayers(cover.Object, target);
        (background.View, foreground.View) = (hidden.View, hidden.View);
        background.Image.Sprite = Packaged.Load<Sprite>("Background-" + biomeType);
        foreground.Image.Sprite = Packaged.Load<Sprite>("Foreground-" + biomeType);
        cover.pictures = [background.Image, foreground.Image];
        return cover;
    }

    /// <summary>Splits the cover into pieces, each of which shows its part of the pictures in their current state.</summary>
    private List<UiRect> Break()
    {
        var pieces = new List<UiRect>();
        var (from, to) = (Part(seen.Min), Part(seen.Max));
        for (var row = 0; row < Pieces; row++)
            for (var column = 0; column < Pieces; column++)
            {
                Vector2[] corners = [Corner(column, row), Corner(column + 1, row), Corner(column + 1, row + 1), Corner(column, row + 1)];
                var piece = Object.Put<CrackedPiece>("Piece", piece => (piece.Corners, piece.CatchesTouches) = (corners, false));
                piece.Rect.Fill();
                piece.Rect.Pivot = new(float.Lerp(from, to, (column + 0.5f) / Pieces), 1 - (row + 0.5f) / Pieces);
                piece.Rect.Position2 = Vector2.Zero;
                piece.Object.Add<Mask>(mask => mask.ShowsPicture = false);
                foreach (var picture in pictures) picture.Object.Copy(piece.Object);
                pieces.Add(piece.Rect);
            }
        foreach (var picture in pictures) picture.Object.Active = false;
        return pieces;

        float Part(Vector2 point) => (Rect.PointToLocal(seen.PointToWorld(new(point, 0))).X - Rect.Min.X) / Rect.Width;

        // Corners are parts of the whole. The inner ones are slightly displaced, always in the same way; the outer ones lie at the ends.
        Vector2 Corner(int column, int row)
        {
            var isInside = column is > 0 and < Pieces && row is > 0 and < Pieces;
            var off = isInside ? new Vector2(MathF.Sin(column * 5 + row * 3), MathF.Cos(column * 2 + row * 7)) * 0.08f : Vector2.Zero;
            var place = new Vector2(column, row) / Pieces + off;
            return new(column == 0 ? 0 : column == Pieces ? 1 : float.Lerp(from, to, place.X), place.Y);
        }
    }
}

/// <summary>The outline of a piece, to which its children are clipped.</summary>
internal sealed class CrackedPiece : Element
{
    private SKPath? outline;
    private Vector2 outlineFor;

    /// <summary>The corners as parts of the rectangle, measured from its upper left.</summary>
    [field: Designed] public Vector2[] Corners { get; set; } = [];

    protected override void Draw(SKCanvas canvas, Vector2 size, float opacity) { }

    protected override bool Clip(SKCanvas canvas, Vector2 size)
    {
        if (outline is null || outlineFor != size) Make(size);
        canvas.ClipPath(outline, SKClipOperation.Intersect, true);
        return true;
    }

    protected override void Destroyed()
    {
        outline?.Dispose();
        outline = null;
    }

    private void Make(Vector2 size)
    {
        Destroyed();
        outlineFor = size;
        using var lines = new SKPathBuilder();
        lines.MoveTo(Corners[0].X * size.X, Corners[0].Y * size.Y);
        foreach (var corner in Corners.AsSpan(1)) lines.LineTo(corner.X * size.X, corner.Y * size.Y);
        lines.Close();
        outline = lines.Detach();
    }
}
