/*
 * Passes a step's extra view to the presentation and works out which bricks the main view and the
 * window's view show, ghost or hide. Setup with data has to come before Open, and Close ends that
 * state, so a later Open needs a new Setup. Focus areas have a life of their own: Close leaves
 * them alone, and they go with ClearFocusAreas or on disposal.
 */
using InstructionsPlatform.Agents;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Themes;
using ModelToolkit.Model;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Callouts;

internal sealed class AdvancedCalloutsAgent() : Agent<IAdvancedCalloutsControl, AdvancedCalloutsOptions>(static (made, options) =>
    new AdvancedCalloutsControl(made.Presentation<AdvancedCalloutsPresentation>(), made.Parent, options.ImageService));

public sealed class AdvancedCalloutsControl(AdvancedCalloutsPresentation presentation, IMediator parent, IImageService? images)
    : Control<AdvancedCalloutsPresentation, Abstraction>(presentation, new(), parent), IAdvancedCalloutsControl
{
    private bool isSetup;

    /// <summary>
    /// Null data returns before anything changes, so an earlier setup stays in force until Close.
    /// </summary>
    public void Setup(ZRPCamera camera, AdvCalloutsStep? data)
    {
        if (data is null) return;
        Presentation.Setup(camera.LocalCamera, data, images);
        isSetup = true;
    }

    /// <summary>Does nothing: the window is white in every theme.</summary>
    public void SetCustomization(FranchiseData franchiseData) { }

    public void Open()
    {
        if (isSetup) Presentation.Open();
    }

    public void Close()
    {
        isSetup = false;
        Presentation.Close();
    }

    public (AdvancedCalloutsVisibilityOverride Main,
        AdvancedCalloutsVisibilityOverride Widget) ExtractVisibilityOverrides(BiStep sourceStep, AdvCalloutsStep callouts) =>
        (ExtractVisibilityOverride(sourceStep, callouts.MainView), ExtractVisibilityOverride(sourceStep, callouts.WidgetView));

    /// <summary>
    /// The window's areas use the camera position stored in the step and no camera; those of the
    /// main view follow the live camera of the last Setup.
    /// </summary>
    public void CreateFocusAreas(AdvCalloutsStep data, FocusAreaProcessMode mode)
    {
        if (mode == FocusAreaProcessMode.Widget)
            Presentation.FocusAreas.Create(data.WidgetViewFocusAreas.FocusArea, data.CameraPosition, null);
        else Presentation.FocusAreas.Create(data.MainViewFocusAreas.FocusArea, Presentation.CameraPosition, Presentation.Camera);
    }

    public void ClearFocusAreas() => Presentation.FocusAreas.Clear();

    public void Show(Action? onComplete = null) => Presentation.Show(onComplete);
    public void Hide(Action? onComplete = null) => Presentation.Hide(onComplete);

    public void ShowImmediate(Action? onComplete = null) => Presentation.Show(onComplete);
    public void HideImmediate(Action? onComplete = null) => Presentation.Hide(onComplete);

    protected override void OnDispose()
    {
        Close();
        ClearFocusAreas();
    }

    /// <summary>
    /// Finds the visibility of the step's bricks. The configuration can reduce that of the step's own sub-build, of the other
    /// bricks, and of single bricks.
    /// </summary>
    private static AdvancedCalloutsVisibilityOverride ExtractVisibilityOverride(BiStep step, AdvCalloutsVisibilityConfig? wanted)
    {
        var view = step.CurrentView;
        if (wanted is null) return new(view.ActiveBricks, view.InactiveBricks, view.GhostableBricks);
        // Without a parent this set is empty, and all bricks then follow MainSubBuildVisibility.
        var own = step.Parent?.GetSceneBricks().ToHashSet() ?? [];
        // Grouping first keeps a repeated id from making ToDictionary throw. The last entry wins:
        // Hidden followed by Ghosted gives Ghosted.
        var single = wanted.Bricks.Where(static one => one.Id is not null).GroupBy(static one => one.Id!)
            .ToDictionary(static one => one.Key, static one => one.Last().Visibility);
        // Bricks that are already inactive are copied over and not looked at again, so the
        // configuration cannot bring them back. The copy keeps the view's own list unchanged.
        var (active, inactive, ghostable) = (new List<SceneBrick>(), new List<SceneBrick>(view.InactiveBricks), new List<SceneBrick>());
        foreach (var (bricks, usual) in ((List<SceneBrick>, SceneBrickVisibility)[])[(view.ActiveBricks, SceneBrickVisibility.Visible),
            (view.GhostableBricks, SceneBrickVisibility.Ghosted)])
            foreach (var brick in bricks)
            {
                var ofGroup = own.Contains(brick) ? wanted.CurrentSubBuildVisibility : wanted.MainSubBuildVisibility;
                // An entry for the single brick beats its group. Visible for a group means "as
                // usual", so a ghostable brick stays ghosted, while Visible in a single entry
                // makes it fully visible. Hidden for the group moves both kinds to the inactive
                // ones.
                var visibility = single.TryGetValue(brick.Brick.PersistentId ?? "", out var alone) ? alone
                    : ofGroup == SceneBrickVisibility.Visible ? usual
                    : ofGroup;
                (visibility switch { SceneBrickVisibility.Visible => active, SceneBrickVisibility.Hidden => inactive, _ => ghostable })
                    .Add(brick);
            }
        return new(active, inactive, ghostable);
    }
}
