using App.Utility;
using App.Utility.Texts;
using Engine.Controls;
using Engine.Objects;
using Foundation.Logging;
using ServiceSdk.Localization;

namespace App.UI.Texts;

/// <summary>Keeps the label beside it in the user's language.</summary>
public sealed class Localize : Component
{
    private static readonly IMoskLogger logger = new MoskLogger<Localize>();
    [Designed] private string term = "";

    /// <summary>The initial term, set by templates.</summary>
    public string Term { get => term; set => term = value; }

    public void SetTerm(string term)
    {
        this.term = term;
        var text = term.Localize();
        if (text is "") logger.Error($"Term returned no text: {term}");
        else if (Get<Label>() is { } label) label.Markup = text;
    }

    protected override void Created()
    {
        if (term.Length > 0) SetTerm(term); // other labels get their term later
        LocalizationManagerFacade.OnLanguageChangedEvent += Refresh;
    }

    protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= Refresh;

    private void Refresh(Locale locale)
    {
        if (term.Length > 0) SetTerm(term);
    }
}
