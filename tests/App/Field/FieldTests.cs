using System.Numerics;
using App.Audio;
using App.Data;
using App.Data.UserData;
using App.Field.Biomes;
using App.Field.Home;
using App.Sets;
using App.Tests.UI.Navigation;
using App.UI.Navigation;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.Field;

public sealed class FieldTests : IDisposable
{
    private readonly Frame frame = new(UiScreenType.FieldUi, UiScreenType.Popup);
    private readonly IDataManager data;
    private readonly SkuContainerView home;

    public FieldTests()
    {
        foreach (var type in (UiScreenType[])[UiScreenType.Intro, UiScreenType.PlayCenter, UiScreenType.Community])
            frame.Put(type, UiScreenDisplayLayer.Main);
        frame.Put(UiScreenType.TrainingGroup, UiScreenDisplayLayer.Overlay);
        frame.Open();
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        data = Services.Current!.Get<IDataManager>();
        home = frame.View.Object.FindBelow<SkuContainerView>(Inactive.Include)!;
        frame.Go(UiScreenType.FieldUi);
    }

    private string Row => RowOf(home);

    private static string RowOf(SkuContainerView field) => string.Join(" | ",
        field.Groups.Select(group =>
            $"{group.BiomeType}: {string.Join(' ', group.Object.AllBelow<Sku>().Select(tile => tile.Identifier))}"));

    [Fact]
    public void An_empty_field_shows_a_building_site_and_sets_are_grouped_by_biome()
    {
        Assert.Equal((true, "Grass: "), (home.IsEmpty, Row));

        data.AddToDigitalCollection("81102");
        HandClock.Advance(5);
        Assert.Equal((false, "Ice: 81102"), (home.IsEmpty, Row));
        foreach (var set in (string[])["81301", "81202", "81501"])
        {
            data.AddToDigitalCollection(set);
            HandClock.Advance(1.1); // each set is added in a second of its own
        }
        HandClock.Advance(15);
        Assert.Equal("Ice: 81102 81202 | Grass: 81301 81501", Row);
        Assert.Equal([BiomeType.Ice, BiomeType.Grass], data.GetActiveBiomeStates().Select(state => state.BiomeType));
        home.InitializeSkusOnField();
        Assert.Equal("Ice: 81102 81202 | Grass: 81301 81501", Row);

        foreach (var set in (string[])["81102", "81202", "81301", "81501"]) data.RemoveFromDigitalCollection(set);
        HandClock.Advance(20);
        Assert.Equal((true, "Grass: "), (home.IsEmpty, Row));
        Assert.Equal([BiomeType.Grass], data.GetActiveBiomeStates().Select(state => state.BiomeType));
    }

    [Theory]
    [InlineData("81601", "MOSK_BI/HONEY_COSTUME")] // has no building instructions
    [InlineData("81202", "MOSK_BI/Build your set")]
    public void Only_what_can_be_built_asks_for_it(string set, string term)
    {
        data.AddToDigitalCollection(set);
        HandClock.Advance(10);
        Assert.Equal(term, home.Tiles.Single().LabelText.Term);
    }

    [Fact]
    public void A_biome_whose_time_was_never_stored_comes_first_after_a_start_and_last_on_a_known_field()
    {
        data.AddToDigitalCollection("81102");
        data.AddToDigitalCollection("81301");
        HandClock.Advance(20);
        data.RemoveBiomeType(BiomeType.Grass);
        home.InitializeSkusOnField();
        Assert.Equal("Ice: 81102 | Grass: 81301", Row);

        data.RemoveBiomeType(BiomeType.Grass);
        var next = Templates.Copy<NavigationScreenFieldUi>(frame.View.Object).Field;
        HandClock.Advance(0.1);
        Assert.Equal("Grass: 81301 | Ice: 81102", RowOf(next));
    }

    [Theory]
    [InlineData(0.02)]
    [InlineData(0.7)]
    [InlineData(1.9)]
    [InlineData(2.6)]
    [InlineData(3.4)]
    [InlineData(4.4)]
    [InlineData(5.5)]
    [InlineData(8.5)]
    [InlineData(9.4)]
    public void Leaving_during_an_animation_and_coming_back_shows_the_current_collection(double seconds)
    {
        data.AddToDigitalCollection("81301");
        HandClock.Advance(5);
        data.RemoveFromDigitalCollection("81301");
        data.AddToDigitalCollection("81302");
        data.UnboxSet("81302");
        HandClock.Advance(seconds);
        frame.Go(UiScreenType.PlayCenter);
        frame.Go(UiScreenType.FieldUi);
        Assert.Equal("Underwater: 81302", Row);
        Assert.False(data.IsPendingUnboxAnimation("81302"));
        Assert.Equal((1, true), (home.Tiles[0].Content.LocalScale.X, home.Tiles[0].Content.Object.Active));
    }

