using App.Creations.Own;
using App.Creations.Saving;
using App.Data;
using App.Play;
using App.Play.Recap;
using App.Tests.UI.Navigation;
using App.Toys.Levels;
using App.UI.Popups;
using DeviceSdk.Figures;
using Engine.Injection;
using Engine.Media;
using Engine.Objects;
using Engine.Pictures;
using Engine.Storage;
using Engine.Time;
using static App.UiScreenType;

namespace App.Tests.Creations;

/// <summary>A played level is photographed, named and kept, or thrown away.</summary>
public sealed class SaveCreationTests : IDisposable
{
    private readonly Frame frame = new(SaveCreation, TakePhoto, MyCreationPhotoFullScreen);
    private readonly IDataManager data;
    private readonly NavigationScreenSaveCreation screen;
    private readonly int uid;

    public SaveCreationTests()
    {
        frame.PutUsual().Open();
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        frame.Go(FieldUi);
        data = Services.Current!.Get<IDataManager>();
        screen = (NavigationScreenSaveCreation)frame.View.GetScreenFromType(SaveCreation);
        data.SaveNewUserCreationCoinsOnly(1); // another creation, with uid 0, which no test may change
        uid = data.SaveNewUserCreationCoinsOnly(3);
    }

    public void Dispose() => frame.Dispose();

    private void Open(PlayLoopContext context) =>
        frame.Go(SaveCreation, parameters: new ScreenParameterSaveCreation { PlayLoopContext = context, IsEditable = true });

