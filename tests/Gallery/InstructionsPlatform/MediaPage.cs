/*
 * Stacks the controls for films, pictures and overlays on one page, and switches between them by
 * hiding the others before showing one. Build prepares the services and the factory, stores a
 * picture in the disk cache and then creates the controls, whose requests come back through
 * Notify. The film is made on the spot with ffmpeg from the same picture and kept in the cache
 * folder.
 */
using System.Diagnostics;
using DesignSystem.Buttons;
using Engine.Objects;
using Engine.Storage;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Media;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Services;
using InstructionsPlatform.Sets;
using ModelToolkit.Ostrel;
using ModelToolkit.Storage;

namespace Gallery.InstructionsPlatform;

/// <summary>Films and pictures between the steps, with their overlays.</summary>
public sealed class MediaPage : GalleryPage, IMediator
{
    /// <summary>
    /// Key of the picture in the disk cache; the image control, the film's cover and the popup
    /// buttons all refer to it by this name.
    /// </summary>
    private const string Picture = "story.png";

    private AgentFactory factory = null!;
    private IVideoPlayerControl video = null!;
    private IImagePlayerControl image = null!;
    private IAugmentationsControl augmentations = null!;

    public override string Title => "A film or a picture between the steps";
    public override double BestAfter => 2;

    /// <summary>
    /// The film that cannot be had uses a reserved domain that never resolves, so its failure does
    /// not depend on any server.
    /// </summary>
    public override IEnumerable<PageState> States =>
    [
        new("Film", () => Play(Film())),
        new("Film, paused", () => Play(Film(), autoPlay: false)),
        new("Film that cannot be had", () => Play("https://films.invalid/film.webm")),
        new("Picture", ShowPicture),
        new("Headline and buttons", () =>
        {
            ShowPicture();
            // Must follow ShowPicture, which hides the augmentations.
            augmentations.Show(Around);
        }),
        new("Card", () =>
        {
            ShowPicture();
            augmentations.Show(Around);
            // Opens the card by clicking the left trigger button, which is searched for among
            // inactive objects too and must exist, since First throws otherwise.
            Scenes.FindAny<AugmentationsPresentation>()!.Object.AllBelow<ConfigurableButton>(Inactive.Include)
                .First(static button => button.Object.Name == "Left").Click();
        }),
    ];

    /// <summary>
    /// Builds new data at each use: a headline with a subtitle, and a popup with two buttons and a
    /// legal line.
    /// </summary>
    private static StoryItemAugmentationData[] Around =>
    [
        new StoryItemAugmentationHeadline { Text = new() { Text = "The snow cabin" }, Subtitle = new() { Text = "Who lives up there?" } },
        new StoryItemAugmentationPopup
        {
            BrickSeperatorButton = Button("Taking bricks apart"),
            LeftTriggerButton = Button("Snow in the mountains"),
            LegalSubtitle = new() { Text = "Drawn for this set" },
        },
    ];

    public override void Build(SceneObject root)
    {
        var services = new DependencyContainer();
        services.Bind<IAudioManager>(new AudioManager());
        services.Bind<IZorvOstrelService>(new ZorvOstrelService(15, new NoContentKeys()));
        // Takes the services bound above and has to be ready before the first control is created,
        // because Notify passes creation requests on to it.
        factory = new(new(new(), new(), new PlovoLocalizationService()), services);
        // Stored before anything is shown, so that the name can be resolved from the cache.
        DataDiskCache.Instance.SaveTexture(Picture, File.ReadAllBytes(Path.Combine(Folders.Packaged, "sets", "81202", "81202_story.png")));
        var children = new ControlFactory(this, this);
        image = children.Create<IImagePlayerControl>(new() { Insert = SortOrderArgument.InsertType.Top }, root.Rect);
        video = children.Create<IVideoPlayerControl, CreateVideoPlayerOptions>(new(null),
            new() { Insert = SortOrderArgument.InsertType.Top }, root.Rect);
        augmentations = children.Create<IAugmentationsControl>(new() { Insert = SortOrderArgument.InsertType.Top }, root.Rect);
        var bar = children.Create<IStepNavigationControl, CreateStepNavigationOptions>(new(CanSlideForward: true,
            ProgressVisuals.ProgressSlider), new() { Insert = SortOrderArgument.InsertType.Top }, root.Rect);
        // Only the buttons of the navigation bar are wanted here, not its slider.
        bar.SetSliderVisibility(false);
        var top = children.Create<ITopPanelControl>(new() { Insert = SortOrderArgument.InsertType.Top }, root.Rect);
        top.SetButtons(new TopPanelButtonData { Id = "close", Options = ButtonVariants.CloseButton });
        video.SetSubtitlesVisible(true);
        Play(Film());
    }

    public void Notify(EventArgument argument)
    {
        if (argument is CreateControlEventArgument request) factory.Create(request);
    }

    private static StoryItemPopupButton Button(string text) =>
        new() { Headline = new() { Text = text }, BackgroundImageReference = new() { Url = Picture } };

    /// <summary>
    /// Film and overlays go away first, so this also serves as the clean start for the states that
    /// add augmentations.
    /// </summary>
    private void ShowPicture()
    {
        video.Hide();
        augmentations.Hide();
        image.Show(new(Picture));
    }

    /// <summary>
    /// The counterpart of ShowPicture: hides picture and overlays, then shows the film with the
    /// story's picture as its cover.
    /// </summary>
    private void Play(string path, bool autoPlay = true)
    {
        image.Hide();
        augmentations.Hide();
        video.Show(new() { ContentPath = path, CoverUrl = Picture, InStep = true, AutoPlay = autoPlay });
    }

    /// <summary>Creates a film of the story's picture, with a tone and subtitles, and returns its path.</summary>
    private static string Film()
    {
        var (path, words) = (Path.Combine(Folders.Cache, "story.mkv"), Path.Combine(Folders.Cache, "story.srt"));
        // An existing film is reused as it is. After a change to the subtitles or the arguments
        // below, the old file must be deleted for the change to show.
        if (File.Exists(path)) return path;
        File.WriteAllText(words, "1\n00:00:00,000 --> 00:00:07,000\nSnow has fallen all night.\n");
        // The inputs are the looped picture, a sine tone and the subtitles, mapped in that order.
        // Picture and tone both last 8 seconds, and the subtitle ends after 7. The scale of 640:-2
        // keeps the proportions and rounds the height to an even number, which this pixel format
        // needs.
        using var maker = Process.Start("ffmpeg",
        [
            "-v", "error", "-loop", "1", "-framerate", "15", "-t", "8", "-i",
            Path.Combine(Folders.Packaged, "sets", "81202", "81202_story.png"), "-f", "lavfi", "-i", "sine=330:duration=8", "-i", words,
            "-map", "0", "-map", "1", "-map", "2", "-vf", "scale=640:-2,format=yuvj420p", "-c:v", "mjpeg", "-q:v", "3", "-c:a", "libvorbis",
            "-c:s", "srt", "-metadata:s:s:0", "language=eng", path,
        ]);
        // Blocks until ffmpeg is done, so the path is not handed out while the film is still being
        // written.
        maker.WaitForExit();
        return path;
    }
}
