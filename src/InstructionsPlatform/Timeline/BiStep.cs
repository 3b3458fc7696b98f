using InstructionsPlatform.Sets;
using ModelToolkit.Model;

namespace InstructionsPlatform.Timeline;

/// <summary>A step that shows the model. The timeline's builder fills in the bricks when the scene is there.</summary>
public abstract class BiStep : TimelineStep
{
    /// <summary>The place in building order, where sub-builds come before the step that needs them.</summary>
    public int ChronologicalIndex { get; set; }
    public SubBuildInfo? Parent { get; set; }

    /// <summary>Built within this step, each copy for itself.</summary>
    public List<SubBuildInfo> SubBuilds { get; } = [];

    /// <summary>New in this step, by where they come from.</summary>
    public HashSet<SceneBrick> Bricks { get; set; } = [];
    public HashSet<SceneBrick> BricksInSubBuilds { get; set; } = [];
    public HashSet<SceneBrick> BricksInMultiBuilds { get; set; } = [];

    /// <summary>Taken away during this step, and brought back at it, by visibility ranges.</summary>
    public HashSet<SceneBrick> DisabledBricks { get; } = [];
    public HashSet<SceneBrick> ExtraBricks { get; } = [];

    /// <summary>What the parts panel lists.</summary>
    public virtual IReadOnlyList<SceneBrick> EopBricks => [];
    public virtual bool HasEopContent => false;
    public List<SceneBrickAnimationData> SceneBrickAnimationData { get; set; } = [];

    /// <summary>Numbers of the bags that the bricks come from, ascending.</summary>
    public List<int> Bags { get; set; } = [];

    public ViewInfo CurrentView { get; set; } = null!;
    public ViewInfo MainView { get; set; } = null!;
    public List<ViewInfo> EndOnHighViews { get; set; } = [];

    /// <summary>In the size of the real bricks, to lay one's own beside them.</summary>
    public List<ViewInfo> RealSizeViews { get; set; } = [];
    public List<ViewInfo> ExtraViews { get; set; } = [];

    /// <summary>By a brick's id, those that it can be taken for.</summary>
    public Dictionary<string, List<BrickInfo>> BrickConflicts { get; } = [];
    public List<AlignmentBrick> AlignmentConflicts { get; } = [];

    /// <summary>By design.</summary>
    public Dictionary<string, SpecialElementModel> SpecialElements { get; } = [];

    public bool DontShowEop { get; set; }
    public bool HasSpecialEop { get; set; }

    /// <summary>The parts panel shows the small model that is built here.</summary>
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

    /// <summary>Something special happens here; bricks do not fly in then.</summary>
    public bool HasFmp() => HasCustomization || HasAlignmentValidation || HasAdvCalloutsData || HasRightVsWrong;
}

/// <summary>A step that the file does not have, shown by a view made for it.</summary>
public sealed class CustomBiStep : BiStep
{
    public CustomBiStep(ViewInfo view) => CurrentView = MainView = view;
}

/// <summary>Two bricks that click together.</summary>
public sealed record ClickConnection(SceneBrick FirstBrick, SceneBrick SecondBrick);

/// <summary>How a brick of the scene comes to its place.</summary>
public sealed record SceneBrickAnimationData(SceneBrick Brick, BrickAnimationDirection AnimationDirection, float Distance);
