using System.Globalization;
using System.Numerics;

namespace Sets;

/// <summary>
/// Writes the data that the instructions show beyond their own file: the direction from which each new brick comes, and lines.
/// </summary>
internal static class MiscData
{
    private const float Near = 0.05f, Width = 0.08f;

    public static void Write(SetFolder folder, BuildingSet set)
    {
        var instructions = set.Instructions.Select(made => $$"""
              { "id": "{{made.Id}}", "paths": [{ "id": "{{made.Name}}", "steps": [
            {{string.Join(",\n", StepsOf(made.Root).Select(Write).Where(text => text.Length > 0))}}
              ] }] }
            """);
        folder.Write($"{Recipe.IdOf(folder)}_{Recipe.Revision}.json", $$"""
            { "id": "{{Recipe.IdOf(folder)}}", "version": "2", "shouldAnimateBricks": true, "buildingInstructions": [
            {{string.Join(",\n", instructions)}}
            ] }

            """);
    }

    private static bool IsTaken(Step step) => step.Behaviors.Contains("noEOP");

    private static IEnumerable<(Step Step, List<Piece> Before)> StepsOf(SubBuild subBuild)
    {
        var standing = new List<Piece>();
        foreach (var step in subBuild.Steps)
        {
            foreach (var inner in step.SubBuilds.SelectMany(StepsOf)) yield return inner;
            yield return (step, [.. standing]);
            standing.AddRange(step.AllPieces);
        }
    }

    /// <summary>Returns an empty text for a step that has nothing beyond the instructions' own file.</summary>
    private static string Write((Step Step, List<Piece> Before) each)
    {
        var (step, standing) = each;
        List<string> data = [];
        if (step.Pieces.Count > 0 && !IsTaken(step))
            data.Add($"\"brickAnimationData\": [{string.Join(", ", step.Pieces.Select(piece =>
            {
                var way = WayOf(piece, standing);
                standing.Add(piece);
                return $$"""{ "BrickId": "{{piece.Name}}", "AnimationDirection": "{{way}}" }""";
            }))}]");
        if (step.Lines.Count > 0) data.Add($"\"lines\": [{string.Join(", ", step.Lines.Select(Line))}]");
        if (step.CloserLook is { } look) data.Add($"\"advCallouts\": {Write(look)}");
        return data.Count == 0 ? "" : $"    {{ \"id\": \"{step.Title}\", {string.Join(", ", data)} }}";
    }

    /// <summary>
    /// The direction from which a brick comes, along its own axes: from above onto knobs, from below under other bricks, stickers
    /// from the front.
    /// </summary>
    private static string WayOf(Piece piece, List<Piece> standing)
    {
        if (piece.Image is not null) return "Forward";
        return !standing.Exists(other => Touches(piece, other, 1)) && standing.Exists(other => Touches(piece, other, -1)) ? "Down" : "Up";
    }

    /// <param name="side">Whether the other brick is below or above, in the orientation of <paramref name="piece"/>.</param>
    private static bool Touches(Piece piece, Piece other, int side)
    {
        var (low, high) = piece.ExtentOf(piece);
        var (otherLow, otherHigh) = piece.ExtentOf(other);
        return MathF.Abs(side > 0 ? otherHigh.Y - low.Y : otherLow.Y - high.Y) < Near
            && Vector3.Min(high, otherHigh) - Vector3.Max(low, otherLow) is { X: > Near, Z: > Near };
    }

    private static string Write(CloserLook look)
    {
        var way = Vector3.Normalize(look.Target - look.Eye);
        var angles = new Vector3(-MathF.Asin(way.Y), MathF.Atan2(way.X, way.Z), 0) * 180 / MathF.PI;
        var areas = $$"""{ "focusArea": {{Places(look.Places)}} }""";
        return $$"""{ "cameraPosition": {{At(look.Eye)}}, "cameraRotation": {{At(angles)}},""" +
            $$""" "widgetPosition": {{At(new(look.Window, 0))}}, "widgetPositionInWorldSpace": false,""" +
            $$""" "windowSize": { "x": 0.3, "y": 0.3 }, "mainViewFocusAreas": {{areas}}, "widgetViewFocusAreas": {{areas}} }""";
    }

    private static string Places(Vector3[] places) => $"[{string.Join(", ", places.Select(At))}]";
    private static string At(Vector3 at) =>
        string.Create(CultureInfo.InvariantCulture, $$"""{ "x": {{at.X:0.##}}, "y": {{at.Y:0.##}}, "z": {{at.Z:0.##}} }""");

    private static string Line(Vector3[] places) => string.Create(CultureInfo.InvariantCulture,
        $$"""{ "points": {{Places(places)}}, "style": 1, "color": { "r": 0.07, "g": 0.38, "b": 0.67, "a": 1 },""" +
            $$""" "size": {{Width}}, "depthAware": true }""");
}
