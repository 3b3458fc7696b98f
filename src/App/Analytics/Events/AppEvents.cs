using Analytics.Events;
using Analytics.Events.ZEKO;
using App.Analytics.Contexts;
using App.Counts;
using App.Utility;
using static App.Analytics.AnalyticsConstants;

namespace App.Analytics.Events;

public sealed class ApplicationLifecycleEvent : GenericEvent
{
    public ApplicationLifecycleEvent(bool isVisible) => SetSchema(ApplicationLifecycleSchema).SetValue(IsVisibleKey, isVisible);

    public ApplicationLifecycleEvent WithIndex(int index)
    {
        SetValue(IndexKey, index);
        return this;
    }
}

public sealed class SkuAddedToDigitalCollectionEvent : GenericEvent
{
    public SkuAddedToDigitalCollectionEvent(string contentIdentifier) =>
        SetSchema(SkuAddedSchema).SetValue(SkuIdKeySnakeCase, contentIdentifier);
}

public sealed class LaunchAnalyticsEvent : GenericEvent
{
    public LaunchAnalyticsEvent(AppLaunchAnalyticsData launch) => SetSchema(LaunchAppSchema)
        .SetValue(LaunchCountKey, launch.LaunchCount).SetValue(FirstLaunchOfDayKey, launch.FirstLaunchOfDay)
        .SetCustomContext([new CoinCountContext(launch.CoinCount).Build()]);
}

public sealed class FigureConnectionEvent : HubConnectionEvent
{
    public FigureConnectionEvent(Status status, FigureAnalyticsData figure) : base(status) => AddCustomContexts(
    [
        new HubContext(figure.DeviceName, figure.FwVersion, figure.HwVersion).Build(),
        new FigureInfoContext(figure).Build(),
    ]);
}

public sealed class FigureFlashedEvent : GenericEvent
{
    public FigureFlashedEvent(FigureFlashingAnalyticsData flashing) => SetSchema(FigureFlashingSchema)
        .SetValue(FlashingTypeKey, flashing.FlashingType.ToString().ToLowerInvariant())
        .SetValue(FlashingTimeKey, flashing.FlashingTimeInSeconds)
        .SetCustomContext([new FigureInfoContext(flashing.FigureFrom).Build(), new FigureInfoContext(flashing.FigureTo).Build()]);
}

public sealed class LostInternetConnectionEvent : GenericEvent
{
    public LostInternetConnectionEvent(string? screenName)
    {
        SetSchema(InternetConnectionUpdateSchema).SetValue(InternetConnectionUpdateKey, "disconnected");
        if (screenName is not null) AddCustomContext(new ScreenViewContext(screenName, Guid.NewGuid().ToString()).Build());
    }
}

public sealed class TrainingEvent : GenericEvent
{
    public TrainingEvent(TrainingAnalyticsData training) => SetSchema(TrainingInfoSchema)
        .SetValue(SkuIdKey, training.SKU).SetValue(TrainingPositionKey, training.TrainingPosition)
        .SetValue(ExerciseCompletedKey, training.ExercisesCompleted).SetValue(ExerciseTotalKey, training.ExercisesTotal);
}

public sealed class UserContentSaveEvent : global::Analytics.Events.ZEKO.UserContentSaveEvent
{
    public UserContentSaveEvent(CreationAnalyticsData creation) => SetCustomContext([new UserCreationContext(creation).Build()]);
}

public sealed class ContentShareEvent : global::Analytics.Events.ZEKO.ContentShareEvent
{
    public ContentShareEvent(CreationAnalyticsData creation) => SetCustomContext([new UserCreationContext(creation).Build()]);
}

public sealed class UserContentDeleteEvent : GenericEvent
{
    public UserContentDeleteEvent() => SetSchema(UserContentDeleteSchema);
}

public sealed class PlayCompletedEvent : GenericEvent
{
    public PlayCompletedEvent(TelemoData play)
    {
        SetSchema(LevelPlayCompletionSchema).SetValue(LevelPlayCompletionTypeKey, play.LevelPlayCompletionType);
        SetValueIfUuidValid(ChallengeIdKey, play.ChallengeId);
        SetValue(PlayerCountKey, play.PlayerCount).SetCustomContext([new CoinCountContext(play.TotalCoins).Build()]);
    }

    private void SetValueIfUuidValid(string key, string? text) => SetValue(key, text.RemoveAdditionalSuffixFromUuid()?.ToString());
}

public sealed class OffLoadingCoinsEvent : GenericEvent
{
    public OffLoadingCoinsEvent(int coinCount) => SetSchema(OffloadingCoinsSchema).SetValue(CoinCountKey, coinCount);
}

public sealed class AccountFlowReturnEvent : GenericEvent
{
    public AccountFlowReturnEvent(bool wasLoginCompleted) =>
        SetSchema(AccountFlowReturnSchema).SetValue(FlowKey, "login").SetValue(FlowCompletion, wasLoginCompleted);
}
