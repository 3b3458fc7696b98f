using System.Collections;
using App.Utility.Texts;
using Engine;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Localization;

namespace App.UI.Texts;

/// <summary>Repeats the layout of its rectangle after a change of language, which changes the sizes of the texts.</summary>
public sealed class LocaleChangedRebuilder : Component
{
    private Routine? rebuildRoutine;
    private bool hasReceivedLanguageEventWhenDeactivated;

    public void StartRebuild(Locale locale)
    {
        if (!IsActiveAndOn)
        {
            hasReceivedLanguageEventWhenDeactivated = true;
            return;
        }
        rebuildRoutine?.Stop();
        rebuildRoutine = Routine.Start(RebuildLayout());
    }

    protected override void Created() => LocalizationManagerFacade.OnLanguageChangedEvent += StartRebuild;
    protected override void Started() => StartRebuild(default);
    protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= StartRebuild;

    protected override void Enabled()
    {
        if (hasReceivedLanguageEventWhenDeactivated) StartRebuild(default);
    }

    private IEnumerator RebuildLayout()
    {
        yield return Wait.EndOfFrame; // all texts have their new sizes by then
        if (!this.Exists()) yield break;
        Rect.LayoutNow();
        hasReceivedLanguageEventWhenDeactivated = false;
    }
}
