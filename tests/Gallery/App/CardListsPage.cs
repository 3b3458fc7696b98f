using System.Numerics;
using App.Atlases;
using App.Creations.Scrolling;
using App.Creations.SocialContent;
using App.Data.UserCreations;
using App.UI.ScrollViews;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace Gallery.App;

/// <summary>At the top, posts that are loaded page by page; below, vertical lists inside a row that scrolls sideways.</summary>
public sealed class CardListsPage : GalleryPage
{
    private const int PostCount = 34;
    private static readonly Vector2 cardSize = new(208, 132);
    private static readonly (string Figure, string Ground)[] looks = [("pelto", "FFE3CC"), ("varno", "DDF3FC"), ("lirra", "E9DFF9")];

    private Favourites favourites = null!;
    private AutoScroller scroller = null!;
    private readonly List<UiRect> numbers = [];
    private int shown;

    public override string Title => "Cards page by page, lists in a row";
    public override double BestAfter => 2;

    public override IEnumerable<PageState> States =>
    [
        new("To the end", () => favourites.Scroll.ScrollRect.Speed = new(-4000, 0)), new("From the start", favourites.Begin),
        new("No internet", () => favourites.Clear(PlaceholderIconType.NoInternet)),
        new("No favourites", () => favourites.Clear(PlaceholderIconType.Favorites)),
        new("Next number", () => scroller.ScrollTo(numbers[shown = (shown + 5) % numbers.Count], immediate: false)),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        numbers.Clear();
        var card = Templates.Add("SampleCard", MakeCard);
        favourites = root.Add<Favourites>(screen => (screen.Scroll, screen.Card) = (PutPaged(root), card));
        PutLists(root);
    }

    private static PaginatedContentScroll PutPaged(SceneObject root)
    {
        var view = root.PutScrollView("Posts", sideways: true);
        (view.Rect.AnchorLow, view.Rect.AnchorHigh) = (new(0, 0.5f), Vector2.One);
        (view.Rect.OffsetLow, view.Rect.OffsetHigh) = (Vector2.Zero, Vector2.Zero);
        var rows = new SceneObject("Rows", view.Content);
        rows.Add<Column>(column => (column.Padding, column.Spacing, column.Align) = (24, 22, Align.Left));
        var lines = Enumerable.Range(0, Math.Max(1, (int)(root.Rect.Height / 2 / (cardSize.Y + 30))))
            .Select(line => rows.Put<Row>($"{line}", row =>
            {
                row.Spacing = 16;
                row.SizesWidth = false;
                row.SizesHeight = false;
            }).Object).ToList();
        return view.Object.Add<PaginatedContentScroll>(scroll =>
        {
            scroll.ScrollRect = view;
            scroll.ButtonPlacementStrategy = view.Object.Add<VerticalColumnsCardPlacingStrategy>(strategy => strategy.Columns = lines);
            scroll.PlaceholderPlacementStrategy = view.Object.Add<VerticalColumnsCardPlacingStrategy>(strategy => strategy.Columns = lines);
            scroll.CreationPlaceholder = Templates.Find(nameof(CreationPlaceholder))!;
            scroll.PlaceholderIconProvider = Packaged.Load<PlaceholderIconProvider>(nameof(PlaceholderIconProvider))!;
        });
    }

