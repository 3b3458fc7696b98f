/*
 * Offers sets, their models and their paths as buttons in one scrolling list, and starts the
 * building experience for the chosen path. Each level replaces the buttons of the one before
 * through Show. Load must finish before models or paths are listed, because both read the set
 * field. Open ends the visit before it starts another, and the page stays hidden from the moment
 * the visit's scene is loaded until its exit event.
 */
using App.Data;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using Gallery.InstructionsPlatform;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Sets;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ProductGlue;

namespace Gallery.ProductGlue;

/// <summary>Opens any path of any model of any set without the app's screens, with its saved progress.</summary>
public sealed class DemonstrationPage : GalleryPage
{
    private readonly ZorvOstrelService keys = new(15, new NoContentKeys());
    private SceneObject page = null!, list = null!;
    private SkuInfo? set;
    private QelZorvManager? visit;
    /// <summary>
    /// Read only when Open sets up a visit, so a switch in the list affects the next visit, not one
    /// already started.
    /// </summary>
    private bool isSoundOn = true;

    public override string Title => "Build anything: every set, model and path";
    public override IEnumerable<PageState> States =>
    [
        new("All sets", ShowSets),
        new("A set", () => ShowModels("81501").Unawaited()),
        new("Its paths", () => ShowPaths("81501").Unawaited()),
        new("A path", () => Open("81501", "model", "North Quay")),
    ];

    public override void Build(SceneObject root)
    {
        page = root;
        // The callback reads the visit field when it runs, so it asks the latest visit to exit, or
        // does nothing if no path was opened.
        root.Add<Shape>(static ground => ground.Tint = ColorLibrary.PaleBlue).Own(new Leaving(() => visit?.RequestExperienceExit()));
        var scroll = root.PutScrollView("Choices");
        scroll.Rect.Fill(40, 24, 40, 24);
        list = scroll.Content!;
        list.Get<Column>()!.Spacing = 8;
        ShowSets();
    }

    private void ShowSets() => Show([.. SetTimeline.Sets.Select(id => (id, (Action)(() => ShowModels(id).Unawaited())))]);

    private async Task ShowModels(string id)
    {
        await Load(id);
        Show(
        [
            ("<-", ShowSets),
            ("Clear the set's progress", () =>
            {
                // The list is built again after the deletion, because the progress numbers are
                // fixed in the button texts. Load returns at once here, since the set is the same.
                QelZorvManager.DeleteSkuProgress(id, BuildingProgress.UserId);
                ShowModels(id).Unawaited();
            }),
            ("Sound is " + (isSoundOn ? "ON" : "OFF"), () =>
            {
                isSoundOn = !isSoundOn;
                ShowModels(id).Unawaited();
            }),
            .. set!.SubModels.SelectMany(model => new (string, Action)[]
            {
                ($"Build {model.Name}", () => ShowPaths(model)),
                ($"Reset {model.Name}: {QelZorvManager.GetSubModelProgress(set, model.Name, BuildingProgress.UserId):0.00}", () =>
                {
                    QelZorvManager.DeleteSubModelProgress(set, model.Name, BuildingProgress.UserId);
                    ShowModels(id).Unawaited();
                }),
            }),
        ]);
    }

    private async Task ShowPaths(string id)
    {
        await Load(id);
        // Takes the first model, so the set must have at least one.
        ShowPaths(set!.SubModels[0]);
    }

    private void ShowPaths(SubModelInfo model) => Show(
        [("<-", () => ShowModels(set!.Id).Unawaited()),
            .. model.Paths.Select(path => (path.Name, (Action)(() => Open(set!.Id, model.Name, path.Name))))]);

    /// <summary>
    /// Keeps only the latest set, and loads nothing if that one is asked for again. The manager is
    /// disposed when the method ends, after the set's information has been taken from the result.
    /// </summary>
    private async Task Load(string id)
    {
        if (set?.Id == id) return;
        using var manager = new BiLoadManager(new(Args(id), new()), keys);
        set = (await (await manager.GetSkuLoader(new(id), default)).Load(null, default)).SkuInfo;
    }

    private void Open(string id, string model, string path)
    {
        visit?.RequestExperienceExit();
        visit = new(Args(id), new()
        {
            SubModel = model,
            Path = path,
            LoadScenesAdditively = true,
            EnableNPS = false,
            DisableBags = true,
        }, keys);
        // The sound settings are made between construction and start, so that they hold from the
        // beginning of the visit.
        visit.SettingsController.SetMusicStatus(isSoundOn);
        visit.SettingsController.SetSfxStatus(isSoundOn);
        visit.SettingsController.SetVideoAudioStatus(isSoundOn);
        // The model is drawn below all canvases, so the page must be hidden meanwhile.
        visit.ZORVSceneLoaded += () => page.Active = false;
        // Leaving the page also requests an exit, so this event can come when the page is already
        // gone and must not be touched.
        visit.ExperienceExitEndEvent += () =>
        {
            if (!page.IsGone) page.Active = true;
            return Task.CompletedTask;
        };
        visit.StartExperienceAsync().Unawaited();
    }

    private void Show(IReadOnlyList<(string Text, Action Click)> choices)
    {
        // Goes through a copy, because destroying a child changes the list of children. The button
        // just clicked can be among them.
        foreach (var old in list.Children.ToArray()) old.Destroy();
        foreach (var (text, click) in choices) SidePanel.PutButton(list, text, click);
    }

    /// <summary>
    /// Used both for reading a set's information and for the visit, so the two load from the same
    /// place.
    /// </summary>
    private static LoadArgs Args(string id) => new()
    {
        SkuId = id,
        ConfigLoadMethod = LoadMethod.STREAMING_ASSETS,
        ModelLoadMethod = LoadMethod.STREAMING_ASSETS,
        ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
    };
}
