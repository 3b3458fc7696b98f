using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ServiceSdk.Configuration;
using ServiceSdk.Http;
using ServiceSdk.Sessions;

namespace ServiceSdk.AppState;

internal sealed class AppStateService(IHttpService http, ISession session, ConfigurationManager configuration) : IAppStateService
{
    private const string _apiAppState = "api/v1", _getPostState = "/state", _friends = "/friends";

    private readonly IHttpService _httpService = http;
    private readonly ISession _session = session;
    private readonly ConfigurationManager _configurationManager = configuration;

    private string Address => _configurationManager.Endpoint("appstateservice") + _apiAppState + _getPostState;
    private string Experience => _configurationManager.ApplicationConfiguration!.Experience.ToLowerInvariant();

    /// <summary>Does nothing: the service is ready when it is made.</summary>
    public void Initialize() { }

    public async Task<bool> UpdateState(string stateName, JObject json, float timeoutInSeconds)
    {
        var body = new JObject
        {
            ["experience"] = Experience,
            ["stateType"] = stateName.ToLowerInvariant(),
            ["content"] = json.DeepClone(),
        };
        var answer = await _httpService.Post(Address, body.ToString(Formatting.Indented), headers: GenerateHeaders(), authenticate: true,
            timeoutInSeconds: timeoutInSeconds);
        return answer.StatusCode is >= 200 and <= 299;
    }

    public async Task<AppStateModel?> DownloadState(string stateName, float timeoutInSeconds) =>
        await Download(Address, stateName, timeoutInSeconds) switch
        {
            null => null,
            { Type: JTokenType.Null } or JValue { Value: "" } => new(),
            JObject data => Read(data),
            // If such an answer counted as an empty state, the app would write over the stored one.
            _ => throw new JsonException($"The service's answer holds no state {stateName}."),
        };

    public async Task<IReadOnlyList<AppStateModel>> DownloadFriendsState(string stateName, string friendId, float timeoutInSeconds) =>
        await Download($"{Address}{_friends}/{Uri.EscapeDataString(friendId)}", stateName, timeoutInSeconds) is JArray states
            ? [.. states.Select(Read)]
            : [];

    /// <summary>The stored data of that name: a null token if the service has none, and null if it gave no proper answer.</summary>
    private async Task<JToken?> Download(string address, string stateName, float timeoutInSeconds)
    {
        var query = new Pairs { ["experience"] = Experience, ["stateType"] = stateName.ToLowerInvariant() };
        var answer = await _httpService.Get(address, query, GenerateHeaders(), authenticate: true, timeoutInSeconds);
        if (answer is not { StatusCode: 200, Data: { Length: > 0 } text }) return null;
        using var reader = new JsonTextReader(new StringReader(text)) { DateParseHandling = DateParseHandling.None };
        return JObject.Load(reader)["data"] ?? JValue.CreateNull();
    }

    private static AppStateModel Read(JToken state) =>
        state.ToObject<AppStateModel>(JsonSerializer.Create(PrivateSettersContractResolver.Settings))!;

    private Pairs GenerateHeaders() => new()
    {
        ["Content-Type"] = "application/json",
        ["Accept"] = "application/json",
        ["Authorization"] = "Bearer " + _session.AccessToken,
    };
}
