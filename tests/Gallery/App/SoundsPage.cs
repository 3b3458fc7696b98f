/*
 * Lets a listener set off the app's sounds by hand. Build makes one AudioView and hands it to four
 * sound classes, which are initialized before the page publishes an event. It then looks through
 * the public fields of FeedbackEventBus and puts a button in the grid for each event that it can
 * publish. Buttons and states only publish on this static bus, while the label at the top reads
 * from the view what is playing.
 */
using System.Numerics;
using App.Audio;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Media;
using Engine.Objects;
using Foundation.Events;

namespace Gallery.App;

/// <summary>A button for each of the app's sound events, and the names of the sounds that are playing.</summary>
public sealed class SoundsPage : GalleryPage
{
    private const int Space = 12;

    public override string Title => "Every sound and mood";
    public override double BestAfter => 1.5;

    public override IEnumerable<PageState> States =>
    [
        new("Home field", FeedbackEventBus.EnterMySets.Publish), new("Play centre", FeedbackEventBus.EnterPlayCenter.Publish),
        new("Community", FeedbackEventBus.EnterCommunity.Publish), new("Intro", FeedbackEventBus.IntroScreenOpen.Publish),
        new("Default", () => Mood(FeedbackEventBus.MusicChangeToDefault, FeedbackEventBus.AmbienceChangeToDefault)),
        new("Low", () => Mood(FeedbackEventBus.MusicChangeToLow, FeedbackEventBus.AmbienceChangeToLow)),
        new("Off", () => Mood(FeedbackEventBus.MusicChangeToOff, FeedbackEventBus.AmbienceChangeToOff)),
    ];

    public override void Build(SceneObject root)
    {
        var ground = root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var view = Templates.Copy<AudioView>();
        foreach (var sounds in (FeedbackSounds[])[new UIAudio(view, new()), new HubAudio(view, new()),
            new SceneTransitionAudio(view, new()), new AmbienceAndMusicAudio(view, new())])
            ground.Own(sounds).Initialize();

        var scroll = root.PutScrollView("Page");
        scroll.Rect.Fill();
        var page = scroll.Content!.Get<Column>()!;
        (page.Padding, page.Spacing) = (2 * Space, Space);
        page.Object.PutLabel("Heard", "", 18).Object.Add<Heard>(heard => heard.View = view);
        // One column for every 240 units of width; the cells share what the page's padding and the
        // gaps leave over. A width of 1200 gives 5 columns of (1200 - 48 - 48) / 5 = 220.8.
        var columns = (int)(root.Rect.Width / 240);
        var grid = page.Object.Put<Grid>("Events", grid => (grid.Columns, grid.Spacing, grid.Cell) =
            (columns, new(Space), new((root.Rect.Width - 4 * Space - (columns - 1) * Space) / columns, 36)));
        // GetValue(null) reads static fields, so the bus's public fields have to be static. Events
        // that carry a value are published with its default, and a field of another type gets no
        // button.
        foreach (var happening in typeof(FeedbackEventBus).GetFields())
        {
            Action? publish = happening.GetValue(null) switch
            {
                Event plain => plain.Publish,
                Event<Vector3> placed => () => placed.Publish(default),
                Event<MoskScene> change => () => change.Publish(default),
                _ => null,
            };
            if (publish is not null) SidePanel.PutButton(grid.Object, happening.Name, publish);
        }
        // Comes last, when the sound classes are initialized and the label is in place to show
        // what this starts.
        FeedbackEventBus.EnterMySets.Publish();
    }

    private static void Mood(Event music, Event ambience)
    {
        music.Publish();
        ambience.Publish();
    }

    private sealed class Heard : Component
    {
        public AudioView View { get; set; } = null!;

        /// <summary>
        /// Reads the sources anew in each frame, so the text follows sounds that end by themselves.
        /// A source without a group shows no volume.
        /// </summary>
        protected override void EachFrame() => Get<Label>()!.Text = "Heard: " + string.Join(", ", View.Object.AllBelow<SoundSource>()
            .Where(source => source.IsPlaying).Select(source => $"{source.Sound} {source.Group?.Volume:P0}"));
    }
}
