using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using Foundation.Events;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Model;

namespace ProductGlue;

// Switches between paths: a path that ends in a choice is followed by the chosen one, and the builder can go back from there.
public sealed partial class QelExperience
{
    private const int PictureWidth = 580, PictureHeight = 1120;

    private readonly Stack<(SubModelInfo Model, PathData Path)> pathsBefore = [];
    private (SubModelInfo Model, PathData Path) current;
    private readonly List<BuildingInstructionInfo> waysOn = [];
    private bool isOpening = true;

    private void GoOnWith(string choice)
    {
        if (ChoiceFactory.Find(set!.SkuInfo, current.Model, choice) is not { } chosen)
        {
            Open(_ => throw Unknown($"way on called {choice}"));
            return;
        }
        diary?.Hear(new PathCompleteEventArgument());
        pathsBefore.Push(current);
        Change(chosen);
    }

    /// <summary>Replaces the open path at the end of the frame, when none of its agents is in the middle of a call.</summary>
    private void Change((SubModelInfo Model, PathData Path) next)
    {
        var loaded = new SubscribableProgress<float>();
        LoadingScreen.ShowLoading(loaded);
        Open(async token =>
        {
            await Frames.End();
            token.ThrowIfCancellationRequested();
            CloseView();
            await OpenPath(await LoadedPath.Load(BiLoadManager, set!, next.Model, next.Path, loaded, token), token);
        });
    }

    /// <summary>
    /// Loads the pictures for the choice after the path. If the story has none, the models are loaded and pictures are taken of
    /// them.
    /// </summary>
    private async Task<ChoiceImplementation?> LoadChoices(SubModelInfo subModel, TimelineSelectionFlags path, CancellationToken token)
    {
        var choices = ChoiceFactory.Create(set!, subModel, path, waysOn, TakePicture);
        if (choices?.UpcomingChoices is not FallbackChoiceData { Ways: var ways }) return choices;
        foreach (var way in ways)
        {
            var loaded = await set!.GetSubBuildLoader(subModel).LoadSubBuild(way.RootSubBuild.Name ?? "", null, token);
            if (TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(subModel, loaded)) is not { } shown)
                continue;
            VisibilityManager.SetVisibility(shown.TimelineData.SceneBricksList, SceneBrickVisibility.Hidden);
            waysOn.Add(new() { BuildingInstruction = way, SubBuildAssetsAccessor = loaded, TimelineContexts = { shown } });
        }
        return choices;
    }

    private void ForgetChoices()
    {
        foreach (var way in waysOn) way.Cleanup();
        waysOn.Clear();
    }

    private static Texture TakePicture(TimelineContext context, ViewInfo view)
    {
        var settings = SnapshotSettings.Default with
        {
            OverrideTextureSize = (PictureWidth, PictureHeight),
            ClearBackground = true,
            OverrideExplosionMask = ExplosionMask.NoArrows,
        };
        using var picture = new ImageService(Scenes.FindAny<PlatformMainCamera>()!, context.ExplosionsManager).GetViewInfoSnapshot(view,
            null, settings);
        return picture.ToTexture();
    }
}
