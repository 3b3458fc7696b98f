using System.Numerics;
using App.Atlases;
using App.Creations.Scrolling;
using App.Creations.SocialContent;
using App.Data.UserCreations;
using App.UI.ScrollViews;
using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.UI;

public sealed class ScrollViewTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject canvas = Canvas.New("Canvas").Object;
    private readonly Template card = Templates.Add("Card", () =>
    {
        var made = SceneObject.NewUi("Card");
        made.Rect.ExtraSize = new(300, 100);
        return made.Add<Shape>();
    });

    public void Dispose() => run.Dispose();

    private T Put<T>(ScrollView view) where T : ContentScroll, new() => view.Object.Add<T>(scroll =>
    {
        view.Content!.Get<Row>()!.SizesWidth = false;
        scroll.ScrollRect = view;
        scroll.ButtonPlacementStrategy = scroll.PlaceholderPlacementStrategy = view.Object.Add<TransformCardPlacingStrategy>(strategy =>
            strategy.ContentTransform = view.Content);
        scroll.CreationPlaceholder = Templates.Find(nameof(CreationPlaceholder))!;
        scroll.PlaceholderIconProvider = Packaged.Load<PlaceholderIconProvider>(nameof(PlaceholderIconProvider))!;
    });

    private PaginatedContentScroll FetchFirstPage(ScrollView view, Community community)
    {
        var scroll = Put<PaginatedContentScroll>(view);
        scroll.Setup(community, new(), community);
        scroll.IsReady = true;
        scroll.TryFetch();
        return scroll;
    }

    private ScrollView PutView(float width)
    {
        var view = canvas.PutScrollView("View", sideways: true);
        view.Rect.ExtraSize = new(width, 120);
        return view;
    }

    [Theory]
    [InlineData(0, 0, 0, 10)]
    [InlineData(20, 2, 20, 5)]
    [InlineData(15, 1, 10, 10)]
    public void The_next_page_begins_after_the_last_full_one(int fetched, int page, int skip, int take) =>
        Assert.Equal(new(page, skip, take), Page.CalculatePage(fetched, 25, 10));

    [Fact]
    public void Removed_cards_wait_for_their_ids_until_the_list_is_cleared_once_more()
    {
        var scroll = Put<ContentScroll>(PutView(500));
        var first = "abc".Select(id => scroll.AddContent<Shape>($"{id}", card)).ToArray();
        Assert.Same(first[1], scroll.GetContentAs<Shape>("b"));
        scroll.ClearContent(resetPosition: true);
        Assert.False(scroll.HasContent);
        Assert.All(first, one => Assert.False(one.Object.Active));

        var second = new[] { "new", "a", "b", "c" }.Select(id => scroll.AddContent<Shape>(id, card)).ToArray();
        Assert.Equal(first, second[1..]);
        Assert.DoesNotContain(second[0], first);
        Assert.Same(first[0], scroll.AddContent<Shape>("a", card));
        scroll.RemoveContent("nobody");
        Assert.Equal(4, scroll.ContentCount);

        scroll.RemoveContent("a");
        scroll.ClearContent(resetPosition: true);
        Assert.Same(first[0], scroll.AddContent<Shape>("other", card));
    }

    [Fact]
    public void A_vertical_list_also_goes_back_to_its_first_card()
    {
        var view = canvas.PutScrollView("View");
        view.Rect.ExtraSize = new(300, 120);
        view.Content!.Put<SizeHints>("Tall", static hints => hints.Height = 900);
        var scroll = view.Object.Add<ContentScroll>(one => one.ScrollRect = view);
        HandClock.Advance(0.1);
        view.Position = Vector2.Zero;
        Assert.Equal(0, view.Position.Y);
        scroll.ResetPosition();
        Assert.Equal(1, view.Position.Y);
    }

    [Fact]
    public void Placeholders_appear_in_the_requested_number()
    {
        var pictures = new AtlasManagementSystem();
        pictures.Initialize();
        var view = PutView(500);
        var scroll = Put<ContentScroll>(view);
        scroll.Setup(pictures);
        int Shown() => view.Content!.AllBelow<CreationPlaceholder>().Count;

        scroll.HandlePlaceholders(4, PlaceholderIconType.NoInternet);
        scroll.HandlePlaceholders(1, PlaceholderIconType.Favorites);
        Assert.Equal(1, Shown());
        scroll.HandlePlaceholders(3, PlaceholderIconType.Favorites);
        Assert.Equal(3, Shown());
        HandClock.AdvanceUntil(pictures.IsReady);
        HandClock.Advance(0.1);
        Assert.Equal("placeholder-favorites", view.Content!.FindBelow<CreationPlaceholder>()!.IconView.Sprite!.Name);
        scroll.HandlePlaceholders(3, PlaceholderIconType.None);
        Assert.False(view.Content.FindBelow<CreationPlaceholder>()!.IconView.Object.Active);
    }

    /// <summary>A community with 25 favourites, some of which have been deleted.</summary>
    private sealed class Community : IPaginatedScreen, IFavouritePosts
    {
        public readonly List<string[]> Asked = [];
        public event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnFavouriteUserPostsUpdated;
        public event Action<IReadOnlyList<User>?, bool>? OnBlockedUsersUpdated { add { } remove { } }
        public void RequestBlockedUsers() { }

        public IReadOnlyList<string> GetIdsToFetch() => [.. Enumerable.Range(0, 25).Select(id => $"{id}")];
        public void RequestFavouriteUserPosts(IEnumerable<string> ids, IEnumerable<string> later) => Asked.Add([.. ids]);

        public void Answer(ContentScroll scroll, Template card, int gone, bool success = true)
        {
            var there = Asked[^1].Skip(gone).ToArray();
            foreach (var id in there) scroll.AddContent<Shape>(id, card);
            OnFavouriteUserPostsUpdated?.Invoke([
                .. there.Select(id => new MoskInspirationContentData(new UserCreation(0) { ShareData = new(id, "", "", "", default) }))],
                success);
        }

        public void Fail() => OnFavouriteUserPostsUpdated?.Invoke(null, false);

        /// <summary>Without a network, with the posts that are on the device.</summary>
        public void Fail(ContentScroll scroll, Template card, IEnumerable<int> stored)
        {
            Asked.Add([.. stored.Select(static id => $"{id}")]);
            Answer(scroll, card, gone: 0, success: false);
        }
    }

    [Fact]
    public void The_next_page_is_fetched_near_the_end_and_only_once()
    {
        var (view, community) = (PutView(500), new Community());
        var scroll = Put<PaginatedContentScroll>(view);
        scroll.Setup(community, new(), community);
        scroll.TryFetch();
        Assert.Empty(community.Asked); // the screen is not ready

        scroll.IsReady = true;
        scroll.TryFetch();
        scroll.TryFetch();
        Assert.Equal("0 9", Ends());
        community.Answer(scroll, card, gone: 2);
        HandClock.Advance(2);
        view.Position = new(0.5f, 0);
        HandClock.Advance(0.1);
        Assert.Single(community.Asked);

        view.Position = new(0.9f, 0);
        HandClock.Advance(0.1);
        Assert.Equal("10 19", Ends());
        community.Fail();
        view.Position = new(0.95f, 0);
        HandClock.Advance(0.1);
        Assert.Equal(2, community.Asked.Count); // a failed page is not requested again so soon
        HandClock.Advance(1);
        scroll.TryFetch();
        Assert.Equal("10 19", Ends());
        community.Answer(scroll, card, gone: 0);
        HandClock.Advance(2);
        view.Position = Vector2.One;
        HandClock.Advance(0.1);
        Assert.Equal("20 24", Ends());
        community.Answer(scroll, card, gone: 0);
        HandClock.Advance(2);
        scroll.TryFetch();
        Assert.Equal(4, community.Asked.Count);

        string Ends() => $"{community.Asked[^1][0]} {community.Asked[^1][^1]}";
    }

    [Fact]
    public void Removed_cards_neither_delay_the_next_page_nor_leave_a_gap()
    {
        var (view, community) = (PutView(500), new Community());
        var scroll = FetchFirstPage(view, community);
        community.Answer(scroll, card, gone: 0);
        foreach (var id in (string[])["2", "3", "7"]) scroll.RemoveContent(id);
        HandClock.Advance(0.1);
        view.Position = Vector2.One;
        HandClock.Advance(1.2);
        Assert.Equal(["10", "19"], [community.Asked[^1][0], community.Asked[^1][^1]]);
        community.Answer(scroll, card, gone: 0);
        Assert.Equal(["0", "1", "4", "5", "6", "8", "9", .. Enumerable.Range(10, 10).Select(id => $"{id}")],
            scroll.Contents.OrderBy(one => one.Value.ChildIndex).Select(one => one.Key));
    }

    /// <summary>The child has seen the older ones without a network, and looks at their beginning when it is back.</summary>
    [Fact]
    public void Missing_posts_come_to_their_places_without_scrolling()
    {
        var (view, community) = (PutView(500), new Community());
        var scroll = FetchFirstPage(view, community);
        community.Fail(scroll, card, Enumerable.Range(13, 10));
        HandClock.Advance(5);
        Assert.Equal(2, community.Asked.Count);

        scroll.FetchAnew();
        for (var page = 0; page < 3; page++)
        {
            HandClock.Advance(2);
            community.Answer(scroll, card, gone: 0);
        }
        HandClock.Advance(5);
        Assert.Equal(5, community.Asked.Count);
        Assert.Equal(community.GetIdsToFetch(), scroll.Contents.OrderBy(static one => one.Value.ChildIndex).Select(static one => one.Key));
    }

    [Fact]
    public void A_wide_display_gets_the_next_page_without_scrolling()
    {
        var community = new Community();
        var scroll = FetchFirstPage(PutView(3500), community);
        community.Answer(scroll, card, gone: 0);
        HandClock.Advance(1.2);
        Assert.Equal(2, community.Asked.Count);
    }

    [Fact]
    public void A_list_scrolls_to_a_card_and_fades_at_the_ends_where_it_continues()
    {
        var view = canvas.PutScrollView("View");
        view.Rect.ExtraSize = new(200, 200);
        var cards = Enumerable.Range(0, 10).Select(i => view.Content!.Put<SizeHints>($"{i}", hints => hints.Height = 100)).ToArray();
        var scroller = view.Object.Add<AutoScroller>(one => (one.ScrollRect, one.ScaleTimeByDistance) = (view, true));
        var (top, bottom, both) = (Mask(), Mask(), Mask());
        var mask = canvas.Put<Picture>("Mask", static picture => picture.CatchesTouches = false);
        view.Object.Add<ScrollFade>(fade =>
        {
            fade.MaskImage = mask;
            fade.ScrollRect = view;
            fade.TopFadeMask = top;
            fade.BottomFadeMask = bottom;
            fade.TopBottomFadeMask = both;
        });
        HandClock.Advance(0.1);
        Assert.Same(bottom, mask.Sprite);

        scroller.ScrollTo(cards[4].Rect, immediate: false); // 350 units from the middle
        HandClock.Advance(0.3);
        Assert.True(scroller.IsScrolling);
        HandClock.Advance(0.1);
        Assert.False(scroller.IsScrolling);
        Assert.Equal(view.Place.Position.Y, cards[4].Place.Position.Y, 0);
        Assert.Same(both, mask.Sprite);

        scroller.ScrollTo(cards[9].Rect, immediate: false);
        HandClock.Advance(0.1);
        foreach (var card in cards) card.Object.Add<Shape>(); // makes the cards touchable
        var middle = Hand.Middle(view.Rect);
        Hand.Press(middle);
        HandClock.Advance(0.1);
        Hand.Move(middle + new Vector2(0, 40));
        HandClock.Advance(0.1);
        var held = view.Position;
        HandClock.Advance(2);
        Assert.Equal((false, held), (scroller.IsScrolling, view.Position)); // a touch stops the automatic scrolling
        Hand.Release(middle);
        HandClock.Advance(2);

        scroller.ScrollTo(cards[9].Rect, immediate: true);
        Assert.Equal(0, view.Position.Y);
        HandClock.Advance(0.1);
        Assert.Same(top, mask.Sprite);

        foreach (var card in cards[1..]) card.Object.Active = false; // all contents fit now
        HandClock.Advance(0.1);
        scroller.ScrollTo(cards[0].Rect, immediate: true);
        Assert.Equal((1, null), (view.Position.Y, mask.Sprite));

        static Engine.Pictures.Sprite Mask() =>
            Engine.Pictures.Sprite.FromSvg(
                """<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><rect width="9" height="9"/></svg>""")!;
    }

    [Theory]
    [InlineData(-60, 10, true)]
    [InlineData(10, 60, false)]
    [InlineData(40, 40, false)]
    public void A_list_inside_a_row_passes_sideways_drags_on_to_the_row(float x, float y, bool isForRow)
    {
        var row = canvas.PutScrollView("Row", sideways: true);
        row.Rect.ExtraSize = new(400, 400);
        row.Content!.Put<SizeHints>("Wide", hints => hints.Width = 2000);
        var window = new SceneObject("List", row.Object);
        window.Rect.Fill();
        window.Add<Shape>();
        var content = new SceneObject("Content", window);
        content.Rect.ExtraSize = new(400, 3000);
        var list = window.Add<MultiAxisScrollRect>(list => list.Content = content);
        HandClock.Advance(0.1);

        var (rowBefore, listBefore) = (row.Content!.Rect.Position2, content.Rect.Position2);
        var from = Hand.Middle(list.Rect);
        Hand.Drag(from, from + new Vector2(x, y));
        Assert.Equal((isForRow, !isForRow), (row.Content.Rect.Position2 != rowBefore, content.Rect.Position2 != listBefore));
    }

    private sealed class Taker : Component, ITakesDrags
    {
        public string Heard { get; private set; } = "";
        public void DragBegan(Pointer pointer) => Heard += "begin ";
        public void Dragged(Pointer pointer) => Heard += "drag ";
        public void DragEnded(Pointer pointer) => Heard += "end ";
    }

    [Fact]
    public void A_card_passes_on_only_the_touch_events_it_is_set_to()
    {
        var taker = canvas.Add<Taker>();
        var card = canvas.Put<Shape>("Card");
        card.Object.Add<EventPropagator>().PropagateDrag = false;
        Hand.Drag(Hand.Middle(card.Rect), Hand.Middle(card.Rect) + new Vector2(30, 0));
        Assert.Equal("begin end ", taker.Heard);
    }
}
