/*
 * Shows the selector for models made of the same bricks and lets the page's states click through
 * it. Build sets up the services and the factory, then starts Load, which fetches the timeline and
 * creates the selector. Requests for controls arrive in Notify and go to the factory, so it must
 * exist before Load runs.
 */
using Engine.Controls;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Moments.Swap;
using InstructionsPlatform.Services;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Timeline;
using RenderingCore;
using RenderingCore.Cameras;

namespace Gallery.InstructionsPlatform;

/// <summary>A choice between models that are built from the same bricks.</summary>
public sealed class SwapPage : GalleryPage, IMediator
{
    private AgentFactory factory = null!;
    private TimelineContext? timeline;
    private SceneObject root = null!;

    public override string Title => "Choose what is made of the bricks";
    public override double BestAfter => 3;

    /// <summary>
    /// The first three states click controls that are there only once Load has created the
    /// selector. The last one puts its own animation below root, enlarged eight times, and needs no
    /// selector.
    /// </summary>
    public override IEnumerable<PageState> States =>
    [
        new("The first", () => Press(0)),
        new("The second", () => Press(1)),
        new("Once more", () => root.FindBelow<SwapSelectorPresentation>()!.Object.Child("Background")!.Get<Button>()!.Click()),
        new("Waiting", () => ClassicSwapAnimation.Make(root).Place.LocalScale = new(8)),
    ];

    public override void Build(SceneObject root)
    {
        (this.root, timeline) = (root, null);
        var services = new DependencyContainer();
        services.Bind<IAudioManager>(new AudioManager());
        factory = new(new(new(), new(), new PlovoLocalizationService()), services);
        _ = Load();
    }

    public void Notify(EventArgument argument)
    {
        if (argument is CreateControlEventArgument request) factory.Create(request);
    }

    private async Task Load()
    {
        timeline = await SetTimeline.Load("81304", path: "Duck or Boat");
        new ControlFactory(this, this).Create<ISwapSelectorControl, CreateSwapSelectorOptions>(
            new(timeline, FranchiseData.FromResources("Fennix")), new() { Insert = SortOrderArgument.InsertType.Bottom }, root.Rect);
        Pipeline.Current = Scenes.FindAny<ZRPCamera>()!.Own(new ZekoRenderPipelineAsset().CreatePipeline());
    }

    /// <summary>
    /// Takes the item by its place among those found below root, counted from 0, so a missing item
    /// throws.
    /// </summary>
    private void Press(int item) => root.AllBelow<SwapCarrouselItem>()[item].Get<Button>()!.Click();
}
