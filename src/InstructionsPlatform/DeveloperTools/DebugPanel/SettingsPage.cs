using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using InstructionsPlatform.Chrome.Popups;

namespace InstructionsPlatform.DeveloperTools.DebugPanel;

/// <summary>Shows the debug switches, a field to go to any step, and the options that other components have registered.</summary>
internal sealed class SettingsPage : DebugPage
{
    private const float RowHeight = 36;

    private readonly List<(DebugFeature Feature, Toggle Toggle)> toggles = [];
    private SceneObject? buttons;

    public override void Refresh()
    {
        foreach (var (feature, toggle) in toggles) toggle.SetSilently(Data.IsDebugFeatureOn(feature));
    }

    public void AddButton(string text, Action onClick)
    {
        buttons ??= PutCard("Tools");
        var button = buttons.PutSmallButton(text, text);
        button.Object.Add<SizeHints>(static hints => hints.Height = RowHeight);
        button.Clicked += onClick;
    }

    protected override void Created()
    {
        var switches = PutCard("Switches");
        PutToggle(switches, DebugFeature.SkipTransitions, "Skip transitions");
        PutToggle(switches, DebugFeature.SkipConfetti, "Skip confetti");
        PutToggle(switches, DebugFeature.SkipFullscreenEop, "Never all parts on the whole screen");
        PutToggle(switches, DebugFeature.DisableOdr, "Draw each frame anew");

        var step = PutRow(PutCard("Go to step"));
        var input = step.PutSmallTextInput("Step", "Number or name");
        (input.Object.Get<SizeHints>()!.Height, input.Object.Get<SizeHints>()!.FlexibleWidth) = (RowHeight, 1);
        var go = step.PutSmallButton("Go", "Go");
        go.Object.Add<SizeHints>(static hints => (hints.MinWidth, hints.Width, hints.Height) = (72, 72, RowHeight));
        go.Clicked += () =>
        {
            Panel.GoToStep(input.Text.ToUpperInvariant());
            input.SetSilently("");
        };

        if (Panel.LocalizationService is { } texts)
        {
            var locales = texts.GetAllLocales();
            var language = PutChoice("Language", [.. locales.Select(static locale => locale.NativeName)]);
            language.SetSilently(Math.Max(0, locales.ToList().FindIndex(locale => locale.Name == texts.GetCurrentLocaleCode())));
            language.Changed += place => texts.SetCurrentLocale(locales[place]);
        }
        string[] names = [.. Templates.NamesBelow(PopupData.Folder)];
        var popups = PutChoice("Pop-ups", ["Show one …", .. names]);
        popups.Changed += place =>
        {
            if (place == 0) return;
            popups.SetSilently(0);
            Panel.ShowPopup(names[place - 1]);
        };
        AddButton("Unlock all paths", Panel.UnlockPaths);
    }

    private static SceneObject PutRow(SceneObject card) => card.Put<Row>("Row", static row =>
    {
        row.Spacing = 8;
        row.Align = Align.Left;
    }).Object;

    private DropDown PutChoice(string title, IReadOnlyList<string> options)
    {
        var choice = PutCard(title).PutSmallDropDown(title, options);
        choice.Object.Get<SizeHints>()!.Height = RowHeight;
        return choice;
    }

    private void PutToggle(SceneObject card, DebugFeature feature, string text)
    {
        var row = PutRow(card);
        row.PutLabel("Text", text, SmallBuilding.TextSize).Object.Add<SizeHints>(static hints => hints.FlexibleWidth = 1);
        var toggle = row.PutSmallToggle($"{feature}");
        toggle.Changed += on => Data.SaveDebugFeatureSettings(feature, on);
        toggles.Add((feature, toggle));
    }
}
