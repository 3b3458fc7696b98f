/*
 * Shows an icon next to a set of connecting bricks and keeps it there while the camera moves. The
 * control passes each command to the presentation, which collects the world positions of the
 * bricks' mesh corners once, when the icon is shown. After that, each late update projects those
 * corners to the screen again and places the icon beyond their outermost edge. The camera has to
 * be set before the icon is shown, which the control's constructor does.
 */
using System.Numerics;
using DesignSystem.Panels;
using DesignSystem.Tokens;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.Attention;
using InstructionsPlatform.Steps;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Callouts;

internal sealed class ClickIconAgent() : Agent<IClickIconControl, ClickIconOptions>(static (made, options) =>
    new ClickIconControl(made.Presentation<ClickIconPresentation>(), made.Parent, options.Camera));

public sealed class ClickIconControl : Control<ClickIconPresentation, Abstraction>, IClickIconControl
{
    public ClickIconControl(ClickIconPresentation presentation, IMediator parent, ZRPCamera camera)
        : base(presentation, new(), parent) => presentation.SetupCamera(camera.LocalCamera);

    public void ShowClickIcon(IReadOnlyList<ClickConnection> clickConnections) => Presentation.ShowClickIcon(clickConnections);
    public void Hide() => Presentation.HideClickIcon();
}

/// <summary>An icon beside the bricks that click together. It follows them when the model is turned, on the side with more room.</summary>
public sealed class ClickIconPresentation : Presentation
{
    /// <summary>The distance between the bricks and the icon in points.</summary>
    private static float Space => Device.IsTablet ? 50 : 30;

    /// <summary>
    /// World positions taken when the icon is shown. Later camera movement is followed, but not
    /// movement of the bricks themselves. The list is filled whenever the icon is active, because
    /// hiding clears both together.
    /// </summary>
    private readonly List<Vector3> corners = [];
    private Vector3 middle;
    private Camera camera = null!;
    private bool isOnRight;

    [field: Designed] internal StylizedPanel Icon { get; set; } = null!;

    public override bool IsShowing() => Icon.Object.Active;
    public override bool IsHidden() => !IsShowing();

    public void SetupCamera(Camera camera) => this.camera = camera;

    public void ShowClickIcon(IReadOnlyList<ClickConnection> connections)
    {
        HideClickIcon();
        foreach (var shown in connections.SelectMany(static one => one.FirstBrick.Renderers.Concat(one.SecondBrick.Renderers)))
            if (shown.ShownMesh is { } mesh)
                corners.AddRange(mesh.Positions.Distinct().Select(corner => Vector3.Transform(corner, shown.Place.ToWorld)));
        // Without visible meshes the icon stays hidden, and the aggregates below, which fail on an
        // empty list, are not reached.
        if (corners.Count == 0) return;
        // The centre of the bounding box, not the average of the corners, so finely meshed bricks
        // do not pull it to their side.
        middle = (corners.Aggregate(Vector3.Min) + corners.Aggregate(Vector3.Max)) / 2;
        // Chosen once per showing, so the icon does not jump across while the model turns. On a
        // screen 2000 pixels wide, a middle at 700 puts it on the right.
        isOnRight = camera.WorldToScreen(middle).X < Device.Pixels.X / 2;
        Icon.Object.Active = true;
        Follow();
    }

    public void HideClickIcon()
    {
        Icon.Object.Active = false;
        corners.Clear();
    }

    protected override void Late()
    {
        if (Icon.Object.Active) Follow();
    }

    private void Follow()
    {
        var (low, high) = (float.MaxValue, float.MinValue);
        foreach (var corner in corners)
        {
            var x = camera.WorldToScreen(corner).X;
            (low, high) = (MathF.Min(low, x), MathF.Max(high, x));
        }
        // From the edge of the bricks to the centre of the icon, converted from points to pixels.
        // An icon 80 wide on a tablet with density 2 gives (40 + 50) * 2 = 180.
        var away = (Icon.Rect.Width / 2 + Space) * Device.Density;
        var place = new Vector3(isOnRight ? high + away : low - away, camera.WorldToScreen(middle).Y, 0);
        var at = Rect.PointToLocal(place);
        // The icon is pinned to the centre of this rectangle, so the centre is subtracted from the
        // local point.
        Icon.Rect.Pin(new(0.5f), new Vector2(at.X, at.Y) - (Rect.Min + Rect.Max) / 2, Icon.Rect.Size);
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class ClickIconTemplate
{
    public static ClickIconPresentation Make()
    {
        var root = SceneObject.NewUi("ClickIcon");
        root.Rect.Fill();
        root.Add<Canvas>(static canvas => canvas.CatchesTouches = false);
        var icon = root.Put<StylizedPanel>("Icon", static panel => panel.SetRounding(BorderRadius.Md));
        icon.Rect.ExtraSize = new(AttentionPanelTemplate.CardSize);
        icon.Object.Active = false;
        icon.Object.Put<Picture>("Picture",
            static picture => picture.Sprite = Packaged.Load<Sprite>("DesignSystem/Attention/Click")).Rect.Fill(8, 8, 8, 8);
        return root.Add<ClickIconPresentation>(one => one.Icon = icon);
    }
}
