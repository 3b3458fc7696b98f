using System.Collections;
using App;
using App.Creations.Overviews;
using App.Creations.Tiles;
using App.Data;
using App.Toys.Levels;
using App.UI.Navigation;
using Engine.Injection;
using Engine.Objects;
using Engine.Time;
using SkiaSharp;

namespace Benchmarks.App;

/// <summary>How long the frames take in which a child's own creations open, in the whole program, drawn by software.</summary>
internal sealed class OwnCreations : IBenchmark
{
    private const double LongestFrame = 40;

    private readonly List<double> work = [];
    private double last;

    public void Run() => WholeProgram.Play("community", static (_, _) => { }, Count, Play());

    private void Count()
    {
        var now = MainThread.Seconds;
        work.Add((now - last) * 1000);
        last = now;
    }

    private IEnumerator Play()
    {
        yield return Wait.Until(() => Scenes.FindAny<NavigationView>() is { LoadingComplete: true });
        var (controller, model) = (Services.Current!.Get<INavigationController>(), Services.Current.Get<INavigationModel>());
        var data = Services.Current.Get<IDataManager>();
        yield return Wait.RealSeconds(1);
        controller.RequestChangeScreen(UiScreenType.Community);
        yield return Wait.RealSeconds(2);
        var page = Scenes.FindAny<NavigationScreenLocalUserCreationsOverview>(Inactive.Include)!;
        var events = ((GameEvent[])[GameEvent.ItemsCoinTag, GameEvent.EnemyCrab, GameEvent.ColorBlue])
            .Select(static kind => new LevelPlayGameEvent(kind, 5, timestamp: 1, CustomBlockSetting.NotSet));
        var level = new LevelPlayGameEventCollection(0, [new(figureModel: null, events)]);
        foreach (var count in (int[])[99, 400])
        {
            while (data.GetUserCreationCount() < count)
                data.SetUserCreationGameEventCollection(data.SaveNewUserCreationWithPhoto(new(Paint(480)), new(Paint(240))), level);
            yield return Wait.RealSeconds(1);
            foreach (var visit in (string[])["the first time", "again"])
            {
                work.Clear();
                controller.RequestChangeScreen(UiScreenType.LocalUserCreationOverview);
                yield return Wait.Until(() =>
                    page.Object.AllBelow<LocalUserCreationButton>().Exists(static tile => tile.Animator.ActiveInScene));
                yield return Wait.While(model.IsInTransition);
                yield return Wait.RealSeconds(0.5);
                Limits.Check(work.Max() <= LongestFrame,
                    $"  {count} photos, {visit}: the longest frame works {work.Max():0} ms (at most {LongestFrame}), all {work.Sum():0}");
                page.Return();
                yield return Wait.RealSeconds(2);
            }
        }
        Loop.Quit();
    }

    private static byte[] Paint(int size)
    {
        using var photo = new SKBitmap(size, size * 2 / 3);
        photo.Erase(SKColors.Orange);
        return photo.Encode(SKEncodedImageFormat.Jpeg, 90).ToArray();
    }
}
