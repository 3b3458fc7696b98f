using System.Collections;
using App.Utility.Texts;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Localization;

namespace App.UI.Layout;

/// <summary>
/// Repeats its layout once all contents have their sizes: when it is switched on, on request, and after a change of language.
/// </summary>
public sealed class ForceRebuildLayout : Component
{
    public void ForceRefresh()
    {
        if (IsActiveAndOn) Run(Rebuild());
    }

    protected override void Enabled()
    {
        LocalizationManagerFacade.OnLanguageChangedEvent += OnLanguageChanged;
        ForceRefresh();
    }

    protected override void Started() => ForceRefresh();
    protected override void Disabled() => LocalizationManagerFacade.OnLanguageChangedEvent -= OnLanguageChanged;

    private void OnLanguageChanged(Locale locale) => ForceRefresh();

    private IEnumerator Rebuild()
    {
        yield return Wait.EndOfFrame;
        Rect.LayoutNow();
    }
}
