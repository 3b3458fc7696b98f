using System.Collections;
using App;
using App.UI.Navigation;
using App.Videos;
using Engine.Injection;
using Engine.Objects;
using Engine.Time;

namespace Benchmarks.App;

/// <summary>How many pictures of the first film are lost while it fills the screen, also where it begins again.</summary>
internal sealed class FilmPlaying : IBenchmark
{
    private readonly List<long> shown = [];
    private long length;

    public void Run()
    {
        foreach (var density in (int[])[1, 2])
        {
            shown.Clear();
            WholeProgram.Play(new() { Density = density }, _ => Watch());
            var lost = shown.Zip(shown.Skip(1), (one, next) => (next - one + length) % length - 1).Sum();
            var result = $"  {lost} of {shown.Count + lost} pictures are lost with {density * density} pixels per point";
            if (density == 1) Limits.Check(lost == 0, result + " (none)");
            else Console.WriteLine(result);
        }
    }

    private IEnumerator Watch()
    {
        yield return Wait.Until(() => Scenes.IsLoaded("EntryScene"));
        yield return Wait.Until(() => Scenes.FindAny<NavigationView>() is { LoadingComplete: true });
        yield return Wait.RealSeconds(1);
        Services.Current!.Get<INavigationController>().RequestChangeScreen(UiScreenType.VideoContent,
            new ScreenParameterVideoPlayer(isLocalVideo: true, "intro", UiScreenType.FieldUi) { IsIntroVideo = true });
        yield return Wait.While(Services.Current.Get<INavigationModel>().IsInTransition);
        var player = Scenes.FindAny<NavigationScreenVideoPlayer>()!.Video.VideoPlayer;
        yield return Wait.Until(() => player.IsPrepared);
        length = player.FrameCount;
        player.FrameShown += _ =>
        {
            shown.Add(player.Frame);
            player.ReportsFrames = true; // the page asks for one picture only
        };
        player.ReportsFrames = true;
        yield return Wait.RealSeconds(player.Length + 1);
        Loop.Quit();
    }
}
