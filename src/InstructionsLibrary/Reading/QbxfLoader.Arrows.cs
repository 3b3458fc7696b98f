/*
 * Reads the two kinds of arrow that a file can hold. Function arrows belong to a view and come in
 * three shapes, which share one generic reader: a delegate reads the fields of the shape, a common
 * step the rest. Explosion arrows go through ReadArrow, which reads both ends, swaps them where
 * the direction is reversed and has ReadArrowDesign fill in the look. Sub-builds and steps call
 * ReadArrowDesign too, under other attribute names.
 */
using InstructionsLibrary.Geometry;
using InstructionsLibrary.Instructions;

namespace InstructionsLibrary.Reading;

internal partial class QbxfLoader
{
    private static void ReadFunctionArrows(Element element, View view)
    {
        var arrows = element.Child("FunctionArrows");
        // Without this element the view keeps the lists it already has; with it, a shape that has
        // no entries gets an empty list.
        if (!arrows.Exists) return;
        view.StraightFunctionArrows = ReadStraightFunctionArrows(arrows);
        view.ArcFunctionArrows = ReadArcFunctionArrows(arrows);
        view.BarrelFunctionArrows = ReadBarrelFunctionArrows(arrows);
    }

    private static List<StraightFunctionArrow> ReadStraightFunctionArrows(Element arrows) =>
        ReadFunctionArrows(arrows, "StraightArrow", element => new StraightFunctionArrow { Length = element.ReadFloat("length") });

    private static List<ArcFunctionArrow> ReadArcFunctionArrows(Element arrows) => ReadFunctionArrows(arrows, "ArcArrow",
        element => new ArcFunctionArrow { Radius = element.ReadFloat("radius"), SweepAngle = element.ReadFloat("sweepAngle") });

    private static List<BarrelFunctionArrow> ReadBarrelFunctionArrows(Element arrows) => ReadFunctionArrows(arrows, "BarrelArrow",
        element => new BarrelFunctionArrow { Radius = element.ReadFloat("radius"), SweepAngle = element.ReadFloat("sweepAngle") });

    private static List<T> ReadFunctionArrows<T>(Element arrows, string name, Func<Element, T> create) where T : FunctionArrow
    {
        var list = new List<T>();
        foreach (var element in arrows.ChildrenNamed(name))
        {
            var arrow = create(element);
            ReadFunctionArrowCommon(arrow, element);
            list.Add(arrow);
        }
        return list;
    }

    private static void ReadFunctionArrowCommon(FunctionArrow arrow, Element element)
    {
        arrow.Transformation = element.ReadTransformation();
        arrow.WidthScale = element.ReadOptionalFloat("widthScale") ?? 1;
        // The ?? binds before the ?:, so a head without the attribute counts as true and becomes
        // pointed.
        arrow.HeadTip = element.ReadOptionalBoolean("headTip") ?? true ? FunctionArrow.TipStyle.Pointed : FunctionArrow.TipStyle.Flat;
        arrow.TailTip = element.ReadBoolean("tailTip") ? FunctionArrow.TipStyle.Pointed : FunctionArrow.TipStyle.Flat;
        arrow.InternalColorId = element.ReadOptionalInt("color");
    }

    private void ReadArrowDesign(Element element, Arrow.VisualDesign design, string colorName, string styleName)
    {
        design.Style = element.ReadOptionalInt(styleName);
        // Where the grammar has no arrow colours, ColorId stays as it was, even if the attribute
        // is present.
        if (grammar.ArrowColors) design.ColorId = element.ReadOptionalInt(colorName);
    }

    private Arrow ReadArrow(Element element)
    {
        var head = ReadPoint(element, "head", pointedByDefault: grammar.ArrowsArePointed);
        var tail = ReadPoint(element, "tail", pointedByDefault: false);
        // Whole points change places, after their defaults were applied: with ArrowsArePointed set
        // and no tip attributes, a reversed arrow ends up pointed at its tail and flat at its
        // head.
        if (element.ReadBoolean("reverseDirection")) (head, tail) = (tail, head);
        var arrow = new Arrow { Position = new Position3D(element.ReadVector3("position")), Head = head, Tail = tail };
        ReadArrowDesign(element, arrow.LocalDesign, "color", "style");
        return arrow;
    }

    private static Arrow.Point ReadPoint(Element element, string end, bool pointedByDefault) => new(
        new Position3D(element.ReadVector3(end + "Tangent")),
        element.ReadFloat(end + "Offset"),
        element.ReadOptionalBoolean(end + "Tip") ?? pointedByDefault ? Arrow.TipStyle.Pointed : Arrow.TipStyle.Flat);
}
