using App.Creations.Own;
using App.Creations.Saving;
using App.Data;
using App.Tests.UI.Navigation;
using App.UI.Navigation;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.Creations;

public sealed class SavedCreationTests
{
    [Fact]
    public void A_tap_opens_the_creation_that_was_saved_last()
    {
        using var frame = new Frame().PutUsual();
        frame.Put(UiScreenType.LocalUserCreationContent, UiScreenDisplayLayer.Overlay);
        frame.Open();
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        frame.Go(UiScreenType.FieldUi);
        var data = Services.Current!.Get<IDataManager>();

        Tap();
        Assert.Equal(UiScreenType.FieldUi, frame.Controller.CurrentScreenType); // no creation has been saved yet

        foreach (var coins in new[] { 1, 2 }) Save(coins);
        data.DeleteUserCreation(data.GetUserCreations().First().Key);
        HandClock.Turn(TimeSpan.FromHours(-1)); // the end of summer time
        Save(77); // reuses the uid of the deleted creation
        Tap();
        var parameters = Assert.IsType<ScreenParameterUserCreation>(frame.Model.CurrentParameters);
        Assert.Equal((77, UiScreenType.FieldUi), (parameters.MoskInspirationContentData!.VessaroCoinScore, parameters.ReturnScreenType));

        void Save(int coins)
        {
            HandClock.Advance(1);
            data.SaveNewUserCreationCoinsOnly(coins);
        }

        void Tap()
        {
            var screen = frame[UiScreenType.FieldUi];
            screen.ShowNotification(NotificationIdentifier.CreationHasBeenSaved);
            var shown = screen.Object.AllBelow<CreationHasBeenSavedNotification>(Inactive.Include).Single();
            HandClock.Advance(0.9);
            Assert.False(shown.Object.Active);
            HandClock.Advance(0.5);
            Hand.Tap(shown.Rect);
            frame.Settle();
            Assert.False(shown.Object.Active);
        }
    }
}
