using System.Collections;
using App.Utility.Texts;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using ServiceSdk.Localization;

namespace App.UI.Texts;

/// <summary>Keeps the text field beside it as wide as its text; while it is empty, a little wider than its hint.</summary>
public sealed class InputResizeOnInput : Component
{
    private const float HintMargin = 30;

    private TextInput inputField = null!;
    private SizeHints layoutElement = null!;

    public void SetMinimumWidth()
    {
        if (inputField.Hint?.Get<Label>() is { } hint) layoutElement.Width = hint.PreferredSize(hint.Text).X + HintMargin;
    }

    public void ResizeInput(string currentValue)
    {
        if (inputField.Label is { } label) layoutElement.Width = label.PreferredSize(currentValue).X;
    }

    public void ResizeOnDeselect(string input)
    {
        if (input is "") SetMinimumWidth();
    }

    protected override void Created()
    {
        (inputField, layoutElement) = (Get<TextInput>()!, Get<SizeHints>()!);
        inputField.Changed += ResizeInput;
        inputField.Deselected += ResizeOnDeselect;
        LocalizationManagerFacade.OnLanguageChangedEvent += OnLanguageChanged;
    }

    protected override void Enabled() => Refresh();
    protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= OnLanguageChanged;

    private void OnLanguageChanged(Locale locale)
    {
        if (IsActiveAndOn) Run(RefreshLater());
    }

    private IEnumerator RefreshLater()
    {
        yield return null; // the hint may be notified of the new language after this
        Refresh();
    }

    /// <summary>Makes the field wide enough for the whole text, even if the hint is shorter.</summary>
    private void Refresh()
    {
        if (inputField.Text is "") SetMinimumWidth();
        else ResizeInput(inputField.Text);
    }
}
