using InstructionsPlatform.Bricks;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.Chrome.Attention;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepChanges;

public abstract partial class InstructionsTransitionHandler
{
    private const float StickerAnimationDelay = 1, StickerAnimationDuration = 1;

    /// <summary>Shows the step in its final state, whatever was visible before.</summary>
    protected override void Finish()
    {
        MoveCamera(GetActiveCameraData(ToView), 0);
        Tools.MultiBuildPreviewControl?.HandleTransitionEnd(ToStep, IsInstant);
        ShowBricksOfStep();
        Tools.ExplosionsManager.SetExplosions(ToView);
        Tools.ExplosionsManager.ApplyExplosions(ExplosionMask.All);
        Tools.ExplosionsManager.SetArrowsVisibility(true);
        OpenAdvancedCallouts(); // it sets the visibility of all bricks, so none may be animated or outlined yet
        LetBricksFlyIn();
        if (ToView.FunctionArrows?.GetAllArrows() is { Count: > 0 } arrows) Tools.FunctionArrowsManager.CreateFunctionArrows(arrows);
        Tools.AlignmentLinesManager.CreateAlignmentLines(ToStep);
        if (ToStep.HasAlignmentValidation) Tools.AttentionPanel?.SetAttentionIcons(AttentionIcon.None); // the check shows its own icons
        else UpdateAttentionIcons();
        if (context.Settings.ShowOutline) DrawOutline();
        Visualizer.EnableShadows(context.Settings.ShowShadows);
        Tools.StepNavigation.SetSliderIndex(ToStep.IndexInCurrentTimeline);
        Tools.NextButtonLookHandler.HandleNextButtonLook(context.FromStep, ToStep);
        SlideInUI();
        Visualizer.ProcessFittings();
        Tools.BasicCustomizationControl?.Setup(ToStep, ToView);
        Visualizer.ToggleStickerAnimations(ToStep.Bricks, !ToStep.IsMiniBuild && !ToStep.DontShowEop, StickerAnimationDelay,
            StickerAnimationDuration);
        Release();
        OnPostCompleted();
        if (ToStep.ClickConnections.Count > 0) Tools.ClickIconControl?.ShowClickIcon(ToStep.ClickConnections);
    }

    /// <summary>Called when the step is shown and accepts input. Overrides start further effects here.</summary>
    protected virtual void OnPostCompleted() { }

    private void ShowBricksOfStep()
    {
        if (FromStep is { } from) Visualizer.HideGhostBricks(from.CurrentView.GhostableBricks, 0);
        Visualizer.HideBricks(0);
        Visualizer.ShowBricks(ToView.ActiveBricks, 0);
        Visualizer.GhostBricks(ToView.GhostableBricks, 0);
    }

    /// <summary>Opens the callouts. The picture in the window may have other visible bricks and outlines than the step itself.</summary>
    private void OpenAdvancedCallouts()
    {
        if (Tools.AdvancedCalloutsControl is not { } callouts || ToStep.AdvancedCallouts is not { } data
            || Visualizer.GetStepCamera() is not { } camera) return;
        var (main, window) = callouts.ExtractVisibilityOverrides(ToStep, data);
        callouts.CreateFocusAreas(data, FocusAreaProcessMode.Widget);
        ShowBricks(window);
        callouts.Setup(camera, data);
        callouts.Open();
        ShowBricks(main);
        callouts.ClearFocusAreas();
        callouts.CreateFocusAreas(data, FocusAreaProcessMode.Main);

        void ShowBricks(AdvancedCalloutsVisibilityOverride bricks)
        {
            Visualizer.HideBricks(0);
            Visualizer.ShowBricks(bricks.ActiveBricks, 0);
            Visualizer.GhostBricks(bricks.GhostableBricks, 0);
        }
    }

    private bool HasFlights => !ToStep.HasFmp() && ToView.CameraData is not { Orthographic: true };

    /// <summary>The bricks that come in by themselves when the step is shown.</summary>
    protected IEnumerable<SceneBrickAnimationData> Flights => IsForward && HasFlights ? ToStep.SceneBrickAnimationData : [];

    private void LetBricksFlyIn()
    {
        if (!HasFlights) return;
        Visualizer.SetBrickAnimations(ToStep.SceneBrickAnimationData);
        if (IsForward) Visualizer.PlayBrickAnimations();
    }

    /// <summary>Shows the check. Its icons are placed beside the model, and the other icons below them.</summary>
    protected void ShowAlignmentCheck()
    {
        Visualizer.ShowAlignmentValidation(ToView, ToView.ActiveBricks);
        UpdateAttentionIcons();
    }

    private void UpdateAttentionIcons()
    {
        if (Tools.AttentionPanel is not { } panel) return;
        var icons = ToStep.HasDontShootInEye ? AttentionIcon.DontShootInEye : AttentionIcon.None;
        if (!ToStep.IsLastInCurrentTimeline)
        {
            if (context.Settings.IsRotated) icons |= AttentionIcon.Rotation;
            if (ToStep.HasClickIcon && ToStep.ClickConnections.Count == 0) icons |= AttentionIcon.Click;
        }
        panel.SetAttentionIcons(icons);
        if (ToStep.HasRightVsWrong)
        {
            if (Tools.RightVsWrongControl is { } pictures) panel.SetPosition(pictures.GetSignsPosition());
        }
        else if (ToStep.HasAlignmentValidation)
        {
            if (Visualizer.GetAlignmentValidation() is { } validation)
                panel.SetPosition(validation.GetAlignmentValidationBottomIconsPosition());
        }
        else if (ToStep.HasEopContent) panel.SetPosition(new(Tools.ElementOverviewControl.AnchorPosition, 0)); // and follows the panel
        else panel.SetDefaultPosition();
    }

    /// <summary>
    /// Outlines the new bricks: each loose brick on its own, finished sub-builds as one group. Bricks that fly in are outlined
    /// when they land.
    /// </summary>
    private void DrawOutline()
    {
        var flying = Flights.Select(static one => one.Brick);
        IEnumerable<SceneBrick> single = [.. ToStep.EopBricks.Except(ToStep.DisabledBricks).Except(flying)];
        var grouped = ToStep.BricksInSubBuilds.Concat(ToStep.BricksInMultiBuilds).Except(ToStep.DisabledBricks);
        if (ToStep.DontShowEop || ToStep.IsMiniBuild) (single, grouped) = ([], grouped.Concat(single));
        Visualizer.ApplyOutline(single.Where(IsNew), [.. grouped.Where(IsNew)], ToView.CameraData?.InbricksFitting);

        static bool IsNew(SceneBrick brick) => !brick.IsFromEarlierPath;
    }
}
