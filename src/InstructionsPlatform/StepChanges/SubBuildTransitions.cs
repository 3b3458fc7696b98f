using InstructionsPlatform.Explosions;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.StepChanges;

/// <summary>
/// Shows first where the new piece will belong: the camera goes there, the finished piece appears, then the model goes, and
/// last what is still to be built of the piece.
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
                Focus(SubBuild.Parent?.CurrentView, FocusCameraTime)(next);
            },
            next =>
            {
                Tools.ExplosionsManager.RevertExplosions(ExplosionMask.NoArrows);
                FadeIn(piece, FadeDuration)(next);
            },
            FadeOut(FromView.ActiveBricks.Except(piece), FadeDuration),
            Focus(ToView, FocusCameraTime),
            next =>
            {
                Tools.StepNavigation.Show();
                FadeOut(ToView.InactiveBricks, FadeDuration)(next);
            },
            ShowParts);
    }
}

/// <summary>A small piece needs no introduction: the model only makes room for it.</summary>
public sealed class SmallSubBuildTransitionHandler(InstructionsTransitionContext context) : SubBuildTransitionHandler(context)
{
    private const float FadeOutModelToGhostTime = 0.7f;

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
            ShowParts(next);
        });
}

/// <summary>One piece is done, the next one belongs to the same step: it is shown finished, and then taken apart.</summary>
public sealed class SiblingSubBuildTransitionHandler(InstructionsTransitionContext context) : SubBuildTransitionHandler(context)
{
    private const float FadeDuration = 1;

    protected override void Run()
    {
        var piece = SubBuild.GetSceneBricks();
        SlideOutUI();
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
                Complete();
                Tools.ElementOverviewTransitionHandler.HandleEop(ToStep, seamless: false, null);
            });
    }
}

/// <summary>A finished piece comes to its place in the model.</summary>
public sealed class MountingSubBuildTransitionHandler(InstructionsTransitionContext context) : SubBuildTransitionHandler(context)
{
    private const float FadeInBricksDuration = 1, WaitBeforeFadeInDuration = 0.5f;

    protected override void Run()
    {
        var leftovers = FromView.ActiveBricks.Except(ToView.ActiveBricks).ToArray();
        var otherPieces = ToStep.BricksInSubBuilds.Concat(ToStep.BricksInMultiBuilds).Except(FromView.ActiveBricks).Except(ToStep.DisabledBricks).ToArray();
        Play(
            UnlessEmpty(leftovers, FadeOut(leftovers, FadeInBricksDuration)),
            ShowParts,
            TakeApart,
            UnlessEmpty(otherPieces, FadeIn(otherPieces, FadeInBricksDuration)),
            FadeIn(ToView.ActiveBricks.Except(FromView.ActiveBricks).Except(otherPieces), FadeInBricksDuration));
    }

    /// <summary>The piece itself may move with this; the camera does not move as well then.</summary>
    private void TakeApart(Action next)
    {
        SlideOutUI();
        Visualizer.DisableInput();
        Tools.ExplosionsManager.SetExplosions(ToView);
        Tools.ExplosionsManager.ApplyExplosions(ExplosionMask.All);
        var camera = GetActiveCameraData(ToView);
        if (FromStep is QbxfStep { Parent: { } piece } && ToStep is QbxfStep to && to.ArePartsExploded(piece.Parts))
        {
            MoveCamera(camera, 0);
            Wait(WaitBeforeFadeInDuration)(next);
        }
        else MoveCamera(camera, CameraDurationTo(camera), next);
    }

    private static Phase UnlessEmpty<T>(T[] bricks, Phase phase) => bricks.Length > 0 ? phase : static next => next();
}

/// <summary>The first of several copies: a bar tells how many there are, then the finished one is taken apart.</summary>
public sealed class MultiBuildTransitionHandler(InstructionsTransitionContext context) : SubBuildTransitionHandler(context)
{
    private const float FadeOutBricksTime = 0.7f, CountDuration = 0.5f;

    protected override void Run()
    {
        HideArrows();
        SlideOutUI();
        Play(
            FadeOutGhosts(0),
            FadeOut(FromView.ActiveBricks, FromView == ToView ? 0 : FadeOutBricksTime),
            CountCopies,
            next =>
            {
                Visualizer.ShowBricks(SubBuild.GetSceneBricks(), 0);
                if (GetActiveCameraData(SubBuild.LastBiStep?.CurrentView) is { } from && GetActiveCameraData(ToView) is { } to) Visualizer.MoveCamera(from, to, FadeOutBricksTime, next);
                else next();
            },
            FadeOut(ToView.InactiveBricks, FadeOutBricksTime),
            next =>
            {
                Tools.ExplosionsManager.ApplyExplosions(ExplosionMask.All);
                Tools.ExplosionsManager.SetArrowsVisibility(true);
                ShowParts(next);
            });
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
        preview.Show(() => preview.SetMultiBuildIndex(SubBuild.MultibuildIndex, CountDuration, next));
    }
}
