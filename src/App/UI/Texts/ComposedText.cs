using App.ZEKORootFacades;
using Engine.Controls;
using Engine.Objects;
using ServiceSdk.Localization;

namespace App.UI.Texts;

/// <summary>Keeps a text in the user's language that the program chooses or puts together. For a fixed term there is <see cref="Localize"/>.</summary>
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
        Refresh(default); // it may have changed before
    }

    protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= Refresh;

    private void Refresh(Locale locale)
    {
        if (compose is not null && Get<Label>() is { } label) label.Text = compose();
    }
}

internal static class ComposedTextExtensions
{
    /// <param name="text">Asked again when the language has changed.</param>
    public static void ShowComposed(this Label label, Func<string> text) => (label.Object.Get<ComposedText>() ?? label.Object.Add<ComposedText>()).Show(text);
}
