using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Moments.Swap;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView.Fingers;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.TimelineView;
using ProductGlue.Progress;

namespace ProductGlue;

// Steps and whole paths with several variants open in the variant that the builder chose last.
public sealed partial class QelExperience
{
    private Action<string>? buildModel;

    private IReadOnlyDictionary<string, string> ChosenWays => progress!.DataModel.chosenWays ?? [];

    private void OpenAsChosen(QELTimelineOptions options, PathProgressSettings record)
    {
        var steps = options.TimelineContext.TimelineData.Steps;
        foreach (var step in steps)
            if (ChosenWays.GetValueOrDefault(step.Id ?? "") is { } chosen
                && step.ExtraViews.Find(view => view.PersistentId == chosen) is { } view) step.CurrentView = view;
        if (steps.Exists(SwapConstants.IsSwapConfigStep)) ChooseModel(options, record);
        else OpenSteps(options);
    }

    private void OpenSteps(QELTimelineOptions options)
    {
        timelineView = ControlFactory.Create<IBaseTimelineViewControl, QELTimelineOptions>(options,
            new() { Insert = SortOrderArgument.InsertType.Bottom }, ExperienceNaturalScaleRootCanvas);
        if (!settings.IsForDevelopers) return;
        tools = new(ControlFactory, ExperienceNaturalScaleRootCanvas, timelineView);
        tools.Describe(options, set!.AssetProvider);
    }

    /// <summary>
    /// Selects the model for sets whose bricks make several models. The builder continues at the stored step only in the model
    /// chosen last.
    /// </summary>
    private void ChooseModel(QELTimelineOptions options, PathProgressSettings record)
    {
        var last = ChosenWays.GetValueOrDefault(record.pathName);
        var selector = ControlFactory.Create<ISwapSelectorControl, CreateSwapSelectorOptions>(
            new(options.TimelineContext, theme) { SelectedConfigurationName = last },
            new() { Insert = SortOrderArgument.InsertType.Bottom }, ExperienceNaturalScaleRootCanvas);
        buildModel = name =>
        {
            buildModel = null;
            ControlFactory.RemoveChild(selector);
            selector.Dispose();
            CatchSecondTap();
            progress!.SaveChosenWay(record.pathName, name);
            OpenSteps(options with
            {
                TimelineSelectionFlags = options.TimelineSelectionFlags with { Type = TimelineType.Swap, SwapConfigurationName = name },
                StartingStepIndex = name == last && !record.IsCompleted() ? record.savedStepIndex : 0,
            });
        };
    }

    /// <summary>
    /// Catches the second tap of a double tap on the start button. The button for the next step appears in the same place, so
    /// the first step would be skipped.
    /// </summary>
    private static void CatchSecondTap()
    {
        var cover = Canvas.New("SecondTap", NaturalScaleCanvasOrder + 1);
        cover.Object.Put<Shape>("Cover", static cover => cover.Tint = Color.Clear).Rect.Fill();
        Tween.Later(GestureStateMachine.DoubleTapDuration, cover.Object.Destroy).On(cover);
    }

    private void KeepWay(ViewInfo view)
    {
        if (view.PersistentId is { } chosen && timeline?.TimelineData.Steps.Find(step => step.CurrentView == view) is { Id: { } step })
            progress?.SaveChosenWay(step, chosen);
    }
}
