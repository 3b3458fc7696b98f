using App.Utility;
using App.Utility.Texts;
using Engine.Controls;
using Engine.Objects;
using Foundation.Logging;
using ServiceSdk.Localization;

namespace App.Field.Scanning;

/// <summary>A sentence with an element between its two parts. The translation contains a marker at that place.</summary>
public sealed class ScanToAddNotification : Component
{
    private const string Term = "MOSK_UI/Scan Popup Label Fennix figure", Marker = "[$]";
    private static readonly IMoskLogger logger = new MoskLogger<ScanToAddNotification>();

    [field: Designed] public Label FirstLabel { get; set; } = null!;
    [field: Designed] public Label SecondLabel { get; set; } = null!;

    protected override void Enabled()
    {
        LocalizationManagerFacade.OnLanguageChangedEvent += OnLanguageChanged;
        ShowText();
    }

    protected override void Disabled() => LocalizationManagerFacade.OnLanguageChangedEvent -= OnLanguageChanged;

    private void OnLanguageChanged(Locale locale) => ShowText();

    private void ShowText()
    {
        if (Term.Localize().Split(Marker) is [var before, var after]) (FirstLabel.Text, SecondLabel.Text) = (before, after);
        else logger.Error("Incorrect amount of " + Marker + " in " + Term);
    }
}
