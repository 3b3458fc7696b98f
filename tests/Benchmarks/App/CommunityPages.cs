using System.Collections;
using System.Runtime.InteropServices;
using App;
using App.Creations.Community;
using App.Creations.Overviews;
using App.Creations.Scrolling;
using App.Creations.Tiles;
using App.Data;
using App.UI.Navigation;
using Engine.Controls;
using Engine.Injection;
using Engine.Objects;
using Engine.Time;
using Newtonsoft.Json.Linq;

namespace Benchmarks.App;

/// <summary>How fast the community's page opens and how smoothly 500 favourites scroll, in the whole program, drawn by software.</summary>
internal sealed class CommunityPages : IBenchmark
{
    private const int Posts = 500;
    private const double Seconds = 8;

    /// <summary>For the tiles of all further posts and full caches: the pictures of all would need some 800 MB.</summary>
    private const double MostMegabytesMore = 150;

    private readonly List<string> ids = [];
    private readonly List<double> work = [];
    private double last, heldBefore;
    private bool isScrolling;

    public void Run() => WholeProgram.Play("community", AddPosts, Count, Play());

    private void AddPosts(string known, string all)
    {
        var samples = Directory.GetDirectories(known);
        for (var i = 0; i < Posts; i++)
        {
            var (post, sample) = (Directory.CreateDirectory(Path.Combine(all, $"{i}")).FullName, samples[i % samples.Length]);
            var content = JObject.Parse(File.ReadAllText(Path.Combine(sample, "post.json")));
            content["id"] = $"{Guid.NewGuid()}";
            ids.Add($"{content["id"]}");
            File.WriteAllText(Path.Combine(post, "post.json"), $"{content}");
            File.CreateSymbolicLink(Path.Combine(post, "photo.svg"), Path.Combine(sample, "photo.svg"));
        }
    }

    private void Count()
    {
        var now = MainThread.Seconds;
        if (isScrolling) work.Add((now - last) * 1000);
        last = now;
    }

    private IEnumerator Play()
    {
        yield return Wait.Until(() => Scenes.FindAny<NavigationView>() is { LoadingComplete: true });
        var controller = Services.Current!.Get<INavigationController>();
        var model = Services.Current.Get<INavigationModel>();
        var user = Services.Current.Get<IDataManager>();
        foreach (var (i, id) in ids.Index()) user.AddFavoriteContent(id, $"{DateTime.UnixEpoch.AddMinutes(i):MM/dd/yyyy HH:mm:ss}");
        yield return Wait.RealSeconds(1);
        controller.RequestChangeScreen(UiScreenType.FieldUi);
        yield return Wait.RealSeconds(2);
        yield return OpenCommunity("the first time");
        for (var round = 0; round < 2; round++)
        {
            controller.RequestChangeScreen(UiScreenType.FieldUi);
            yield return Wait.RealSeconds(2);
            yield return OpenCommunity("from its cache");
        }

        controller.RequestChangeScreen(UiScreenType.FavoritedUserCreationContent, new ScreenParameterContentOverview(refreshContent: true));
        yield return Wait.RealSeconds(1);
        var screen = Scenes.FindAny<NavigationScreenFavoritedUserCreationsOverview>()!;
        var pages = (PaginatedContentScroll)screen.ContentScroll;
        yield return Scroll(pages.ScrollRect, "with the first posts");
        pages.FetchCooldown = 0.05f; // the usual pause would add up over fifty pages
        while (pages.ContentCount < Posts)
        {
            pages.ScrollRect.Position = new(1, 0);
            yield return null;
        }
        yield return Scroll(pages.ScrollRect, $"with {Posts} posts");
        Loop.Quit();

        IEnumerator OpenCommunity(string when)
        {
            var began = Clock.Running;
            controller.RequestChangeScreen(UiScreenType.Community);
            var page = Scenes.FindAny<NavigationScreenCommunity>(Inactive.Include)!;
            yield return Wait.Until(() => page.Object.ActiveInScene
                && page.Object.AllBelow<RemoteUserCreationButton>() is { Count: 6 } tiles
                && tiles.TrueForAll(static tile => tile.Animator.ActiveInScene));
            var stood = Clock.Running;
            yield return Wait.While(model.IsInTransition);
            Limits.Check(stood - began <= 0.3 || when.Contains("first", StringComparison.Ordinal),
                $"  the page stands {when} after {(stood - began) * 1000:0} ms (from its cache at most 300 ms); " +
                    $"its animation takes {(Clock.Running - began) * 1000:0} ms in all");
        }
    }

    private IEnumerator Scroll(ScrollView view, string when)
    {
        work.Clear();
        for (var (begin, end) = (Clock.RealNow, Clock.RealNow + Seconds); Clock.RealNow < end;)
        {
            view.Position = new((float)(0.5 - 0.5 * Math.Cos((Clock.RealNow - begin) * Math.PI * 2 / Seconds)), 0);
            isScrolling = true;
            yield return null;
        }
        isScrolling = false;
        work.Sort();
        Limits.Check(work[work.Count * 99 / 100] <= 16.7,
            $"  {when}: the main thread works {work[work.Count / 2]:0.0} ms in a frame, " +
                $"in the longest but one of a hundred {work[work.Count * 99 / 100]:0.0} (at most 16.7)");
        var (held, managed) = Held();
        Limits.Check(heldBefore == 0 || held - heldBefore <= MostMegabytesMore,
            $"  {when}: {managed:0} MB managed, {held:0} MB in all" +
                (heldBefore == 0 ? "" : $", {held - heldBefore:0} more than with the first posts (at most {MostMegabytesMore})"));
        heldBefore = held;
    }

    /// <summary>The megabytes that are in use, without those that are free and wait for their next use.</summary>
    private static (double All, double Managed) Held()
    {
        for (var round = 0; round < 2; round++) // the second one finds what finalizers have let go
        {
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
            GC.WaitForPendingFinalizers();
        }
        var (managed, native) = (GC.GetTotalMemory(false), CountNative());
        return ((managed + (double)native.Used + native.Mapped) / 1e6, managed / 1e6);
    }

    [DllImport("libc", EntryPoint = "mallinfo2")]
    private static extern NativeMemory CountNative();

    /// <summary>What the C library tells of all its arenas, in its own order.</summary>
    [StructLayout(LayoutKind.Sequential)]
    private readonly struct NativeMemory
    {
        private readonly nuint taken, freeParts, smallParts, mappedParts;
        public readonly nuint Mapped;
        private readonly nuint most, smallFree;
        public readonly nuint Used;
        private readonly nuint free, top;
    }
}
