using App.Utility.Texts;
using Engine.Controls;
using Engine.Objects;
using ServiceSdk.Localization;

namespace App.UI.Texts;

/// <summary>
/// Keeps a label up to date whose text the program selects or composes in the user's language. For a fixed term use <see cref="Localize"/>.
/// </summary>
internal sealed class ComposedText : Component
{
    [Designed] private Func<string>? compose;

    internal void Show(Func<string> text)
    {
        compose = text;
        Refresh(default);
    }

    protected override void Created()
    {
        LocalizationManagerFacade.OnLanguageChangedEvent += Refresh;
        Refresh(default); // the language may have changed while this was switched off
    }

    protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= Refresh;

    private void Refresh(Locale locale)
    {
        if (compose is not null && Get<Label>() is { } label) label.Text = compose();
    }
}

internal static class ComposedTextExtensions
{
    /// <param name="text">Called again when the language has changed.</param>
    public static void ShowComposed(this Label label, Func<string> text) =>
        (label.Object.Get<ComposedText>() ?? label.Object.Add<ComposedText>()).Show(text);
}
