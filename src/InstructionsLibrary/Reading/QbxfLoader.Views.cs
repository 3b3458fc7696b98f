using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using InstructionsLibrary.Views;

namespace InstructionsLibrary.Reading;

internal partial class QbxfLoader
{
    /// <summary>A view has no element of its own: whatever owns it carries its attributes and children.</summary>
    private View ReadView(Element element, Step step, object parent)
    {
        var view = new View(step, parent)
        {
            Explosions = ReadExplosions(element, null),
            PersistentId = element.ReadString("uuid"),
            BICamera = ReadBICamera(element, BICamera.Type.Inherited),
            InBricksCameraFitting = element.ReadBox("inBricksFitting"),
            VisibleElementsCameraFitting = element.ReadBox("visibleFitting"),
            SubBuildElementsCameraFitting = element.ReadBox("subBuildFitting"),
            InternalCameraRangeFitting = element.ReadOptionalBox("rangeFitting"),
            LocalOrientationReference = ReadBIOrientationReference(element, isView: true),
            LocalOrientation = element.ReadBIOrientation(isStep: true),
        };
        if (grammar.ViewBricks)
        {
            view.AddedBricks = ReadAddedViewBricks(element);
            view.RemovedBricks = ReadRemovedViewBricks(element);
            view.GhostedBricks = ReadGhostedViewBricks(element);
        }
        if (grammar.FunctionArrows) ReadFunctionArrows(element, view);
        return view;
    }

    private List<ExtraView> ReadExtraViews(Element element, Step step)
    {
        var views = new List<ExtraView>();
        foreach (var name in grammar.ExtraViews) views.AddRange(ReadViews<ExtraView, Step>(element, name, step, step));
        return views;
    }

    private List<RealSizeView> ReadRealSizeViews(Element element, Step step)
    {
        var views = ReadViews<RealSizeView, Step>(element, "RealSizeView", step, step);
        foreach (var view in views) view.View.BICamera.CameraType = BICamera.Type.OrthographicFront;
        return views;
    }

    private List<EndOnHighView> ReadEndOnHighViews(Element element, Step step) =>
        ReadViews<EndOnHighView, Step>(element, "EndOnHighView", step, step);

    private List<StartImageView> ReadStartImageViews(Element element, SubBuild subBuild) =>
        subBuild.Steps is [.., var last] ? ReadViews<StartImageView, SubBuild>(element, "StartImageView", subBuild, last) : [];

    private List<TView> ReadViews<TView, TParent>(Element element, string name, TParent parent, Step step)
        where TView : ViewHolder<TParent>, new()
    {
        var views = new List<TView>();
        foreach (var child in element.ChildrenNamed(name))
        {
            var view = new TView { Parent = parent, Name = child.ReadString("name"), Behaviors = ReadBehaviors(child) };
            view.View = ReadView(child, step, view);
            views.Add(view);
        }
        return views;
    }

    private List<AddedViewBrick> ReadAddedViewBricks(Element element) =>
        ReadViewBricks(element, "Added", (_, brick) => new AddedViewBrick { Brick = brick });

    private List<RemovedViewBrick> ReadRemovedViewBricks(Element element) =>
        ReadViewBricks(element, "Removed", (_, brick) => new RemovedViewBrick { Brick = brick });

    private List<GhostedViewBrick> ReadGhostedViewBricks(Element element) =>
        ReadViewBricks(element, "Ghosted", (child, brick) => new GhostedViewBrick { Brick = brick, Opacity = child.ReadFloat("opacity") });

    private List<T> ReadViewBricks<T>(Element element, string name, Func<Element, Brick, T> create)
    {
        var bricks = new List<T>();
        foreach (var child in element.ChildrenNamed(name))
            foreach (var brick in ReadNamedBricks(child, brickMap))
                bricks.Add(create(child, brick));
        return bricks;
    }

    private BIOrientationReference ReadBIOrientationReference(Element element, bool isView) => element.ReadString("originRef") switch
    {
        null or "" => new(inherit: isView),
        "none" => new(inherit: false),
        _ => new(inherit: false) { ReferenceBone = DereferenceBone(ReadReference(element, "originRef"), brickMap) },
    };
}
