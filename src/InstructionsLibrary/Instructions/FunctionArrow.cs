/*
 * Holds the placement, size and look of motion arrows as plain data. The abstract base carries
 * what the shapes share, and each sealed shape adds only its own measures, which are stored
 * unchecked.
 */
using InstructionsLibrary.Geometry;

namespace InstructionsLibrary.Instructions;

/// <summary>Shows beside the model how a mechanism moves.</summary>
public abstract class FunctionArrow
{
    public enum TipStyle { Flat, Pointed }

    public Transformation Transformation { get; set; }
    public float WidthScale { get; set; }
    public TipStyle HeadTip { get; set; }
    public TipStyle TailTip { get; set; }
    public int? InternalColorId { get; set; }
    /// <summary>
    /// An unset InternalColorId reads as 1, whereas an explicit 0 stays 0.
    /// </summary>
    public int ColorId => InternalColorId ?? 1;
}

public sealed class StraightFunctionArrow : FunctionArrow
{
    public double Length { get; set; }
}

public sealed class ArcFunctionArrow : FunctionArrow
{
    public double Radius { get; set; }
    public double SweepAngle { get; set; }
}

public sealed class BarrelFunctionArrow : FunctionArrow
{
    public double Radius { get; set; }
    public double SweepAngle { get; set; }
}
