/*
 * Loads packaged sets and walks through their steps in a fixed pattern, in one test with a
 * simulated view in each answering mode and in the other with the real view. GoEverywhere drives a
 * Walk over a Stage forwards, backwards and by jumps. The class is also the mediator for the real
 * view, and Notify passes requests for controls to the factory.
 */
using Engine.Layout;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Loading;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Tests.Agents;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Timeline;
using ModelToolkit.Providers;
using ModelToolkit.Shaders;

namespace InstructionsPlatform.Tests.StepChanges;

/// <summary>Builds the packaged sets from the first to the last step and back, with views that answer at once, late or never.</summary>
public sealed class EveryWayTests : LoadingTest, IMediator
{
    private readonly AgentFactory factory = new(new(new(), new(), new SilentTexts()), new());

    [Theory]
    [MemberData(nameof(Sets))]
    public void Each_step_stands_as_its_view_says_whichever_way_one_has_come(string id)
    {
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var set = Await(Load(manager, id));
        // The modular path is tried for each sub-model besides its listed paths.
        foreach (var subModel in set.SkuInfo.SubModels)
            foreach (var name in subModel.Paths.Select(path => path.Name).Append(SubBuildLoader.MODULAR_PATH_NAME))
            {
                var path = Await(set.GetSubBuildLoader(subModel).LoadSubBuild(name, null, default));
                var context = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(subModel, path))!;
                // The runs share one context, each with a fresh stage and walk, so Cleanup must
                // wait until the last walk has left.
                foreach (var answers in Enum.GetValues<Answers>()) GoEverywhere(new(new(context, answers)));
                context.Cleanup();
            }
    }

    /// <summary>Uses the real view of the model. Its fades and flights are cut short when the builder goes on before their end.</summary>
    [Theory]
    [InlineData("81301")]
    [InlineData("81302")]
    [InlineData("81303")]
    public void The_real_view_of_the_model_is_never_left_between_two_steps(string id)
    {
        BrickShaders.Install();
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (set, path) = Await(LoadSet(manager, id));
        var context = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path))!;
        using var view = new ControlFactory(this, this)
            .Create<IStepVisualizerControl, CreateStepVisualizerOptions>(new(null, ScreenRefreshRate.Full), new(),
                Canvas.New("Experience").Rect);
        view.Setup(context.TimelineData.SceneBricksList);
        // The real view replaces only the step visualizer; the other controls stay simulated and
        // answer at once.
        GoEverywhere(new(new(context, Answers.AtOnce, view)));
        context.Cleanup();
    }

    void IMediator.Notify(EventArgument argument)
    {
        // Only requests for a control are answered; other notifications are dropped.
        if (argument is CreateControlEventArgument request) factory.Create(request);
    }

    private static void GoEverywhere(Walk walk)
    {
        walk.JumpTo(0, isInstant: false);
        for (var step = 1; step < walk.StepCount; step++) walk.Next();
        for (var step = 1; step < walk.StepCount; step++) walk.Back();
        // With 10 steps this jumps to 5, 1 and 9 with animation and to 2 instantly. Step 9 is the
        // last, so the Next after it asks for a step beyond the end.
        foreach (var step in new[] { walk.StepCount / 2, 1, walk.StepCount - 1, 2 })
        {
            walk.JumpTo(step, isInstant: step % 2 == 0);
            walk.Next();
        }
        walk.Leave();
    }

    private static async Task<SkuAssetAccessor> Load(BiLoadManager manager, string id) =>
        await (await manager.GetSkuLoader(new(id), default)).Load(null, default);
}
