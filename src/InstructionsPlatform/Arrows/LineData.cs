using System.Numerics;
using Engine.Maths;
using InstructionsLibrary.Bricks;
using InstructionsPlatform.Sets;

namespace InstructionsPlatform.Arrows;

/// <summary>A curved line in the scene. The tangents are given as points near its ends that the line bends away from.</summary>
public class LineData
{
    /// <param name="startOffset">Moves the start towards its tangent point, as <paramref name="endOffset"/> does with the end.</param>
    public LineData(Vector3 start, Vector3 end, Vector3 startTangent, Vector3 endTangent, float startOffset = 0, float endOffset = 0)
    {
        var length = new HermiteCurve(start, startTangent - start, end, endTangent - end).Length();
        IsLongEnough = length + startOffset >= 0 && length - endOffset + startOffset > 0 && length >= endOffset;
        var (startMove, endMove) = (Near.Unit(startTangent - start) * startOffset, Near.Unit(endTangent - end) * endOffset);
        Start = start + startMove;
        StartTangent = startTangent + startMove;
        End = end + endMove;
        EndTangent = endTangent + endMove;
    }

    public Vector3 Start { get; }
    public Vector3 End { get; }
    public Vector3 StartTangent { get; }
    public Vector3 EndTangent { get; }

    /// <summary>Whether anything is left of the line after the offsets.</summary>
    public bool IsLongEnough { get; }
    public float Size { get; init; }
    public Color Color { get; init; }
    public LineStyle Style { get; init; }

    /// <summary>Whether bricks in front of the line hide it.</summary>
    public bool DepthAware { get; init; }
}

/// <summary>The line from an exploded part to its place.</summary>
public sealed class ArrowData(Vector3 start, Vector3 end, Vector3 startTangent, Vector3 endTangent, float startOffset, float endOffset)
    : LineData(start, end, startTangent, endTangent, startOffset, endOffset)
{
    public const float LINE_WIDTH = 0.1f;

    public bool StartTip { get; init; }
    public bool EndTip { get; init; }
    public Part? Part { get; init; }
}

/// <summary>The arrow colours that files refer to by number.</summary>
public static class ArrowColors
{
    private static readonly Color[] fromGreen =
        [.. new[] { "249446", "A1C049", "F1CA00", "009DE0", "FFFFFF", "1362AA", "C40079", "D57B16", "1E1E1C" }.Select(Color.Hex)];

    private static readonly Color red = Color.Hex("C20012");

    /// <summary>The colour for a number; red for unknown ones.</summary>
    public static Color Of(int colorId) => colorId - 2 is >= 0 and < 9 and var index ? fromGreen[index] : red;
}
