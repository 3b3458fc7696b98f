using Engine.Time;
using Foundation.Events;
using InstructionsPlatform.Sets;
using InstructionsPlatform.TimelineView;

namespace ProductGlue;

// Where a path ends in a choice, the visit goes on with the path that is chosen, and comes back from there.
public sealed partial class QelExperience
{
    private readonly Stack<(SubModelInfo Model, PathData Path)> pathsBefore = [];
    private (SubModelInfo Model, PathData Path) current;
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

    /// <summary>Takes the place of the path that stands, as soon as nobody there is in the middle of something.</summary>
    private void Change((SubModelInfo Model, PathData Path) next)
    {
        var loaded = new SubscribableProgress<float>();
        LoadingScreen.ShowLoading(loaded);
        Open(async token =>
        {
            await Frames.End();
            token.ThrowIfCancellationRequested();
            CloseView();
            await LoadPath(next, loaded, token);
        });
    }
}
