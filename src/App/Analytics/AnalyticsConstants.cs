/*
 * Fixes the names under which usage data is reported: Iglu schema URIs tell which definition a
 * piece of data follows, and keys name the fields inside it. The context classes import these
 * constants statically and pair one schema with the keys it needs; nothing here records which key
 * belongs to which schema. Some keys serve several schemas, so a new value changes all contexts
 * that add it. The compiler can't notice a string that differs from its schema, so the spelling
 * has to match letter for letter.
 */
namespace App.Analytics;

/// <summary>Schemas and keys of the app's own events and contexts.</summary>
public static class AnalyticsConstants
{
    /// <summary>
    /// Iglu URIs are made of vendor, name, format and version, here orvant.mosk,
    /// user_creation_info, jsonschema and 1-0-0. The version is part of the reference, so moving to
    /// another version of a schema means changing the value here.
    /// </summary>
    public const string UserCreationSchema = "iglu:orvant.mosk/user_creation_info/jsonschema/1-0-0";
    /// <summary>
    /// The vendor is Snowplow rather than the app, so that schema dictates the fields;
    /// ScreenViewContext fills in name and id.
    /// </summary>
    public const string ScreenViewSchema = "iglu:com.snowplowanalytics.mobile/screen_view/jsonschema/1-0-0";
    public const string HubSchema = "iglu:orvant/hub/jsonschema/1-0-0";
    public const string FigureInfoSchema = "iglu:orvant.mosk/figure_info/jsonschema/1-0-0";
    public const string CoinCountSchema = "iglu:orvant.mosk/coin_count/jsonschema/1-0-0";
    public const string AccountFlowReturnSchema = "iglu:orvant/account_flow_return/jsonschema/1-0-0";
    public const string AccountFlowEntrySchema = "iglu:orvant/account_flow_entry/jsonschema/1-0-0";
    public const string ApplicationLifecycleSchema = "iglu:com.snowplowanalytics.mobile/application_lifecycle/jsonschema/1-0-0";
    public const string FigureFlashingSchema = "iglu:orvant.mosk/figure_flashing/jsonschema/1-0-0";
    public const string LaunchAppSchema = "iglu:orvant.mobile/launch_app/jsonschema/1-0-0";
    public const string InternetConnectionUpdateSchema = "iglu:orvant.mosk/internet_connection_update/jsonschema/1-0-0";
    public const string LevelPlayCompletionSchema = "iglu:orvant.mosk/level_play_completion/jsonschema/1-0-0";
    public const string SkuAddedSchema = "iglu:orvant.mosk/sku_added/jsonschema/1-0-0";
    public const string TrainingInfoSchema = "iglu:orvant.mosk/training_info/jsonschema/1-0-0";
    public const string UserContentDeleteSchema = "iglu:orvant/user_content_delete/jsonschema/1-0-0";
    public const string Title = "title";
    public const string PlayChallengeIdKey = "playChallengeId";
    public const string ChallengeIdKey = "challengeId";
    public const string CreationCountKey = "creationCount";
    public const string ScoreKey = "score";
    public const string HasPhotoKey = "hasPhoto";
    public const string CoinCountKey = "coinCount";
    /// <summary>
    /// Used for figures and hubs alike, as is the hardware key below: renaming it for one renames
    /// it for the other.
    /// </summary>
    public const string FirmwareVersionKey = "fwVersion";
    public const string HardwareVersionKey = "hwVersion";
    public const string AssetPackVersionKey = "apVersion";
    public const string GameEngineVersionKey = "geVersion";
    /// <summary>
    /// Holds the kind of figure, not a version: FigureInfoContext stores FigureType under it.
    /// </summary>
    public const string FigureTypeVersionKey = "figureType";
    public const string FigureUniqueIdKey = "figureUniqueId";
    public const string NameKey = "name";
    public const string IdKey = "id";
    public const string FlowKey = "flow";
    public const string FlowCompletion = "flowCompletion";
    public const string IsVisibleKey = "isVisible";
    public const string IndexKey = "index";
    public const string FlashingTypeKey = "index";
    public const string FlashingTimeKey = "flashingTime";
    public const string LaunchCountKey = "launchCount";
    public const string FirstLaunchOfDayKey = "firstLaunchOfDay";
    public const string InternetConnectionUpdateKey = "internetConnectionUpdate";
    public const string LevelPlayCompletionTypeKey = "levelPlayCompletionType";
    public const string PlayerCountKey = "playerCount";
    /// <summary>
    /// JSON names are case-sensitive and literal, so sku_id and skuId are two different fields and
    /// can't replace each other.
    /// </summary>
    public const string SkuIdKeySnakeCase = "sku_id";
    public const string SkuIdKey = "skuId";
    public const string TrainingPositionKey = "trainingPosition";
    public const string ExerciseCompletedKey = "exercisesCompleted";
    public const string ExerciseTotalKey = "exercisesTotal";
    public const string OffloadingCoinsSchema = "iglu:orvant.mosk/offloading_coins/jsonschema/1-0-0";
}
