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

namespace App.Field;

/// <summary>The picture of one biome, which breaks and falls off another that was hidden behind it.</summary>
public sealed class BiomeBackgroundCrackingController : Component
{
    private const double CrackDuration = 0.35, FallDuration = 0.9, FallDelay = 0.05;
    private const int Pieces = 4;

    private Picture[] pictures = [];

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

    /// <summary>Covers everything that stands in the area so far.</summary>
    /// <param name="neighbour">The ground whose pictures seem to go on here.</param>
    internal static BiomeBackgroundCrackingController Cover(ParallaxController hidden, BiomeType biomeType, UiRect? neighbour)
    {
        var cover = hidden.Area.Object.Put<BiomeBackgroundCrackingController>("Cracking " + biomeType);
        cover.Rect.Fill();
        cover.BiomeType = biomeType;
        var (background, foreground) = SkuGroupTemplate.PutLayers(cover.Object, hidden.Area);
        foreach (var layer in new[] { background, foreground }) (layer.View, layer.Neighbour) = (hidden.View, neighbour);
        background.Image.Sprite = Packaged.Load<Sprite>("Background-" + biomeType);
        foreground.Image.Sprite = Packaged.Load<Sprite>("Foreground-" + biomeType);
        cover.pictures = [background.Image, foreground.Image];
        return cover;
    }

    /// <summary>Each piece shows its part of the pictures as they are just now.</summary>
    private List<UiRect> Break()
    {
        var pieces = new List<UiRect>();
        for (var row = 0; row < Pieces; row++)
            for (var column = 0; column < Pieces; column++)
            {
                var piece = Object.Put<CrackedPiece>("Piece", piece => (piece.Corners, piece.CatchesTouches) = ([Corner(column, row), Corner(column + 1, row), Corner(column + 1, row + 1), Corner(column, row + 1)], false));
                piece.Rect.Fill();
                piece.Rect.Pivot = new((column + 0.5f) / Pieces, 1 - (row + 0.5f) / Pieces);
                piece.Rect.Position2 = Vector2.Zero;
                piece.Object.Add<Mask>(mask => mask.ShowsPicture = false);
                foreach (var picture in pictures) picture.Object.Copy(piece.Object);
                pieces.Add(piece.Rect);
            }
        foreach (var picture in pictures) picture.Object.Active = false;
        return pieces;
    }

    /// <summary>Parts of the whole; those inside stand a little off their places, always the same way.</summary>
    private static Vector2 Corner(int column, int row)
    {
        var isInside = column is > 0 and < Pieces && row is > 0 and < Pieces;
        var off = isInside ? new Vector2(MathF.Sin(column * 5 + row * 3), MathF.Cos(column * 2 + row * 7)) * 0.08f : Vector2.Zero;
        return new Vector2(column, row) / Pieces + off;
    }
}

/// <summary>The outline of a piece; what lies below it is cut to that.</summary>
internal sealed class CrackedPiece : Element
{
    private SKPath? outline;
    private Vector2 outlineFor;

    /// <summary>Parts of the rectangle, from its upper left.</summary>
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
