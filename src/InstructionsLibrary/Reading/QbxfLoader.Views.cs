/*
 * Turns view elements of steps and sub-builds into View objects and adds them to their owner's
 * lists. ReadViews makes one holder per matching child element and has ReadView fill the view from
 * that same element, while its callers choose only the element name, parent, step and target list.
 * The grammar decides which view names and optional parts are read, so RequireVersion must have
 * set it first. Bones are looked up in brickMap before the loaded tables.
 */
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace InstructionsLibrary.Reading;

internal partial class QbxfLoader
{
    /// <summary>A view has no element of its own: whatever owns it carries its attributes and children.</summary>
    private View ReadView(Element element, Step step, object parent)
    {
        var view = new View(step, parent)
        {
            PersistentId = element.ReadString("uuid"),
            BICamera = ReadBICamera(element, BICamera.Type.Inherited),
            InBricksCameraFitting = element.ReadBox("inBricksFitting"),
            VisibleElementsCameraFitting = element.ReadBox("visibleFitting"),
            SubBuildElementsCameraFitting = element.ReadBox("subBuildFitting"),
            InternalCameraRangeFitting = element.ReadOptionalBox("rangeFitting"),
            LocalOrientation = element.ReadBIOrientation(isStep: true),
        };
        // This call and the next fill objects that the view already holds, so they must follow its
        // construction.
        ReadBIOrientationReference(element, view.LocalOrientationReference);
        ReadExplosions(element, null, view.Explosions);
        if (grammar.ViewBricks)
        {
            view.AddedBricks = ReadAddedViewBricks(element);
            view.RemovedBricks = ReadRemovedViewBricks(element);
            view.GhostedBricks = ReadGhostedViewBricks(element);
        }
        if (grammar.FunctionArrows) ReadFunctionArrows(element, view);
        return view;
    }

    private void ReadExtraViews(Element element, Step step)
    {
        // Views of all names share one list, grouped in the grammar's order of names, not in file
        // order.
        foreach (var name in grammar.ExtraViews) ReadViews(element, name, step, step, step.ExtraViews);
    }

    private void ReadRealSizeViews(Element element, Step step)
    {
        ReadViews(element, "RealSizeView", step, step, step.RealSizeViews);
        // Overwrites the camera type that ReadView set, so it must run after ReadViews has filled
        // the list.
        foreach (var view in step.RealSizeViews) view.View.BICamera.CameraType = BICamera.Type.OrthographicFront;
    }

    private void ReadEndOnHighViews(Element element, Step step) => ReadViews(element, "EndOnHighView", step, step, step.EndOnHighViews);

    private void ReadStartImageViews(Element element, SubBuild subBuild)
    {
        // The sub-build owns these views, but ReadView needs a step, so the last one serves. Steps
        // must therefore be read beforehand; without any, the elements are skipped.
        if (subBuild.Steps is [.., var last]) ReadViews(element, "StartImageView", subBuild, last, subBuild.StartImageViews);
    }

    private void ReadViews<TView, TParent>(Element element, string name, TParent parent, Step step, List<TView> views)
        where TView : ViewHolder<TParent>, new()
    {
        foreach (var child in element.ChildrenNamed(name))
        {
            var view = new TView { Parent = parent, Name = child.ReadString("name"), Behaviors = ReadBehaviors(child) };
            // The holder is created first because the view takes it as its parent.
            view.View = ReadView(child, step, view);
            views.Add(view);
        }
    }

    private List<AddedViewBrick> ReadAddedViewBricks(Element element) =>
        ReadViewBricks(element, "Added", (_, brick) => new AddedViewBrick { Brick = brick });

    private List<RemovedViewBrick> ReadRemovedViewBricks(Element element) =>
        ReadViewBricks(element, "Removed", (_, brick) => new RemovedViewBrick { Brick = brick });

    private List<GhostedViewBrick> ReadGhostedViewBricks(Element element) =>
        ReadViewBricks(element, "Ghosted", (child, brick) => new GhostedViewBrick { Brick = brick, Opacity = child.ReadFloat("opacity") });

    private List<T> ReadViewBricks<T>(Element element, string name, Func<Element, Brick, T> create)
    {
        // One element may name several bricks: a "Ghosted" element naming three gives three
        // entries, each with that element's opacity.
        var bricks = new List<T>();
        foreach (var child in element.ChildrenNamed(name))
            foreach (var brick in ReadNamedBricks(child, brickMap))
                bricks.Add(create(child, brick));
        return bricks;
    }

    /// <summary>Without an attribute, a view inherits its reference and a sub-build has none.</summary>
    private void ReadBIOrientationReference(Element element, BIOrientationReference reference)
    {
        // A missing or empty attribute leaves the reference untouched; "none" ends inheritance
        // without setting a bone.
        if (!element.TryRead("originRef", out var text) || text.IsEmpty) return;
        reference.Inherit = false;
        if (text is not "none") reference.ReferenceBone = DereferenceBone(ReadReference(element, "originRef"), brickMap);
    }
}