    [Theory]
    [InlineData(2.3)] // while the row closes a gap
    [InlineData(0.7)] // while the row opens a gap
    [InlineData(0.9)]
    public void Sets_keep_their_width_when_the_row_is_rebuilt_during_an_animation(double seconds)
    {
        data.AddToDigitalCollection("81301");
        data.AddToDigitalCollection("81302");
        HandClock.Advance(15);
        var rooms = home.Tiles.Select(tile => tile.Room.Width).ToList();
        data.RemoveFromDigitalCollection("81302");
        if (seconds < 1) HandClock.Advance(5);
        else HandClock.Advance(seconds);
        data.AddToDigitalCollection("81302");
        if (seconds < 1) HandClock.Advance(seconds);
        home.InitializeSkusOnField();
        HandClock.Advance(1);
        Assert.Equal(rooms, home.Tiles.Select(tile => tile.Room.Width));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(120)]
    public void A_set_has_its_full_size_after_a_tap_and_after_a_drag_of_the_field(float distance)
    {
        data.AddToDigitalCollection("81301");
        HandClock.Advance(15);
        var tile = home.Tiles[0];
        var finger = Hand.Middle(tile.Image.Rect);
        Hand.Press(finger);
        HandClock.Advance(0.2);
        Assert.Equal(0.9f, tile.Content.LocalScale.X, 0.001f);
        Hand.Move(finger + new Vector2(distance, 0));
        HandClock.Advance(0.1);
        Hand.Release(finger + new Vector2(distance, 0));
        HandClock.Advance(0.5);
        Assert.Equal(1, tile.Content.LocalScale.X);
    }

    [Fact]
    public void A_synced_collection_appears_at_once_together_with_the_catalogue_button()
    {
        var room = Services.Current!.Get<CollectionRoom>();
        foreach (var set in (string[])["81301", "81302", "81303", "81102"])
            room.UpdateDigitalCollection(new(set, Clock.UtcNow, null, null, null));
        NavigationEventBus.OnSyncSucceeded.Publish();
        HandClock.Advance(3);
        Assert.Equal(4, home.Tiles.Count(tile => tile.Content.Object.Active && tile.Label.Opacity == 1));
        Assert.True(home.CatalogueButton.Rect.PointToWorld(default).Y > 0);
    }

    [Fact]
    public void A_bundle_is_added_for_a_collectible_that_came_without_it()
    {
        Services.Current!.Get<CollectionRoom>().UpdateDigitalCollection(new("81401_03", Clock.UtcNow, null, null, null));
        NavigationEventBus.OnSyncSucceeded.Publish();
        HandClock.Advance(10);
        Assert.Equal(("Grass: 81401", true), (Row, data.IsInDigitalCollection("81401")));
    }

    [Fact]
    public void The_catalogue_button_flies_out_of_the_building_site_and_back()
    {
        var button = home.CatalogueButton;
        bool IsOnScreen() => button.Rect.PointToWorld(default).Y > 0 && button.Rect.LocalScale.X > 0;
        Assert.False(IsOnScreen());
        data.AddToDigitalCollection("81302");
        Assert.True(HandClock.AdvanceUntil(FieldAnimationCheckersProvider.IsSkuCatalogueButtonFlyInAnimationPlaying));
        Assert.True(HandClock.AdvanceUntil(() => button.Rect.LocalScale.X > 0));
        Assert.NotEqual(button.Home, button.Rect.Position2);
        HandClock.Advance(6);
        Assert.Equal((true, button.Home), (IsOnScreen(), button.Rect.Position2));
        Assert.False(FieldAnimationCheckersProvider.IsSkuCatalogueButtonFlyInAnimationPlaying());

        data.RemoveFromDigitalCollection("81302");
        HandClock.Advance(1);
        Assert.True(IsOnScreen());
        HandClock.Advance(8);
        Assert.Equal((false, true), (IsOnScreen(), home.IsEmpty));
    }

