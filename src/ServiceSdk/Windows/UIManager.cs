using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using Newtonsoft.Json;
using ServiceSdk.Configuration;
using ServiceSdk.Http;
using ServiceSdk.Localization;
using ServiceSdk.Sessions;
using ServiceSdk.Settings;

namespace ServiceSdk.Windows;

/// <summary>
/// The account service's own windows, one above the other and all before the app, and what the user has answered in them.
/// </summary>
[Template]
public sealed class UIManager : Component
{
    private const int InFront = 5_000;
    private const string AnswerKey = "agegateresponse";
    private static readonly TimeSpan anonymousAnswerHolds = TimeSpan.FromDays(14);

    private readonly List<SdkWindow> stack = [];
    private readonly Dictionary<ApplicationConfigurationGuard.State, Alert> alerts = [];
    private ISettingsStorage storage = null!;
    private ISession? session;
    private ConfigurationManager? configuration;
    private AgeGateResponseModel answer = new();
    private ParentalGate? parentalGate;
    private AgeGate? ageGate;
    private PrivacyPolicyWindow? policy;

    /// <summary>Raised when another answer to the age gate has been stored.</summary>
    public event Action? OnAgeGateAnswerChanged;

    internal LocalizationManager Texts { get; private set; } = null!;

    internal bool HasOpenWindow => stack.Count > 0 || alerts.Values.Any(static alert => alert.IsOpen);

    /// <summary>Users below this age count as children.</summary>
    internal int AdultAge =>
        configuration?.ApplicationConfiguration?.CustomValues.GetValueOrDefault("agegateoverride") is { } age
            && int.TryParse(age.ToString(), out var years)
            ? years : AgeGate.MINIMUM_AGE;

    /// <summary>Has to be called before any window can open.</summary>
    public void Initialize(LocalizationManager texts, ISettingsStorage storage, ISession? session = null,
        ConfigurationManager? configuration = null)
    {
        Texts = texts;
        this.storage = storage;
        this.session = session;
        this.configuration = configuration;
        answer = Read(storage.GetString(AnswerKey, "")) ?? new();
    }

    /// <summary>Asks for a grown-up. An earlier caller without an answer gets the present result.</summary>
    public void ShowParentalGateModern(Action<Result> resultCallback, bool closeCurrent, bool hideCurrent)
    {
        parentalGate ??= Make<ParentalGate>();
        parentalGate.Ask(resultCallback);
        Show(parentalGate, closeCurrent, hideCurrent);
    }

    /// <summary>Asks for the year of birth, and a grown-up for consent to statistics.</summary>
    /// <param name="useParentalGate">Whether only grown-ups may read the privacy policy.</param>
    public void OpenAgeGateWindow(Action<AgeGateResponseModel> onComplete, bool closeCurrent, bool useParentalGate)
    {
        ageGate ??= Make<AgeGate>();
        ageGate.Ask(onComplete, useParentalGate);
        Show(ageGate, closeCurrent, hideCurrent: true);
        ageGate.CanBeLeft = false;
    }

    /// <summary>As above, but the user can go back; the stored answer stays then.</summary>
    public void OfferAgeGateWindow(Action<AgeGateResponseModel> onComplete, bool closeCurrent, bool useParentalGate)
    {
        OpenAgeGateWindow(onComplete, closeCurrent, useParentalGate);
        ageGate!.CanBeLeft = true;
    }

    /// <summary>Completes when the policy has been read. It comes with the program, and needs no network.</summary>
    public Task OpenPrivacyPolicy()
    {
        policy ??= Make<PrivacyPolicyWindow>();
        Show(policy, closeCurrent: false, hideCurrent: true);
        return policy.Reading;
    }

    public void CloseCurrentWindow()
    {
        if (stack is [.., var top]) Close(top);
    }

    public void CloseWindows()
    {
        foreach (var window in stack.AsEnumerable().Reverse().ToArray()) Close(window);
    }

    /// <summary>The answer of a user without an account is valid for two weeks.</summary>
    public AgeGateStatus GetAgeGateStatus() =>
        !string.IsNullOrEmpty(session?.AccessToken) || answer.ResponseTimestamp > Clock.UtcNow - anonymousAnswerHolds
            ? answer.AgeStatus
            : AgeGateStatus.Undecided;

    /// <summary>True as long as the answer is valid; after that a grown-up has to be asked again.</summary>
    public bool HasAgeGateTrackingConsent() => answer.AcceptedAnonymousAnalytics && GetAgeGateStatus() != AgeGateStatus.Undecided;
    public void GrantAgeGateTrackingConsent() => OnAgeGateClosedEvent(answer with { AcceptedAnonymousAnalytics = true });
    public void RevokeAgeGateTrackingConsent() => OnAgeGateClosedEvent(answer with { AcceptedAnonymousAnalytics = false });

    public void OnAgeGateClosedEvent(AgeGateResponseModel response)
    {
        answer = response;
        storage.SetString(AnswerKey, JsonConvert.SerializeObject(response));
        OnAgeGateAnswerChanged?.Invoke();
    }

    /// <summary>Shows the alert in front of all windows, also those that open later.</summary>
    public void ShowAlert(ApplicationConfigurationGuard.State kind, string title, string message)
    {
        if (!alerts.TryGetValue(kind, out var alert)) alerts[kind] = alert = Make<Alert>();
        alert.Open();
        alert.Say(title, message);
    }

    public void CloseAlert(ApplicationConfigurationGuard.State kind)
    {
        if (alerts.GetValueOrDefault(kind) is { IsOpen: true } alert) alert.Close();
    }

    private T Make<T>() where T : SdkWindow, new()
    {
        var window = new SceneObject(typeof(T).Name, Object) { Active = false };
        window.Rect.Fill();
        return window.Add<T>(made => made.Manager = this);
    }

    private void Show(SdkWindow window, bool closeCurrent, bool hideCurrent)
    {
        if (stack is [.., var top] && top != window)
        {
            if (closeCurrent)
            {
                stack.Remove(top);
                top.Close();
            }
            else if (hideCurrent) top.Hide();
        }
        var isOpen = stack.Remove(window);
        stack.Add(window);
        window.Object.ChildIndex = int.MaxValue;
        foreach (var alert in alerts.Values) alert.Object.ChildIndex = int.MaxValue;
        if (isOpen) window.Show();
        else window.Open();
    }

    internal void Close(SdkWindow window)
    {
        if (!stack.Remove(window)) return;
        window.Close();
        // A listener may have opened the next window already.
        if (stack is [.., var top]) top.Show();
    }

    protected override void Created() => Scenes.Keep(Object);

    protected override void EachFrame()
    {
        // what lies below must not go back too
        if (stack is [.., var top] && !Dialog.IsOpen && Keys.TakeStroke(Key.Escape)) top.BackButton?.Click();
    }

    private static UIManager Make()
    {
        var canvas = Canvas.New(nameof(UIManager), InFront).Object;
        canvas.Add<CanvasScale>(); // measured in points
        return canvas.Add<UIManager>();
    }

    private static AgeGateResponseModel? Read(string json)
    {
        try { return JsonConvert.DeserializeObject<AgeGateResponseModel>(json, PrivateSettersContractResolver.Settings); }
        catch (JsonException) { return null; } // the question is asked again
    }
}
