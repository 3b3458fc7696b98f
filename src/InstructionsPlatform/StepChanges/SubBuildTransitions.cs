using InstructionsPlatform.Bricks;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.StepChanges;

/// <summary>
/// Introduces a new sub-build: the camera moves to its place in the model, the finished sub-build appears, the model fades out,
/// and finally the parts that are still to be built fade out.
/// </summary>
public sealed class NormalSubBuildTransitionHandler(InstructionsTransitionContext context) : SubBuildTransitionHandler(context)
{
    private const float FadeDuration = 1;

    protected override void Run()
    {
        var piece = SubBuild.GetSceneBricks().Union(ToView.ActiveBricks);
        Tools.StepNavigation.Hide();
        Play(
            FadeOutGhosts(FadeDuration),
            next =>
            {
                HideArrows();
                SlideOutUI();
                HideOldParts();
                Focus(SubBuild.Parent?.CurrentView, FocusCameraTime)(next);
            },
            next =>
            {
                Tools.ExplosionsManager.RevertExplosions(ExplosionMask.NoArrows);
                FadeIn(piece, FadeDuration)(next);
            },
            FadeOut(FromView.ActiveBricks.Except(piece), FadeDuration),
            Focus(SubBuild.LastBiStep?.CurrentView, FocusCameraTime), // the finished sub-build fills this picture, and fits into it
            next =>
            {
                Tools.StepNavigation.Show();
                FadeOut(ToView.InactiveBricks, FadeDuration)(next);
            },
            Focus(ToView, FocusCameraTime),
            ShowParts,
            Dissolve); // the first bricks go once more, and fly in
    }
}

/// <summary>Starts a small sub-build, which needs no introduction: the model only moves aside.</summary>
public sealed class SmallSubBuildTransitionHandler(InstructionsTransitionContext context) : SubBuildTransitionHandler(context)
{
    private const float FadeOutModelToGhostTime = 0.7f, AppearDuration = 0.2f;

    protected override void Run() => Play(
        FadeOutGhosts(FadeOutModelToGhostTime),
        next =>
        {
            HideArrows();
            SlideOutUI();
            PushModelAside(FadeOutModelToGhostTime)(next);
        },
        next =>
        {
            MoveCamera(GetActiveCameraData(ToView), 0);
            Tools.ExplosionsManager.SetExplosions(ToView);
            Tools.ExplosionsManager.ApplyExplosions(ExplosionMask.NoArrows);
            ShowParts(next);
        },
        next => FadeIn(ToView.ActiveBricks.Except(Flights.Where(static one => one.AnimationDirection != BrickAnimationDirection.None)
            .Select(static one => one.Brick)), AppearDuration)(next));
}

/// <summary>Starts the next sub-build for the same step: it is shown finished and then taken apart.</summary>
public sealed class SiblingSubBuildTransitionHandler(InstructionsTransitionContext context) : SubBuildTransitionHandler(context)
{
    private const float FadeDuration = 1;

    protected override void Run()
    {
        var piece = SubBuild.GetSceneBricks();
        SlideOutUI();
        HideOldParts();
        Play(
            PushModelAside(FadeDuration),
            next =>
            {
                HideArrows();
                Focus(SubBuild.LastBiStep?.CurrentView, 0)(next);
            },
            FadeIn(piece, FadeDuration),
            FadeOut(piece.Except(ToView.ActiveBricks), FadeDuration),
            Focus(ToView, FocusCameraTime),
            _ =>
            {
                Dissolve(Complete);
                Tools.ElementOverviewTransitionHandler.HandleEop(ToStep, seamless: false, null);
            });
    }
}

/// <summary>Adds a finished sub-build to the model.</summary>
public sealed class MountingSubBuildTransitionHandler(InstructionsTransitionContext context) : SubBuildTransitionHandler(context)
{
    private const float FadeInBricksDuration = 1, WaitBeforeFadeInDuration = 0.5f;

    protected override void Run()
    {
        var leftovers = FromView.ActiveBricks.Except(ToView.ActiveBricks).ToArray();
        var otherPieces = ToStep.BricksInSubBuilds.Concat(ToStep.BricksInMultiBuilds).Except(FromView.ActiveBricks)
            .Except(ToStep.DisabledBricks).ToArray();
        Play(
            UnlessEmpty(leftovers, FadeOut(leftovers, FadeInBricksDuration)),
            ShowParts,
            TakeApart,
            UnlessEmpty(otherPieces, FadeIn(otherPieces, FadeInBricksDuration)),
            FadeIn(ToView.ActiveBricks.Except(FromView.ActiveBricks).Except(otherPieces), FadeInBricksDuration));
    }

    /// <summary>Plays the explosion of the step. The camera stays still if the sub-build itself moves.</summary>
    private void TakeApart(Action next)
    {
        SlideOutUI();
        Visualizer.DisableInput();
        Tools.ExplosionsManager.SetExplosions(ToView);
        Tools.ExplosionsManager.ApplyExplosions(ExplosionMask.All);
        var camera = GetActiveCameraData(ToView);
        if (FromStep is QbxfStep { Parent: { } piece } && ToStep is QbxfStep to && to.ArePartsExploded(piece.Parts))
        {
            Dissolve(() => MoveCamera(camera, 0));
            Wait(WaitBeforeFadeInDuration)(next);
        }
        else MoveCamera(camera, CameraDurationTo(camera), next);
    }

    private static Phase UnlessEmpty<T>(T[] bricks, Phase phase) => bricks.Length > 0 ? phase : static next => next();
}

/// <summary>Starts the first of several copies: a bar shows their number, then the finished copy is taken apart.</summary>
public sealed class MultiBuildTransitionHandler(InstructionsTransitionContext context) : SubBuildTransitionHandler(context)
{
    private const float FadeOutBricksTime = 0.7f, CountDuration = 0.5f;

    protected override void Run()
    {
        HideArrows();
        SlideOutUI();
        HideOldParts();
        Play(
            FadeOutGhosts(0),
            FadeOut(FromView.ActiveBricks, FromView == ToView ? 0 : FadeOutBricksTime),
            CountCopies,
            Focus(SubBuild.LastBiStep?.CurrentView, 0),
            FadeIn(SubBuild.GetSceneBricks(), FadeOutBricksTime),
            FadeOut(ToView.InactiveBricks, FadeOutBricksTime),
            Focus(ToView, FocusCameraTime), // only now: the finished copy would not fit into the picture
            next =>
            {
                Tools.ExplosionsManager.ApplyExplosions(ExplosionMask.All);
                Tools.ExplosionsManager.SetArrowsVisibility(true);
                ShowParts(next);
            },
            Dissolve);
    }

    private void CountCopies(Action next)
    {
        Tools.ExplosionsManager.SetExplosions(ToView);
        if (Tools.MultiBuildPreviewControl is not { } preview)
        {
            next();
            return;
        }
        preview.SetData(SubBuild);
        preview.Show(() =>
        {
            // The stage has been empty for long: the copy does not wait until it is marked in the bar.
            preview.SetMultiBuildIndex(SubBuild.MultibuildIndex, CountDuration, null);
            next();
        });
    }
}