    [Fact]
    public void The_catalogue_button_is_there_for_whoever_logs_in_late_and_has_sets()
    {
        var button = home.CatalogueButton;
        float Height() => button.Rect.PointToWorld(default).Y;
        var room = Services.Current!.Get<CollectionRoom>();
        // Until the account's progress is on display, there are no sets.
        room.UpdateDigitalCollection(new("81302", Clock.UtcNow, null, null, null));
        NavigationEventBus.OnOwnerChanged.Publish();
        HandClock.Advance(2);
        var shown = Height();
        Assert.True(shown > 0);
        NavigationEventBus.OnOwnerChanged.Publish();
        Assert.Equal(shown, Height());

        HandClock.Advance(1);
        room.RemoveFromDigitalCollection("81302");
        NavigationEventBus.OnOwnerChanged.Publish();
        Assert.True(Height() < 0);
    }

    [Fact]
    public void The_introduction_to_the_field_is_shown_once_before_all_sets_fall_into_place()
    {
        foreach (var set in (string[])["81301", "81302"]) data.AddToDigitalCollection(set);
        HandClock.Advance(12);
        frame.Go(UiScreenType.PlayCenter);
        Services.Current!.Get<OnboardingRoom>()
            .UpdateUserProgression(static progress => progress with { HasUserBeenPreparedForNewBiomeScroller = false });
        frame.Controller.RequestChangeScreen(UiScreenType.FieldUi);
        Assert.True(HandClock.AdvanceUntil(() =>
            frame.Controller.CurrentScreenType == UiScreenType.Popup && !frame.Model.IsInTransition()));
        Assert.DoesNotContain(home.Tiles, tile => tile.Content.Object.Active);

        frame.View.Object.AllBelow<Button>().Single(button => button.Object.Name == "BtnMOSK_UI/OKletsgo").Click();
        HandClock.Advance(4);
        Assert.Equal(UiScreenType.FieldUi, frame.Controller.CurrentScreenType);
        Assert.All(home.Tiles, tile => Assert.Equal((true, 1), (tile.Content.Object.Active, tile.Label.Opacity)));
        Assert.True(FieldAnimationCheckersProvider.IsHandPointing());
        frame.Go(UiScreenType.PlayCenter);
        frame.Go(UiScreenType.FieldUi);
        HandClock.Advance(1);
        Assert.Equal(UiScreenType.FieldUi, frame.Controller.CurrentScreenType);
    }

    [Fact]
    public void The_hand_points_at_a_new_set_until_the_child_has_opened_it()
    {
        data.AddToDigitalCollection("81301");
        HandClock.Advance(6);
        Assert.True(FieldAnimationCheckersProvider.IsHandPointing());
        home.Tiles[0].Get<Button>()!.Click();
        HandClock.Advance(2);
        frame.Controller.RequestPreviousScreen(TransitionConfigType.None, TransitionConfigType.None, null, false);
        frame.Settle();
        Assert.False(FieldAnimationCheckersProvider.IsHandPointing());
    }

    [Fact]
    public void Pressed_buttons_emit_sparks_whose_effects_are_reused()
    {
        var sparks = frame.View.Object.FindBelow<HubParticles>(Inactive.Include)!.Object;
        for (var round = 0; round < 2; round++)
        {
            for (var press = 0; press < 2; press++) FeedbackEventBus.HubButtonPressed.Publish(new(100, 100, 0));
            Assert.Equal((2, true), (sparks.ChildCount, sparks.AllBelow<Particles>().TrueForAll(effect => effect.IsPlaying)));
            HandClock.Advance(2);
        }
    }

    [Fact]
    public void Unboxing_plays_flying_bricks_and_then_shows_the_built_model()
    {
        data.AddToDigitalCollection("81301");
        HandClock.Advance(6);
        var (tile, box) = (home.Tiles[0], home.Tiles[0].Image.Sprite);
        data.UnboxSet("81301");
        Assert.True(HandClock.AdvanceUntil(() => home.Unboxing.Bricks.Count > 30));
        Assert.Equal((true, box), (data.IsPendingUnboxAnimation("81301"), tile.Image.Sprite));
        HandClock.Advance(4);
        Assert.Equal((false, 0), (data.IsPendingUnboxAnimation("81301"), home.Unboxing.Bricks.Count));
        Assert.NotEqual(box, tile.Image.Sprite);
        Assert.Equal((Vector3.One, Quaternion.Identity, 1),
            (tile.ImageContainer.LocalScale, tile.ImageContainer.LocalRotation, tile.Label.Opacity));
        Assert.DoesNotContain(home.Unboxing.Dust, puff => puff.Object.Active);
    }

