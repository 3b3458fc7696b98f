using Engine.Controls;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace ServiceSdk.Windows;

/// <summary>
/// Asks for the year of birth. A child is done then; a grown-up is asked which statistics may be collected. The window
/// can be left without an answer only if <see cref="CanBeLeft"/>.
/// </summary>
public sealed class AgeGate : SdkWindow
{
    internal const int MINIMUM_AGE = 18;
    private const double ClosingDelay = 0.3;

    private BirthYearPage yearPage = null!;
    private ConsentPage consentPage = null!;
    private Action<AgeGateResponseModel>? onClose;
    private AgeGateResponseModel response = new();
    private bool useParentalGate;
    private Tween? closing;

    internal bool CanBeLeft { set => BackButton!.Object.Active = value; }

    private static int ThisYear => Clock.LocalNow.Year;

    /// <summary>Opens the question. The callback of an earlier one without an answer is called with an undecided response.</summary>
    internal void Ask(Action<AgeGateResponseModel> callback, bool useParentalGate)
    {
        Answer(new());
        (onClose, this.useParentalGate) = (callback, useParentalGate);
        if (Object.Active) Opened();
    }

    protected override void Build()
    {
        PutFigure("pelto", Choose(720, 560));
        yearPage = Card.Put<BirthYearPage>("BirthYear");
        yearPage.Confirmed += Confirm;
        yearPage.PolicyAsked += () => ShowPolicy().Unawaited();
        consentPage = Card.Put<ConsentPage>("Consent");
        consentPage.Accepted += isAccepted =>
        {
            response = response with { AcceptedAnonymousAnalytics = isAccepted };
            // Leaves the user time to see the choice.
            closing?.Kill();
            closing = Tween.Later(ClosingDelay, Finish).On(this);
        };
        consentPage.EditAsked += () => Turn(() => Show(yearPage));
        PutBackButton(LineIcon.Cross);
    }

    protected override void ShowTexts()
    {
        yearPage.ShowTexts(Text);
        consentPage.ShowTexts(Text);
    }

    protected override void Opened()
    {
        closing?.Kill();
        EndTurn();
        response = new();
        yearPage.Begin(ThisYear);
        consentPage.Begin();
        Show(yearPage);
    }

    /// <summary>A window that is closed from outside reports an undecided response.</summary>
    protected override void Closed()
    {
        closing?.Kill();
        Answer(new());
    }

    private void Answer(AgeGateResponseModel answer)
    {
        var callback = onClose;
        onClose = null;
        callback?.Invoke(answer);
    }

    private void Confirm(int year)
    {
        var age = ThisYear - year;
        response = response with
        {
            BirthYear = year,
            Age = age,
            AgeStatus = age < Manager.AdultAge ? AgeGateStatus.Child : AgeGateStatus.Adult,
        };
        if (response.AgeStatus == AgeGateStatus.Child)
        {
            response = response with { AcceptedAnonymousAnalytics = false };
            Finish();
            return;
        }
        consentPage.Year = year;
        Turn(() => Show(consentPage));
    }

    private void Show(Component page)
    {
        (yearPage.Object.Active, consentPage.Object.Active) = (page == yearPage, page == consentPage);
        ShowTexts();
    }

    private void Finish()
    {
        response = response with { ResponseTimestamp = Clock.UtcNow };
        Manager.OnAgeGateClosedEvent(response);
        var (callback, answer) = (onClose, response);
        onClose = null;
        Manager.Close(this);
        callback?.Invoke(answer);
    }

    private async Task ShowPolicy()
    {
        if (useParentalGate && !await IsParent()) return;
        await Manager.OpenPrivacyPolicy();
    }

    private Task<bool> IsParent()
    {
        var answer = new TaskCompletionSource<bool>();
        Manager.ShowParentalGateModern(result => answer.TrySetResult(result == Result.IsParent), closeCurrent: false, hideCurrent: true);
        return answer.Task;
    }
}
