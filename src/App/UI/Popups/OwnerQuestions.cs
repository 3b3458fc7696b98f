using System.Collections;
using App.AccountService;
using App.UI.Navigation;
using Engine.Time;

namespace App.UI.Popups;

/// <summary>
/// Asks about somebody's things: whether to delete or to share them. Behind an open question its user may sign out, and another one in. An
/// answer then has no effect, and the question is asked anew, about the things of whoever is signed in now.
/// </summary>
public sealed class OwnerQuestions(INavigationController navigationController, ILoginUtility login, IProfileServiceFacade profile)
{
    /// <summary>In these seconds a tap on a question that has come anew still belongs to the one before, which looked alike.</summary>
    private const double SecondsToNotice = 1;

    /// <summary>Empty if nobody is signed in.</summary>
    private string Owner => login.IsAuthenticated ? profile.CurrentUser : "";

    /// <param name="describe">Called for each asking; null if there is nothing to ask any more.</param>
    public void Ask(Func<ScreenParameterPopup?> describe) => Ask(describe, Clock.RealNow);

    private void Ask(Func<ScreenParameterPopup?> describe, double noticed)
    {
        if (describe() is not { } question) return;
        var (owner, screen) = (Owner, navigationController.CurrentScreenType);
        foreach (var button in question.ButtonsData)
        {
            if (button.Action is not { } answer) continue;
            button.Action = () =>
            {
                if (owner == Owner && Clock.RealNow >= noticed) answer();
                else Routine.Start(AskAnew(screen, describe));
            };
        }
        navigationController.RequestChangeScreen(UiScreenType.Popup, TransitionConfigType.None, TransitionConfigType.PopupIn, question);
    }

    private IEnumerator AskAnew(UiScreenType screen, Func<ScreenParameterPopup?> describe)
    {
        yield return null; // the popup closes first
        yield return Wait.Until(() => navigationController.CanChangeScreen(UiScreenType.Popup));
        if (navigationController.CurrentScreenType == screen) Ask(describe, noticed: Clock.RealNow + SecondsToNotice);
    }
}
