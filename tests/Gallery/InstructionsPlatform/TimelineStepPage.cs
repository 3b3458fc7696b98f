/*
 * Shows single steps of a set without the timeline view, by setting bricks, explosions, arrows,
 * lines and camera directly. Load fetches a set and calls ShowNext, which looks for a step that
 * meets a condition and hands its index to Show. The field at holds the index of the step shown,
 * from which the states go on. While a set is loading timeline is null, and both Show and ShowNext
 * return at once.
 */
using System.Numerics;
using Engine.Objects;
using Gallery.RenderingCore;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;
using ModelToolkit.Queries;

namespace Gallery.InstructionsPlatform;

/// <summary>Any step of any set as its file shows it: framed, taken apart, with its arrows and lines.</summary>
public sealed class TimelineStepPage : GalleryPage
{
    // Pixels that bars cover: left, bottom, right, top.
    private static readonly Vector4 padding = new(0, 150, 0, 90);

    private StepCamera camera = null!;
    private TimelineContext? timeline;
    private int set, at;

    public override string Title => "A step as its file shows it";
    public override double BestAfter => 3;

    /// <summary>
    /// Where FunctionArrows or Lines is null, the comparison is false, so such steps are passed
    /// over.
    /// </summary>
    public override IEnumerable<PageState> States =>
    [
        new("Next step", () => Show(at + 1)),
        new("Step before", () => Show(at - 1)),
        new("Next with arrows", () => ShowNext(step => step.MainView.Explosions.Any(ExplodeExtension.HasArrows))),
        new("Next that moves", () => ShowNext(step => step.MainView.FunctionArrows?.GetAllArrows().Count > 0)),
        new("Next with lines", () => ShowNext(step => step.MiscData?.Lines is { Count: > 0 })),
        new("Next in real size", () => ShowNext(step => step.HasAlignmentValidation)),
        new("Without arrows", () => timeline?.ExplosionsManager.SetArrowsVisibility(false)),
        new("Next set", () => _ = Load(set + 1)),
    ];

    public override void Build(SceneObject root)
    {
        camera = StepCamera.New();
        // The set must be in the list: IndexOf would otherwise give -1, which stays negative in
        // Load and is no valid index.
        _ = Load(SetTimeline.Sets.ToList().IndexOf("81301"));
    }

    private async Task Load(int number)
    {
        timeline?.Cleanup();
        (set, timeline) = (number % SetTimeline.Sets.Count, null);
        timeline = await SetTimeline.Load(SetTimeline.Sets[set], padding);
        at = 0;
        ShowNext(step => step.MainView.Explosions.Any(ExplodeExtension.HasArrows));
    }

    private void ShowNext(Predicate<QbxfStep> isMeant)
    {
        if (timeline?.TimelineData.Steps is not { } steps) return;
        // The start is limited to the last index. With 10 steps and at = 9, the search begins at 9
        // again, so a last step that matches stays shown; otherwise the search starts over from
        // the first step. If nothing matches, step 0 is shown. The set needs at least one step.
        var next = steps.FindIndex(Math.Min(at + 1, steps.Count - 1), isMeant);
        Show(next >= 0 ? next : Math.Max(steps.FindIndex(isMeant), 0));
    }

    private void Show(int number)
    {
        if (timeline is not { TimelineData: var data }) return;
        at = Math.Clamp(number, 0, data.Steps.Count - 1);
        var (step, view) = (data.Steps[at], data.Steps[at].MainView);
        // Hiding everything first makes the result independent of the step shown before, so steps
        // can be visited in any order. A brick in both lists below ends up ghosted, because that
        // call comes last.
        VisibilityManager.SetVisibility(data.SceneBricksList, SceneBrickVisibility.Hidden);
        VisibilityManager.SetVisibility(view.ActiveBricks, SceneBrickVisibility.Visible);
        VisibilityManager.SetVisibility(view.GhostableBricks, SceneBrickVisibility.Ghosted);
        timeline.ExplosionsManager.SetExplosions(view);
        timeline.ExplosionsManager.ApplyExplosions(ExplosionMask.All);
        // Brings the arrows back after the state "Without arrows" has hidden them.
        timeline.ExplosionsManager.SetArrowsVisibility(true);
        timeline.FunctionArrowsManager.DestroyFunctionArrows();
        timeline.FunctionArrowsManager.CreateFunctionArrows(view.FunctionArrows?.GetAllArrows() ?? (IEnumerable<FunctionArrow>)[]);
        timeline.AlignmentLinesManager.Cleanup();
        timeline.AlignmentLinesManager.CreateAlignmentLines(step);

        var (from, eye) = (view.CameraData!, camera.LocalCamera);
        (eye.Place.Position, eye.Place.Rotation, eye.FieldOfView) = (from.Position, from.Rotation, from.Fov);
        (eye.IsOrthographic, eye.HalfHeight) = (from.Orthographic, from.OrthographicSize);
        (eye.Near, eye.Far) = (MathF.Max(from.FocusPointDistance - 40, 1), from.FocusPointDistance + 60);
        // Comes last, when all values of the camera are written.
        camera.Changed();
    }
}
