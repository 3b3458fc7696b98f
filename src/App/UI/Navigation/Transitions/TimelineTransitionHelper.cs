using App.UI.TweenTracks;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Foundation.Logging;

namespace App.UI.Navigation.Transitions;

/// <summary>The object that a timeline's track with the given name animates.</summary>
public sealed class TimelineBindingTarget : Component
{
    [field: Designed] public string BindingTrackId { get; set; } = "";
    [field: Designed] public Component? ComponentToBind { get; set; }
}

/// <summary>Plays timelines on its screen. Their tracks are bound to objects below the screen and to those that the app shares.</summary>
public sealed class TimelineTransitionHelper : Component
{
    /// <summary>The tracks that move and fade the whole screen.</summary>
    public const string Screen = "Screen", ScreenGroup = "ScreenGroup";

    private readonly IMoskLogger logger = new MoskLogger<TimelineTransitionHelper>();
    private readonly Dictionary<string, TimelineBindingTarget> bindingDictionary = [];
    private TimelineGlobalBindingContainer globalBindingContainer = null!;
    private TrackPlayer timelinePlayer = null!;

    public void InjectDependencies(TimelineGlobalBindingContainer globalBindingContainer) =>
        this.globalBindingContainer = globalBindingContainer;

    public void SetUpAndPlay(Timeline timeline, Action<TrackPlayer> completed)
    {
        SetUp(timeline);
        timelinePlayer.Stopped += completed;
        timelinePlayer.Play();
    }

    public void SetUp(Timeline timeline)
    {
        timelinePlayer.Timeline = timeline;
        foreach (var track in timeline.Tracks)
        {
            if (!bindingDictionary.TryGetValue(track.Name, out var target) && !globalBindingContainer.TryGetValue(track.Name, out target))
                logger.Warning($"Binding target missing for: {track.Name}");
            timelinePlayer.Bind(track.Name, target?.ComponentToBind);
        }
    }

    public void CleanUp() => timelinePlayer.Timeline = null;

    /// <summary>Prepares a screen for timelines, which can then move and fade it as a whole.</summary>
    public static void AddTo(SceneObject screen)
    {
        Bind(Screen, screen.GetOrAdd<TransformControlTarget>());
        Bind(ScreenGroup, screen.GetOrAdd<UiGroup>());
        screen.Add<TimelineTransitionHelper>();

        void Bind(string track, Component component) => screen.Add<TimelineBindingTarget>(target =>
        {
            target.BindingTrackId = track;
            target.ComponentToBind = component;
        });
    }

    protected override void Created()
    {
        timelinePlayer = Object.GetOrAdd<TrackPlayer>();
        foreach (var target in Object.AllBelow<TimelineBindingTarget>(Inactive.Include))
            if (!bindingDictionary.TryAdd(target.BindingTrackId, target))
                logger.Warning($"Key {target.BindingTrackId} already exists in dictionary!");
    }
}
