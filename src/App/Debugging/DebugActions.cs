using App.Data;
using App.Instructions;
using App.Play;
using App.Sets;
using App.Sets.Links;
using App.UI.Navigation;
using Engine.Controls;
using Engine.Layout;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;
using Foundation.Logging.Appenders;
using static App.Configuration.DebugStateUtility;

namespace App.Debugging;

/// <summary>Buttons of the developers' menu that do something at once.</summary>
public sealed class DebugActions : Component
{
    private static readonly (DebugActionType Type, string Name)[] actions =
    [
        (DebugActionType.CLEAR_USER_DATA, "Clear user data"), (DebugActionType.CLEAR_ONLINE_USER_DATA, "Clear online data"),
        (DebugActionType.CLEAR_LOG, "Clear log"), (DebugActionType.THROW_EXCEPTION, "Throw exception"),
        (DebugActionType.TRIGGER_DEEP_LINK, "Follow link"), (DebugActionType.OPEN_ZORV, "Open instructions"),
    ];

    private INavigationController navigationController = null!;
    private ContentIndex contents = null!;
    private ProgressFiles files = null!;
    private IGameModel gameModel = null!;
    private IDeepLinkingManager deepLinks = null!;
    private UrlParser links = null!;

    [field: Designed] public DebugMenu Menu { get; set; } = null!;

    private MoskContentData FirstSet =>
        contents.All.Values.First(static set => set.ContentType == ContentType.Expansion);

    public void InjectDependencies(INavigationController navigationController, ContentIndex contents, ProgressFiles files,
        IGameModel gameModel, IDeepLinkingManager deepLinks, UrlParser links)
    {
        this.navigationController = navigationController;
        (this.contents, this.files) = (contents, files);
        this.gameModel = gameModel;
        this.deepLinks = deepLinks;
        this.links = links;
    }

    protected override void Created()
    {
        var grid = Object.Put<Grid>("Actions", static grid =>
        {
            grid.Cell = new(182, 36);
            grid.Spacing = new(6, 6);
            grid.Columns = 2;
        }).Object;
        foreach (var (type, name) in actions) grid.PutSmallButton($"{type}", name).Clicked += () => Execute(type);
    }

    private void Execute(DebugActionType type)
    {
        switch (type)
        {
            case DebugActionType.CLEAR_USER_DATA:
                files.Reset();
                NavigationEventBus.OnResetProgress.Publish();
                break;
            case DebugActionType.CLEAR_ONLINE_USER_DATA:
                gameModel.ResetProgress().Unawaited();
                break;
            case DebugActionType.CLEAR_LOG:
                LogManager.GetAppender<RuntimeLogViewAppender>()?.ClearLog();
                LogManager.GetAppender<InAppLogAppender>()?.ClearLog();
                Menu.Console.ClearLog();
                break;
            case DebugActionType.THROW_EXCEPTION:
                throw new InvalidOperationException("Thrown by the developers' menu.");
            case DebugActionType.TRIGGER_DEEP_LINK:
                Menu.ShowUI(false);
                deepLinks.ActivateDebugDeepLink(
                    Host.Link.Length > 0 ? Host.Link : links.MakeUrl(FirstSet.ContentIdentifier, UrlContentType.BuildingInstructions));
                break;
            case DebugActionType.OPEN_ZORV:
                Menu.ShowUI(false);
                OpenInstructions();
                break;
        }
    }

    private void OpenInstructions()
    {
        var exercise = FirstSet.TrainingData.Lessons.SelectMany(static lesson => lesson.Exercises)
            .First(static exercise => exercise.ExerciseType == ExerciseType.BuildingInstruction);
        var (set, model, path) = ZorvAddress.Parse(exercise.ExerciseAddress);
        navigationController.RequestChangeScreen(UiScreenType.Zorv,
            new ZORVParameters(set, model, path, bagDisabled: false, UiScreenType.FieldUi, UiScreenType.FieldUi, null));
    }
}
