/*
 * Turns app data into contexts for analytics. Each constructor hands its values to the inherited
 * DoAdd under keys from AnalyticsConstants, and the Schema override names the definition that
 * these keys have to fit. Keys and schema therefore have to be changed together.
 */
using Analytics.Contexts;
using App.Counts;
using App.Utility;
using static App.Analytics.AnalyticsConstants;

namespace App.Analytics.Contexts;

public sealed class CoinCountContext : AbstractContext<CoinCountContext>
{
    public CoinCountContext(int coinCount) => DoAdd(CoinCountKey, coinCount);
    protected override string Schema => CoinCountSchema;
}

public sealed class FigureInfoContext : AbstractContext<FigureInfoContext>
{
    public FigureInfoContext(FigureAnalyticsData figure)
    {
        DoAdd(FirmwareVersionKey, figure.FwVersion);
        DoAdd(HardwareVersionKey, figure.HwVersion);
        DoAdd(AssetPackVersionKey, figure.APVersion);
        DoAdd(GameEngineVersionKey, figure.GeVersion);
        // Lower case makes "Fire" and "FIRE" count as one type. The invariant culture keeps the
        // result equal on all devices; by Turkish rules "FIRE" would become "fıre".
        DoAdd(FigureTypeVersionKey, figure.FigureType.ToLowerInvariant());
        DoAdd(FigureUniqueIdKey, figure.FigureUniqueId);
    }

    protected override string Schema => FigureInfoSchema;
}

public sealed class HubContext : AbstractContext<HubContext>
{
    /// <summary>
    /// Null parts are passed on to DoAdd as they are, without a substitute text.
    /// </summary>
    public HubContext(string? name, string? firmwareVersion, string? hardwareVersion)
    {
        DoAdd(NameKey, name);
        DoAdd(FirmwareVersionKey, firmwareVersion);
        DoAdd(HardwareVersionKey, hardwareVersion);
    }

    protected override string Schema => HubSchema;
}

public sealed class ScreenViewContext : AbstractContext<ScreenViewContext>
{
    /// <summary>
    /// Both arguments are strings, so the compiler won't notice if they are swapped.
    /// </summary>
    public ScreenViewContext(string name, string id)
    {
        DoAdd(NameKey, name);
        DoAdd(IdKey, id);
    }

    protected override string Schema => ScreenViewSchema;
}

public sealed class UserCreationContext : AbstractContext<UserCreationContext>
{
    public UserCreationContext(CreationAnalyticsData creation)
    {
        DoAdd(Title, creation.Title);
        // If no UUID can be obtained from the text, DoAdd is still called, with null as the value.
        AddUuidIfValid(ChallengeIdKey, creation.ChallengeId);
        AddUuidIfValid(PlayChallengeIdKey, creation.PlayChallengeId);
        DoAdd(CreationCountKey, creation.CreationCount);
        DoAdd(ScoreKey, creation.Score);
        DoAdd(HasPhotoKey, creation.HasPhoto);
    }

    protected override string Schema => UserCreationSchema;

    /// <summary>Adds the identifier without any suffix, such as a language.</summary>
    private void AddUuidIfValid(string key, string? text) => DoAdd(key, text.RemoveAdditionalSuffixFromUuid()?.ToString());
}
