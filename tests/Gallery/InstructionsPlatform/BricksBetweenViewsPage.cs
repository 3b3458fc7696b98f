/*
 * Animates the bricks of one view of a model into their places in another while the camera stands
 * still. Load remembers where each part belongs and picks the views worth showing; Go then does
 * every move, from resetting the parts to starting the animation. The index of the current view is
 * the state that carries over from one move to the next.
 */
using Engine.Objects;
using Gallery.RenderingCore;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;

namespace Gallery.InstructionsPlatform;

/// <summary>Bricks move from one view of the model to another in front of a fixed camera.</summary>
public sealed class BricksBetweenViewsPage : GalleryPage
{
    private StepCamera camera = null!;
    private TimelineContext? timeline;
    /// <summary>
    /// Recorded once after loading, before an animation has moved a part.
    /// </summary>
    private (Place Place, TransformData At)[] homes = [];
    private ViewInfo[] views = [];
    private int at;

    public override string Title => "Bricks on their way from one view to another";
    public override double BestAfter => 2.5;

    public override IEnumerable<PageState> States =>
    [
        new("On to the next view", () => Go(+1)),
        new("Back to the one before", () => Go(-1)),
        new("Take apart", () => Go(0)),
    ];

    public override void Build(SceneObject root)
    {
        camera = StepCamera.New();
        _ = Load();
    }

    private async Task Load()
    {
        timeline = await SetTimeline.Load("81301");
        var data = timeline.TimelineData;
        homes = [.. data.Parts.Select(static part => (part.Place, TransformData.FromTransform(part.Place)))];
        // Only views with an explosion and more than five active bricks qualify.
        views = [.. data.Steps.Select(static step => step.MainView)
            .Where(static view => view is { Explosions.Count: > 0, ActiveBricks.Count: > 5 })];
        Go(0);
    }

    /// <summary>Shows the model in the current view and moves its bricks to the view that is <paramref name="by"/> further.</summary>
    private void Go(int by)
    {
        if (timeline is null || views.Length == 0) return;
        // An animation may have left parts on their way, so each move starts with all of them at
        // home.
        foreach (var (place, home) in homes) home.ApplyToTransform(place);
        var from = views[at];
        // Adding the length keeps the remainder from going negative: with four views, one back
        // from 0 gives 3. A step of 0 keeps the index, so a view is animated onto itself.
        at = (at + by + views.Length) % views.Length;
        VisibilityManager.SetVisibility(timeline.TimelineData.SceneBricksList, SceneBrickVisibility.Hidden);
        VisibilityManager.SetVisibility(from.ActiveBricks, SceneBrickVisibility.Visible);
        LookFrom(from.CameraData!);
        // The camera was just placed for the old view; the new view's position and rotation go
        // only to the animation.
        var end = views[at].CameraData!;
        TransitionUtils.AnimateBricksBetweenViews(views[at], from.ActiveBricks, end.Position, end.Rotation, camera.Object.Place,
            timeline.ExplosionsManager, camera.Changed);
    }

    private void LookFrom(StepCameraData from)
    {
        var eye = camera.LocalCamera;
        (eye.Place.Position, eye.Place.Rotation, eye.FieldOfView) = (from.Position, from.Rotation, from.Fov);
        (eye.Near, eye.Far) = (MathF.Max(from.FocusPointDistance - 40, 1), from.FocusPointDistance + 60);
        camera.Changed();
    }
}
