using System.Collections;
using App.AccountService;
using App.Counts;
using App.Data.UserCreations;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Popups;
using App.Utility;
using Engine.Injection;
using Engine.Time;

namespace App.Creations.Own;

/// <summary>Deletes a creation after a question. Only grown-ups delete what another child has made.</summary>
public sealed class CreationRemoval(CreationRoom creations, INavigationModel navigationModel, IParentalGateUtility parentalGate)
{
    /// <summary>Returns null if nobody else has made the creation.</summary>
    public string? TellMaker(int uid) => !creations.IsOthers(uid, out var maker) ? null
        : maker is null ? "MOSK_CREATIONS/Delete Somebodys".Localize()
        : "MOSK_CREATIONS/Delete Others".LocalizeAndReplacePlaceholders(maker);

    /// <param name="leave">Leaves the creation's page, just before there is nothing to show on it.</param>
    /// <param name="keep">What follows "Keep it", once the question has closed.</param>
    public ButtonData[] Answers(int uid, Action leave, Action? keep = null)
    {
        var answers = PopupAnswers.Make(ButtonStyle.ButtonStyleType.Alert, "MOSK_CREATIONS/Delete Confirm",
            () => Routine.Start(Delete(uid, leave)), "MOSK_CREATIONS/Delete Deny");
        if (keep is not null) answers[^1].Action = () => Routine.Start(Keep(keep));
        return answers;
    }

    private IEnumerator QuestionCloses()
    {
        yield return null;
        yield return Wait.Until(() => !navigationModel.IsInTransition());
    }

    private IEnumerator Keep(Action keep)
    {
        yield return QuestionCloses();
        keep();
    }

    /// <summary>The user sees the creation disappear.</summary>
    private IEnumerator Delete(int uid, Action leave)
    {
        yield return QuestionCloses();
        if (creations.IsOthers(uid, out _))
        {
            var answer = parentalGate.CheckIfParent();
            yield return answer;
            if (!answer.Result) yield break;
        }
        if (creations.GetUserCreation(uid) is null) yield break; // the answer was pressed twice
        leave();
        creations.DeleteUserCreation(uid);
        AnalyticsEventBus.DeleteUserCreationEvent.Publish();
    }
}

internal sealed class CreationRemovalInstaller : Installer
{
    public override void InstallBindings() => Bind<CreationRemoval>();
}
