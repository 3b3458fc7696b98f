using InstructionsPlatform.Agents;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.DeveloperTools;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Moments.Bags;
using InstructionsPlatform.Moments.Copies;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;

namespace InstructionsPlatform.Tests.StepChanges;

/// <summary>When the simulated animations report their end.</summary>
public enum Answers { AtOnce, Late, Never }

/// <summary>
/// A simulated view. Records which bricks are visible, what is locked for touches, and which animations have not reported their end
/// yet.
/// </summary>
public sealed class Stage
{
    private readonly List<Action> waiting = [];

    /// <param name="view">Shows the model in place of the simulated view.</param>
    public Stage(TimelineContext context, Answers answers, IStepVisualizerControl? view = null)
    {
        (Context, Answers) = (context, answers);
        Tools = new()
        {
            TimelineContext = context,
            StepVisualizer = view ?? StandIn.For<IStepVisualizerControl>(Visualize),
            StepNavigation = StandIn.For<IStepNavigationControl>((name, arguments) => Touch("bar", name, arguments)),
            ElementOverviewControl = StandIn.For<IElementOverviewControl>((name, arguments) => Touch("panel", name, arguments)),
            InputLocker = StandIn.For<IInputLocker>((name, _) => Lock(name)),
            ElementOverviewTransitionHandler = StandIn.For<IElementOverviewTransitionHandler>((_, arguments) =>
                AnswerLater(arguments, takesTime: arguments[1] is false)),
            NextButtonLookHandler = StandIn.For<INextButtonLookHandler>(),
            BagVisualizer = StandIn.For<IBagVisualizerControl>((name, arguments) => AnswerLater(arguments, takesTime: name == "Show")),
            RightVsWrongControl = StandIn.For<IRightVsWrongControl>((_, arguments) => AnswerLater(arguments, takesTime: true)),
            MultiBuildPreviewControl = StandIn.For<IMultiBuildPreviewControl>((_, arguments) => AnswerLater(arguments, takesTime: true)),
            ClickIconControl = StandIn.For<IClickIconControl>(),
            Dissolve = () => Dissolved++,
        };
    }

    public TimelineContext Context { get; }
    public Answers Answers { get; set; }
    public TransitionTools Tools { get; init; }

    /// <summary>The controls that take no touches at the moment.</summary>
    public HashSet<string> Locked { get; } = [];

    /// <summary>The number of open requests for a high frame rate.</summary>
    public int QuickPictures { get; private set; }

    /// <summary>How often the old picture was made to fade out over the new one.</summary>
    public int Dissolved { get; private set; }

    /// <summary>How often the model or its camera was changed.</summary>
    public int Changes { get; private set; }

    /// <summary>
    /// The distance from the camera to its next place; <see cref="CameraDuration"/> is the time of its last flight in seconds.
    /// </summary>
    public float CameraDistance { get; set; } = 10;
    public float CameraDuration { get; private set; }
    public bool ChecksAlignment { get; private set; }
    public bool LaysStickers { get; private set; }

    /// <summary>The outlined bricks. A brick that flies in is outlined when it has landed.</summary>
    public IReadOnlyList<SceneBrick> Outlined { get; private set; } = [];

    public IEnumerable<SceneBrick> Seen(SceneBrickVisibility visibility) =>
        Context.TimelineData.SceneBricksList.Where(brick => brick.Visibility == visibility);

    /// <summary>Reports the end of all pending animations; twice each, as the parts panel does.</summary>
    public void AnswerAll()
    {
        while (waiting.Count > 0)
        {
            var answer = waiting[0];
            waiting.RemoveAt(0);
            answer();
            answer();
        }
    }

    private object? Visualize(string name, object?[] arguments)
    {
        switch (name, arguments)
        {
            case (nameof(IStepVisualizerControl.ShowBricks), [IEnumerable<SceneBrick> bricks, ..]):
                Set(bricks, SceneBrickVisibility.Visible); break;
            case (nameof(IStepVisualizerControl.GhostBricks), [IEnumerable<SceneBrick> bricks, ..]):
                Set(bricks, SceneBrickVisibility.Ghosted); break;
            case (nameof(IStepVisualizerControl.HideBricks) or nameof(IStepVisualizerControl.HideGhostBricks),
                [IEnumerable<SceneBrick> bricks, ..]):
                Set(bricks, SceneBrickVisibility.Hidden); break;
            case (nameof(IStepVisualizerControl.HideBricks), _):
                Set(Context.TimelineData.SceneBricksList, SceneBrickVisibility.Hidden); break;
            case (nameof(IStepVisualizerControl.BeginHighRefreshRateClip), _): QuickPictures++; break;
            case (nameof(IStepVisualizerControl.EndHighRefreshRateClip), _): QuickPictures--; break;
            case (nameof(IStepVisualizerControl.GetCameraDistance), _): return CameraDistance;
            case (nameof(IStepVisualizerControl.ApplyOutline), [IEnumerable<SceneBrick> single, IEnumerable<SceneBrick> grouped, ..]):
                Outlined = [.. single, .. grouped]; break;
            case (nameof(IStepVisualizerControl.ToggleStickerAnimations), [_, bool animate, ..]): LaysStickers = animate; break;
            case (nameof(IInputLockable.EnableInput) or nameof(IInputLockable.DisableInput), _): return Touch("model", name, arguments);
            case (nameof(IStepVisualizerControl.MoveCamera) or nameof(IStepVisualizerControl.FocusCamera), _):
                Changes++;
                if (arguments.OfType<float>().First() is > 0 and var duration) CameraDuration = duration;
                break;
            case (nameof(IStepVisualizerControl.ShowAlignmentValidation) or nameof(IStepVisualizerControl.HideAlignmentValidation), _):
                ChecksAlignment = name[0] == 'S'; break;
        }
        return AnswerLater(arguments, takesTime: !arguments.Contains(0f));
    }

    private void Set(IEnumerable<SceneBrick> bricks, SceneBrickVisibility visibility)
    {
        Changes++;
        VisibilityManager.SetVisibility(bricks, visibility);
    }

    private object? Touch(string what, string name, object?[] arguments)
    {
        if (name == nameof(IInputLockable.DisableInput)) Locked.Add(what);
        else if (name == nameof(IInputLockable.EnableInput)) Locked.Remove(what);
        return AnswerLater(arguments, takesTime: true);
    }

    private object? Lock(string name)
    {
        if (name == nameof(IInputLocker.Lock)) Locked.UnionWith(["model", "bar", "panel"]);
        else Locked.Clear();
        return null;
    }

    private object? AnswerLater(object?[] arguments, bool takesTime)
    {
        if (arguments.OfType<Action>().LastOrDefault() is not { } answer) return null;
        if (!takesTime || Answers == Answers.AtOnce) answer();
        else if (Answers == Answers.Late) waiting.Add(answer);
        return null;
    }
}
