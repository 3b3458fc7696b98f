/*
 * Names the storage keys, the request header and the test addresses that OstrelUtils and
 * ZorvOstrelService share, tied together by environment in ServiceQueries.
 */
using ModelToolkit.Settings;

namespace ModelToolkit.Ostrel;

public static class OstrelConstants
{
    /// <summary>
    /// Stored keychains are found by these names, so changing one leaves a keychain already saved
    /// under it out of reach.
    /// </summary>
    public const string AUTH_TOKEN_SETTING_KEY_CONTENT = "ZORV_AUTH_TOKEN_CONTENT";
    public const string AUTH_TOKEN_SETTING_KEY_QA = "ZORV_AUTH_TOKEN_QA";
    public const string AUTH_TOKEN_SETTING_KEY_PRODUCTION = "ZORV_AUTH_TOKEN_PRODUCTION";
    public const string OSTREL_HEADER_KEY = "X-ZEKO-EdgeAuth";

    private const string TestPath = "/api/v1/SpecialMaterials";

    public static string TEST_ZORV_SERVICE_CONTENT_URL => ContentHosts.Protected + TestPath;
    public static string TEST_ZORV_SERVICE_QA_URL => ContentHosts.Qa + TestPath;
    public static string TEST_ZORV_SERVICE_PRODUCTION_URL => ContentHosts.Production + TestPath;

    /// <summary>
    /// For each environment, the key under which its keychain is stored, and an address that the keychain must open. Other
    /// environments have none.
    /// </summary>
    public static IReadOnlyDictionary<ServiceBackend, (string StorageKey,
        Func<string> TestAddress)> ServiceQueries
    { get; } = new OrderedDictionary<ServiceBackend, (string, Func<string>)>
    {
        // The address is a function, so it is put together from ContentHosts at the time of the
        // test and not when the table is made.
        [ServiceBackend.PROTECTED] = (AUTH_TOKEN_SETTING_KEY_CONTENT, () => TEST_ZORV_SERVICE_CONTENT_URL),
        [ServiceBackend.QA] = (AUTH_TOKEN_SETTING_KEY_QA, () => TEST_ZORV_SERVICE_QA_URL),
        [ServiceBackend.PRODUCTION] = (AUTH_TOKEN_SETTING_KEY_PRODUCTION, () => TEST_ZORV_SERVICE_PRODUCTION_URL),
    };
}
