using DesignSystem.Tokens;

namespace InstructionsPlatform.Chrome.Popups;

/// <summary>
/// The design of the pop-up with a given name. Templates define them: <c>[Template("PopupData/" + name)]</c> on a class whose
/// "Make" returns the data.
/// </summary>
public sealed record PopupData
{
    /// <summary>The beginning of all template names.</summary>
    public const string Folder = "PopupData/";

    /// <summary>The key of texts that come with the request.</summary>
    public const string Custom = "CUSTOM";

    /// <summary>Pop-ups with a higher priority are shown first.</summary>
    public int Priority { get; init; }

    /// <summary>The keys of the texts. Texts and buttons without a key are left out.</summary>
    public PopupTexts Terms { get; init; } = new();

    /// <summary>The texts for keys that are <see cref="Custom"/>.</summary>
    public PopupTexts CustomTexts { get; init; } = new();

    /// <summary>The name of the packaged picture; null for a pop-up without one.</summary>
    public string? Image { get; init; }

    /// <summary>The sign for the kind of problem, beside which the picture stands in a landscape; null for a picture on its own.</summary>
    public string? Sign { get; init; }

    public Types.ColorStyle PrimaryButtonColorStyle { get; init; }
    public Types.Appearance PrimaryButtonAppearance { get; init; } = Types.Appearance.ElevatedNoShadow;
    public Types.ColorStyle SecondaryButtonColorStyle { get; init; } = Types.ColorStyle.SecondaryOnWhite;
    public Types.Appearance SecondaryButtonAppearance { get; init; } = Types.Appearance.Filled;

    /// <summary>If it is not set, the manager's default is used.</summary>
    public Types.ColorStyle? BackgroundColorStyle { get; init; }

    /// <summary>Shows a switch that drops all waiting developer messages; it is on at first.</summary>
    public bool ClearQueueToggle { get; init; }

    public string PrimaryButtonClick { get; init; } = "PopupData.PrimaryButtonClick";
    public string SecondaryButtonClick { get; init; } = "PopupData.SecondaryButtonClick";
    public string CloseButtonClick { get; init; } = "PopupData.CloseButtonClick";
}
