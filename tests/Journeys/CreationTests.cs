using App.Data;
using App.Figures;
using App.Figures.Connecting;
using App.UI.Navigation;
using App.UI.Notifications;
using Desktop.Bench;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;

namespace Journeys;

/// <summary>A child keeps what it has built and played.</summary>
public sealed class CreationTests
{
    private static IDataManager Data => Services.Current!.Get<IDataManager>();

    private static void WaitFor(Journey journey, UiScreenType screen) => journey.WaitFor($"{screen} is there", () =>
        Services.Current?.Find<INavigationController>()?.CurrentScreenType == screen && !Journey.IsChangingScreen);

    [Theory]
    [InlineData("tablet", true)]
    [InlineData("phone", false)] // the program ends before the child has saved
    public void What_was_photographed_after_a_level_is_there_the_next_day(string device, bool isSaved)
    {
        var home = Directory.CreateTempSubdirectory("companion-photographer-").FullName;
        try
        {
            using (var today = new Journey(DeviceModel.ByName(device), data: home))
            {
                today.Tap("Intro/Start");
                WaitFor(today, UiScreenType.FieldUi);
                Play(today);
                today.Tap("Next");
                WaitFor(today, UiScreenType.SaveCreation);
                today.Keep("creation-without-photo-" + device);
                CameraScene.Hold("81301");
                today.Tap("SaveCreation/Card/Photo");
                WaitFor(today, UiScreenType.TakePhoto);
                HandClock.Advance(1);
                today.Keep("take-photo-" + device);
                today.Tap("Capture");
                WaitFor(today, UiScreenType.SaveCreation);
                if (isSaved)
                {
                    today.Tap("EditTitle");
                    Hand.Type("Mika\u2019s mill ★");
                    today.Keep("save-creation-" + device);
                    today.Tap("SaveCreation/Save");
                    WaitFor(today, UiScreenType.FieldUi);
                    today.WaitFor("the child is told", () => Scenes.FindAny<CreationHasBeenSavedNotification>() is not null, seconds: 5);
                    HandClock.Advance(1);
                    today.Keep("creation-saved-" + device);
                }
            }
            using var tomorrow = new Journey(DeviceModel.ByName(device), data: home);
            tomorrow.Find("Intro/Start");
            var creation = Assert.Single(Data.GetUserCreations()).Value;
            Assert.Equal((isSaved ? "Mika's mill " : "My creation", 3), (creation.Title, creation.CoinCount));
            Assert.True(Data.LoadUserCreationPhoto($"{creation.GetUID()}", out var photo));
            using var picture = Texture.FromFile(photo.Bytes)!;
            Assert.Equal((1280, 720), (picture.Width, picture.Height));
        }
        finally { Directory.Delete(home, recursive: true); }
    }

    private static void Play(Journey journey)
    {
        var pelto = journey.Toys.Pelto;
        pelto.SwitchOn();
        Services.Current!.Get<IConnectionStateManager>().ConnectToNearestDevice(journey);
        journey.WaitFor("the figure is connected", () => Services.Current.Get<IFigureModelManager>().FigureModels.Count == 1, seconds: 60);
        pelto.StartLevel();
        WaitFor(journey, UiScreenType.LevelPlayScreen);
        for (var i = 0; i < 3; i++)
        {
            pelto.CollectCoin();
            HandClock.Advance(1);
        }
        pelto.Finish();
        WaitFor(journey, UiScreenType.LevelPlayRecap);
    }
}