    [Theory]
    [InlineData("", null)] // each language has its own title for it
    [InlineData("   ", null)]
    [InlineData("My creation", null)]
    [InlineData("Mill", "Mill")]
    public void A_creation_is_saved_with_a_title(string typed, string? kept)
    {
        Open(new(FieldUi, uid));
        screen.Header.CreationTitleInput.Text = typed;
        screen.ButtonSave.Click();
        frame.Settle();
        Assert.Equal((FieldUi, kept), (frame.Controller.CurrentScreenType, data.GetUserCreation(uid)!.Title));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // as on a full disk; the program tries again by itself
    public void The_child_is_told_of_a_saved_creation_only_if_it_was_saved(bool canSave)
    {
        Open(new(FieldUi, uid));
        if (!canSave) Directory.CreateDirectory(Path.Combine(Folders.Data, "usercreationdata"));
        screen.ButtonSave.Click();
        frame.Settle();
        HandClock.Advance(2);
        Assert.Equal(canSave, Scenes.FindAny<CreationHasBeenSavedNotification>() is not null);
    }

    [Fact]
    public void A_typed_title_is_saved_when_a_level_begins_meanwhile()
    {
        Open(new(FieldUi, uid));
        screen.Header.CreationTitleInput.Text = "Mill";
        App.Audio.FeedbackEventBus.OnBeginLevelPlay.Publish();
        Assert.Equal((SaveCreation, "Mill"), (frame.Controller.CurrentScreenType, data.GetUserCreation(uid)!.Title));
    }

    [Fact]
    public void A_typed_title_is_still_there_when_the_child_comes_back_from_a_link()
    {
        Open(new(FieldUi, uid));
        screen.Header.CreationTitleInput.Text = "Mill";
        frame.Go(FieldUi);
        Open(new(FieldUi, uid));
        Assert.Equal("Mill", screen.Header.CreationTitleInput.Text);
    }

    [Fact]
    public void A_creation_is_deleted_only_after_confirmation_and_no_other_one_with_it()
    {
        Open(new(FieldUi, uid));
        screen.Return();
        frame.Settle();
        Assert.NotNull(data.GetUserCreation(uid));
        var popup = Assert.IsType<ScreenParameterPopup>(frame.Model.CurrentParameters);
        popup.ButtonsData[0].Action!();
        Assert.True(frame.Controller.RequestChangeScreen(SaveCreation, popup.ReturnScreenParameters));
        Assert.True(HandClock.AdvanceUntil(() => frame.Controller.CurrentScreenType == FieldUi, 5));
        App.Audio.FeedbackEventBus.OnBeginLevelPlay.Publish();
        frame.Settle();
        Assert.Equal([0], data.GetUserCreations().Keys);
        Assert.Null(data.GetUserCreation(0)!.Title);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // the question is only closed
    public void Whoever_goes_back_can_keep_the_creation(bool keeps)
    {
        Open(new(FieldUi, uid));
        screen.Header.CreationTitleInput.Text = "Mill";
        screen.Return();
        frame.Settle();
        var popup = Assert.IsType<ScreenParameterPopup>(frame.Model.CurrentParameters);
        if (keeps) popup.ButtonsData[1].Action!();
        Assert.True(frame.Controller.RequestChangeScreen(SaveCreation, popup.ReturnScreenParameters));
        HandClock.Advance(3);
        Assert.Equal((keeps ? FieldUi : SaveCreation, "Mill"), (frame.Controller.CurrentScreenType, data.GetUserCreation(uid)!.Title));
    }

    [Fact]
    public void A_camera_may_be_connected_late_or_unplugged_and_its_photo_becomes_a_creation()
    {
        PlayLoopContext context = new(FieldUi, ChallengeData: new("boats_en-gb", "Boats"));
        frame.Go(TakePhoto, parameters: new ScreenParameterTakePhoto { PlayLoopContext = context });
        var camera = (NavigationScreenTakePhoto)frame.View.GetScreenFromType(TakePhoto);
        Assert.True(camera.View.NoCamera.Active);
        var file = Path.Combine(Folders.Passing, "seen.png");
        using (var seen = new Texture(1280, 720)) SafeFile.Write(file, seen.ToPng());
        CameraFeed.PictureFile = file;
        HandClock.Advance(3);
        Assert.False(camera.View.NoCamera.Active);
        CameraFeed.PictureFile = null;
        HandClock.Advance(0.1);
        Assert.True(camera.View.NoCamera.Active);
        camera.CaptureButton.Click();
        frame.Settle();
        Assert.Equal((TakePhoto, 2), (frame.Controller.CurrentScreenType, data.GetUserCreationCount()));
        CameraFeed.PictureFile = file;
        HandClock.Advance(3);
        camera.CaptureButton.Click();
        frame.Settle();
        Assert.Equal((SaveCreation, 3), (frame.Controller.CurrentScreenType, data.GetUserCreationCount()));
        Assert.True(data.UserCreationHasPhoto(data.GetMostRecentUserCreationUid()));
        Assert.NotNull(screen.Photo.Texture);
        data.LoadUserCreationDataStore(); // as if the program had ended here
        Assert.Equal("boats_en-gb", data.GetUserCreation(data.GetMostRecentUserCreationUid())!.ChallengeId);
    }

    [Fact]
    public void An_enlarged_photo_is_still_on_its_card_after_closing()
    {
        var (photo, thumbnail) = CreationPhoto.Make(new Pixel[160 * 90], 160, 90, rotation: 0);
        data.UpdateUserCreationPhoto(uid, photo, thumbnail);
        Open(new(FieldUi, uid));
        screen.Header.CreationTitleInput.Text = "Mill";
        screen.Enlarge();
        frame.Settle();
        var large = (NavigationScreenCreationPhotoFullscreen)frame.View.GetScreenFromType(MyCreationPhotoFullScreen);
        Assert.Equal((MyCreationPhotoFullScreen, 160f / 90), (frame.Controller.CurrentScreenType, large.AspectRatioFitter.Ratio));
        large.Return();
        Assert.False(large.PhotoTarget.Texture!.IsGone); // the photo stays until the screen has faded out
        frame.Settle();
        Assert.Equal((SaveCreation, "Mill", 160),
            (frame.Controller.CurrentScreenType, screen.Header.CreationTitleInput.Text, screen.Photo.Texture!.Width));
    }

    [Fact]
    public void A_photo_has_the_cameras_pixels_and_a_small_copy()
    {
        const int width = 1278, height = 718;
        var pixels = new Pixel[width * height];
        pixels.AsSpan().Fill(new(0, 0, 255));
        pixels.AsSpan(0, pixels.Length / 2).Fill(new(255, 0, 0)); // the lower half
        foreach (var (rotation, below) in ((int, Pixel)[])[(0, new(255, 0, 0)), (90, new(255, 0, 0)), (180, new(0, 0, 255)),
            (270, new(0, 0, 255))])
        {
            var (photo, thumbnail) = CreationPhoto.Make(pixels, width, height, rotation);
            using var large = Texture.FromFile(photo.Bytes)!;
            using var small = Texture.FromFile(thumbnail.Bytes)!;
            Assert.Equal((width, height, 319, 179), (large.Width, large.Height, small.Width, small.Height));
            Assert.Equal((below, below), (large.Pixels()[0], small.Pixels()[0]));
        }
    }

    [Theory]
    [InlineData(0, "EnemyCrab ItemsStar GestureJump")]
    [InlineData(GameModeCodes.Gnarlok, "tiptoe-on EnemyCrab ItemsStar")]
    public void The_score_bar_shows_the_events_that_earned_most_coins(int gameMode, string shown)
    {
        LevelPlayGameEvent[] met = [Met(GameEvent.ItemsStar, 4), Met(GameEvent.EnemyCrab, 3), Met(GameEvent.GestureJump, 4),
            Met(GameEvent.EnemyCrab, 3), Met(GameEvent.AppGameModeCoins, 50)];
        var record = new LevelPlayGameEventCollection(gameMode, [new(figureModel: null, met)]);
        var (gameModes, events) = (GameModeEventDataCollection.Load(), GamePlayEventDataCollection.Load());
        Assert.True(screen.ScoreBar.Setup(record, new(FieldUi), gameModes, events));
        Assert.Equal(shown, string.Join(' ',
            screen.ScoreBar.GetTopGameEvents(3, record).Select(static highlight => highlight.SpriteAddress)));
        Assert.False(screen.ScoreBar.Setup(new(0, []), new(FieldUi), gameModes, events));

        static LevelPlayGameEvent Met(GameEvent kind, int coins) => new(kind, coins, 0, CustomBlockSetting.NotSet);
    }
}