    private void PutLists(SceneObject root)
    {
        var row = root.PutScrollView("Lists", sideways: true);
        (row.Rect.AnchorLow, row.Rect.AnchorHigh) = (Vector2.Zero, new(1, 0.5f));
        (row.Rect.OffsetLow, row.Rect.OffsetHigh) = (Vector2.Zero, Vector2.Zero);
        var line = row.Content!.Get<Row>()!;
        line.Padding = new(24, 0, 24, 24);
        line.Spacing = 16;
        line.SizesHeight = true;
        line.StretchesHeight = true;
        for (var list = 0; list < 7; list++)
        {
            var card = row.Content.Put<Shape>("List", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
            card.Add<SizeHints>().Width = 232;
            var window = new SceneObject("Window", card);
            window.Rect.Fill(16, 16, 16, 16);
            var fade = window.Add<Picture>();
            window.Add<Mask>().ShowsPicture = false;
            var content = new SceneObject("Content", window);
            content.Add<Column>(column => (column.Spacing, column.StretchesWidth) = (8, true));
            content.Add<FitContent>().Height = Fit.Preferred;
            content.Rect.AnchorLow = Vector2.UnitY;
            content.Rect.AnchorHigh = Vector2.One;
            content.Rect.Pivot = Vector2.UnitY;
            content.Rect.ExtraSize = Vector2.Zero;
            var scroll = window.Add<MultiAxisScrollRect>(scroll => scroll.Content = content);
            window.Add<ScrollFade>(one =>
            {
                one.MaskImage = fade;
                one.ScrollRect = scroll;
                one.TopFadeMask = Packaged.Load<Sprite>("pictures/fade-top");
                one.BottomFadeMask = Packaged.Load<Sprite>("pictures/fade-bottom");
                one.TopBottomFadeMask = Packaged.Load<Sprite>("pictures/fade-both");
            });
            for (var i = 1; i <= (list == 2 ? 3 : 20); i++)
            {
                var item = content.Put<Shape>($"{i}", shape => (shape.Corners, shape.Tint) = (16, ColorLibrary.AlmostWhite));
                item.Object.Add<SizeHints>().Height = 56;
                var label = item.Object.PutLabel("Text", $"{i}", 22, 700);
                (label.Align, label.Stand) = (TextAlign.Centre, TextStand.Capitals);
                label.Rect.Fill();
                if (list == 0) numbers.Add(item.Rect);
            }
            if (list == 0) scroller = window.Add<AutoScroller>(one => (one.ScrollRect, one.ScrollTime) = (scroll, 0.5f));
        }
    }

    private static SampleCard MakeCard()
    {
        var made = SceneObject.NewUi("SampleCard");
        made.Rect.ExtraSize = cardSize;
        var face = made.Add<Shape>(shape => (shape.Corners, shape.Lip, shape.LipColor) = (20, Button.Lip, ColorLibrary.WhiteLip));
        var content = new SceneObject("Content", made);
        content.Rect.Fill();
        var figure = content.Put<Picture>("Figure", picture => picture.KeepsAspect = true);
        figure.Rect.Fill(0, 8, 0, 8);
        made.Add<Button>(button => (button.Face, button.Content) = (face, content));
        return made.Add<SampleCard>(card => (card.Face, card.Figure) = (face, figure));
    }

    private sealed class SampleCard : Component
    {
        [field: Designed] public Shape Face { get; set; } = null!;
        [field: Designed] public Picture Figure { get; set; } = null!;

        public void Show(int number)
        {
            var (figure, ground) = looks[number % looks.Length];
            (Face.Tint, Figure.Sprite) = (Color.Hex(ground), Packaged.Load<Sprite>("figures/" + figure));
            Place.LocalScale = new(MotionScale);
            Tween.To(() => Place.LocalScale, scale => Place.LocalScale = scale, Vector3.One, 0.24).With(Ease.OutBack).On(this);
        }

        private const float MotionScale = 0.8f;
    }

    /// <summary>A screen with more favourites than one page holds, and a community that answers after a delay.</summary>
    private sealed class Favourites : Component, IPaginatedScreen, IFavouritePosts
    {
        private readonly AtlasManagementSystem pictures = new();

        public event Action<IReadOnlyList<MoskInspirationContentData>?, bool>? OnFavouriteUserPostsUpdated;
        public event Action<IReadOnlyList<User>?, bool>? OnBlockedUsersUpdated { add { } remove { } }
        public void RequestBlockedUsers() { }

        public PaginatedContentScroll Scroll { get; set; } = null!;
        public Template Card { get; set; } = null!;

        public IReadOnlyList<string> GetIdsToFetch() => [.. Enumerable.Range(0, PostCount).Select(number => $"{number}")];

        public void RequestFavouriteUserPosts(IEnumerable<string> ids, IEnumerable<string> later)
        {
            var posts = ids.Select(id =>
                new MoskInspirationContentData(new UserCreation(0) { ShareData = new(id, "1", "Mika", "", default) })).ToArray();
            Tween.Later(0.4, () =>
            {
                if (Scroll.IsReady) Show(posts);
            }).On(this);
        }

        public void Begin()
        {
            Scroll.ClearContent(resetPosition: true);
            Scroll.HandlePlaceholders(0, PlaceholderIconType.None);
            Scroll.IsReady = true;
            Scroll.TryFetch();
        }

        public void Clear(PlaceholderIconType icon)
        {
            Scroll.IsReady = false;
            Scroll.ClearContent(resetPosition: true);
            Scroll.HandlePlaceholders(8, icon);
        }

        protected override void Created()
        {
            pictures.Initialize();
            Scroll.Setup(this, pictures, this);
            Begin();
        }

        protected override void Destroyed() => pictures.Dispose();

        private void Show(IReadOnlyList<MoskInspirationContentData> posts)
        {
            foreach (var post in posts) Scroll.AddContent<SampleCard>(post.VessaroPostId, Card).Show(int.Parse(post.VessaroPostId));
            OnFavouriteUserPostsUpdated?.Invoke(posts, true);
        }
    }
}