    [Fact]
    public void The_land_moves_with_a_biome_that_opens()
    {
        data.AddToDigitalCollection("81302");
        HandClock.Advance(10);
        data.AddToDigitalCollection("81301");
        var widths = new HashSet<float>();
        for (var frame = 0; frame < 200; frame++)
        {
            HandClock.Advance(HandClock.FrameTime);
            foreach (var layer in home.Object.AllBelow<ParallaxController>())
            {
                var shown = layer.Image.Rect.Position2.X;
                layer.UpdateOffset();
                Assert.Equal(layer.Image.Rect.Position2.X, shown, 0.01);
                widths.Add(layer.Area.Width);
            }
        }
        Assert.True(widths.Count > 10);
    }

    [Theory]
    [InlineData("81302", false)] // the meadow breaks off where the first set brings the sea
    [InlineData("81302", true)] // the sea breaks off when that set is removed
    public void Pieces_that_break_off_show_the_previous_biome(string set, bool leaves)
    {
        data.AddToDigitalCollection(set);
        if (leaves)
        {
            HandClock.Advance(10);
            data.RemoveFromDigitalCollection(set);
        }
        var pieces = new List<CrackedPiece>();
        Assert.True(HandClock.AdvanceUntil(() => (pieces = home.Object.AllBelow<CrackedPiece>()).Count > 0));
        foreach (var picture in pieces.SelectMany(static piece => piece.Object.AllBelow<Picture>()))
        {
            Assert.Equal(picture.Sprite!.Size.Y / picture.Rect.Height, picture.PixelsPerUnitFactor, 0.001);
            Assert.True(picture.Rect.Width > home.Rect.Width);
        }
    }

    [Fact]
    public void Changes_wait_while_another_screen_covers_the_field()
    {
        frame.Go(UiScreenType.TrainingGroup, TransitionConfigType.None, TransitionConfigType.None);
        data.AddToDigitalCollection("81301");
        HandClock.Advance(5);
        Assert.True(home.IsEmpty);
        frame.Controller.RequestPreviousScreen(TransitionConfigType.None, TransitionConfigType.None, null, false);
        HandClock.Advance(5);
        Assert.Equal("Grass: 81301", Row);
    }

    [Fact]
    public void A_set_removed_and_added_again_behind_another_screen_is_back_in_its_box()
    {
        data.AddToDigitalCollection("81301");
        HandClock.Advance(6);
        var box = home.Tiles[0].Image.Sprite;
        data.UnboxSet("81301");
        HandClock.Advance(6);
        Assert.NotEqual(box, home.Tiles[0].Image.Sprite);
        frame.Go(UiScreenType.TrainingGroup, TransitionConfigType.None, TransitionConfigType.None);
        data.RemoveFromDigitalCollection("81301");
        HandClock.Advance(1.1);
        data.AddToDigitalCollection("81301");
        frame.Controller.RequestPreviousScreen(TransitionConfigType.None, TransitionConfigType.None, null, false);
        HandClock.Advance(5);
        Assert.Equal(box, Assert.Single(home.Tiles).Image.Sprite);
    }

    [Fact]
    public void A_tap_on_a_set_opens_its_page_unless_it_is_no_longer_owned()
    {
        data.AddToDigitalCollection("81301");
        HandClock.Advance(5);
        data.RemoveFromDigitalCollection("81301");
        home.Tiles[0].Get<Button>()!.Click();
        frame.Settle();
        Assert.Equal(UiScreenType.FieldUi, frame.Controller.CurrentScreenType);

        HandClock.Advance(5);
        data.AddToDigitalCollection("81302");
        HandClock.Advance(5);
        home.Tiles[0].Get<Button>()!.Click();
        frame.Settle();
        Assert.Equal(UiScreenType.TrainingGroup, frame.Controller.CurrentScreenType);
    }

    [Theory]
    [InlineData(ContentType.Expansion, 1, 9.99f, 55, 55)]
    [InlineData(ContentType.Expansion, 1, 10, 80, 80)]
    [InlineData(ContentType.Expansion, 1, 30, 100, 100)]
    [InlineData(ContentType.Costume, 1, 50, 45, 45)]
    [InlineData(ContentType.StarterCourse, 1, 5, 80, 100)]
    [InlineData(ContentType.CollectibleBundle, 5, 5, 80, 80)]
    [InlineData(ContentType.CollectibleBundle, 6, 5, 80, 100)]
    public void More_expensive_sets_are_larger(ContentType type, int wave, float price, float box, float model)
    {
        var set = new MoskContentData(1, "81301") { ContentType = type, WaveNumber = wave, MoskCatalogData = new("", price) };
        Assert.Equal((box, model), (ScaleCalculator.CalculateSkuScale(set, isUnboxed: false),
            ScaleCalculator.CalculateSkuScale(set, isUnboxed: true)));
    }

    public void Dispose() => frame.Dispose();
}
