using InstructionsPlatform.Sets;
using ModelToolkit.Drafts;
using ModelToolkit.Model;

namespace InstructionsPlatform.Steps;

/// <summary>A step that shows the model. The timeline builder adds the bricks when the scene has been created.</summary>
public abstract class BiStep : TimelineStep
{
    /// <summary>The position in building order, in which the steps of sub-builds come before the step that needs them.</summary>
    public int ChronologicalIndex { get; set; }
    public SubBuildInfo? Parent { get; set; }

    /// <summary>The sub-builds that are built within this step, with a separate entry for each copy.</summary>
    public List<SubBuildInfo> SubBuilds { get; } = [];

    /// <summary>The new single bricks of this step. Those of finished sub-builds and of copies are in the next two sets.</summary>
    public HashSet<SceneBrick> Bricks { get; set; } = [];
    public HashSet<SceneBrick> BricksInSubBuilds { get; set; } = [];
    public HashSet<SceneBrick> BricksInMultiBuilds { get; set; } = [];

    /// <summary>The bricks that visibility ranges hide from this step on, or show again at it.</summary>
    public HashSet<SceneBrick> DisabledBricks { get; } = [];
    public HashSet<SceneBrick> ExtraBricks { get; } = [];

    /// <summary>The bricks that the parts panel lists.</summary>
    public virtual IReadOnlyList<SceneBrick> EopBricks => [];
    public virtual bool HasEopContent => false;
    public List<SceneBrickAnimationData> SceneBrickAnimationData { get; set; } = [];

    /// <summary>The numbers of the bags that the bricks come from, in ascending order.</summary>
    public List<int> Bags { get; set; } = [];

    public ViewInfo CurrentView { get; set; } = null!;
    public ViewInfo MainView { get; set; } = null!;
    public List<ViewInfo> EndOnHighViews { get; set; } = [];

    /// <summary>The views in real size, for comparing the model with the real one.</summary>
    public List<ViewInfo> RealSizeViews { get; set; } = [];
    public List<ViewInfo> ExtraViews { get; set; } = [];

    /// <summary>The look-alikes of bricks, by brick id.</summary>
    public Dictionary<string, List<BrickInfo>> BrickConflicts { get; } = [];
    public List<AlignmentBrick> AlignmentConflicts { get; } = [];

    /// <summary>The special elements by design.</summary>
    public Dictionary<string, SpecialElementModel> SpecialElements { get; } = [];

    public bool DontShowEop { get; set; }
    public bool HasSpecialEop { get; set; }

    /// <summary>Whether the parts panel shows the small model that is built in this step.</summary>
    public bool IsMiniBuild { get; set; }
    public bool HasAlignmentValidation { get; set; }
    public bool HasRightVsWrong { get; set; }
    public bool HasCustomization { get; set; }
    public bool HasDontShootInEye { get; set; }
    public bool HasSticker { get; set; }
    public bool SkipCameraTransition { get; set; }
    public bool SkipSubBuildTransition { get; set; }
    public bool SkipAllTransition { get; set; }
    public bool HasClickIcon { get; set; }
    public List<ClickConnection> ClickConnections { get; set; } = [];

    public MiscDataStep? MiscData { get; set; }
    public bool HasAdvCalloutsData => AdvancedCallouts is not null;

    public AdvCalloutsStep? AdvancedCallouts
    {
        get => MiscData?.AdvCallouts;
        set => (MiscData ??= new()).AdvCallouts = value;
    }

    /// <summary>Whether the step has a special feature. Bricks do not fly in then.</summary>
    public bool HasFmp() => HasCustomization || HasAlignmentValidation || HasAdvCalloutsData || HasRightVsWrong;
}

/// <summary>A step that is not in the file, with a generated view.</summary>
public sealed class CustomBiStep : BiStep
{
    public CustomBiStep(ViewInfo view) => CurrentView = MainView = view;
}

/// <summary>Two bricks that are clicked together.</summary>
public sealed record ClickConnection(SceneBrick FirstBrick, SceneBrick SecondBrick);

/// <summary>The animation of a brick that moves to its place in the scene.</summary>
public sealed record SceneBrickAnimationData(SceneBrick Brick, BrickAnimationDirection AnimationDirection, float Distance);
