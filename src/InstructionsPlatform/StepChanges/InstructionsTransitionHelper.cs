using InstructionsPlatform.Steps;
using ModelToolkit.Queries;
using ModelToolkit.Settings;

namespace InstructionsPlatform.StepChanges;

/// <summary>Describes the change from one step to another, for selecting the transition.</summary>
public sealed class InstructionsTransitionHelper
{
    public InstructionsTransitionHelper(BiStep? fromBiStep, BiStep toBiStep, ViewInfo toView)
    {
        (FromBiStep, ToBiStep, ToView) = (fromBiStep, toBiStep, toView);
        SubBuildIsHiddenInMountingStep = fromBiStep is not null && IsMountingSubBuild && IsForward
            && fromBiStep.CurrentView.ActiveBricks.TrueForAll(toBiStep.DisabledBricks.Contains);
    }

    /// <summary>Null for the first step.</summary>
    public BiStep? FromBiStep { get; }
    public BiStep ToBiStep { get; }
    public ViewInfo ToView { get; }
    public bool SubBuildIsHiddenInMountingStep { get; set; }

    public bool IsForward => FromBiStep is not null && ToBiStep.IndexInCurrentTimeline > FromBiStep.IndexInCurrentTimeline;
    public bool IsSameStep => FromBiStep == ToBiStep;
    public bool IsSameSubBuild => From == To;

    /// <summary>Whether a finished sub-build is added to the model.</summary>
    public bool IsMountingSubBuild => FromBiStep is not null && From?.Parent == ToBiStep;

    /// <summary>Whether the new step starts a sub-build of the model that was being built.</summary>
    public bool IsEnteringSubBuild => To is not null && From == To.Parent?.Parent;
    public bool IsEnteringAnySubBuild => !IsSameSubBuild && !IsMountingSubBuild;

    /// <summary>Whether both steps belong to sub-builds that the same step adds to the model.</summary>
    public bool IsEnteringSiblingSubBuild => From is not null && To is not null && From != To && From.Parent == To.Parent;
    public bool IsEnteringMultibuild => (IsEnteringAnySubBuild || IsSameStep) && To is { IsMultiBuild: true };

    public bool HasSubBuildAnimation => IsForward
        && ToView.CameraData is not { Orthographic: true } && FromBiStep!.CurrentView.CameraData is not { Orthographic: true }
        && !ToBiStep.HasRightVsWrong && !FromBiStep.HasRightVsWrong && !ToBiStep.HasCustomization && !FromBiStep.HasCustomization
        && (IsEnteringSubBuild || IsMountingSubBuild || IsEnteringSiblingSubBuild);

    public bool HasSmallSubBuildAnimation => (IsEnteringSubBuild || IsEnteringSiblingSubBuild)
        && To!.GetSceneBricks().Count < Constants.BrickCountForLongInTransition && To.Steps.Count < Constants.StepCountForLongInTransition;

    public bool HasStepWithAdvCallouts => ToBiStep.HasAdvCalloutsData || FromBiStep is { HasAdvCalloutsData: true };

    public bool HasCompletelyDifferentActiveBricksInTheNextStep =>
        FromBiStep is null || ToView.ActiveBricks.Count == 0 || !FromBiStep.CurrentView.ActiveBricks.Intersect(ToView.ActiveBricks).Any();

    /// <summary>Whether all visible parts of the previous step are exploded.</summary>
    public bool AreAllPartsExplodedInFromStep
    {
        get
        {
            if (FromBiStep?.CurrentView is not { Explosions.Count: > 0, ActiveBricks.Count: > 0 } view) return false;
            var exploded = StepExtensions.GetExplodedPartsList(view.Explosions).ToHashSet();
            return view.ActiveBricks.SelectMany(static brick => brick.Parts).All(part => exploded.Contains(part.PartRef));
        }
    }

    private SubBuildInfo? From => FromBiStep?.Parent;
    private SubBuildInfo? To => ToBiStep.Parent;
}
