using DesignSystem.Tokens;

namespace InstructionsPlatform.Chrome.Popups;

/// <summary>
/// How a pop-up of some name looks. A designer's data: <c>[Template("PopupData/" + name)]</c> on a class whose "Make" gives it.
/// </summary>
public sealed record PopupData
{
    /// <summary>Where their names begin.</summary>
    public const string Folder = "PopupData/";

    /// <summary>Stands for a text that each request brings along.</summary>
    public const string Custom = "CUSTOM";

    /// <summary>The highest is shown first.</summary>
    public int Priority { get; init; }

    /// <summary>The keys of the texts. Without a key there is no such text, and no such button.</summary>
    public PopupTexts Terms { get; init; } = new();

    /// <summary>Where a key is <see cref="Custom"/>.</summary>
    public PopupTexts CustomTexts { get; init; } = new();

    /// <summary>The sign beside the house in the picture; none for a pop-up of words only.</summary>
    public string? Image { get; init; }

    public Types.ColorStyle PrimaryButtonColorStyle { get; init; }
    public Types.Appearance PrimaryButtonAppearance { get; init; } = Types.Appearance.ElevatedNoShadow;
    public Types.ColorStyle SecondaryButtonColorStyle { get; init; } = Types.ColorStyle.SecondaryOnWhite;
    public Types.Appearance SecondaryButtonAppearance { get; init; } = Types.Appearance.Filled;

    /// <summary>Unset, the manager's.</summary>
    public Types.ColorStyle? BackgroundColorStyle { get; init; }

    /// <summary>Offers to drop all waiting messages for developers, and begins with that choice.</summary>
    public bool ClearQueueToggle { get; init; }

    public string PrimaryButtonClick { get; init; } = "PopupData.PrimaryButtonClick";
    public string SecondaryButtonClick { get; init; } = "PopupData.SecondaryButtonClick";
    public string CloseButtonClick { get; init; } = "PopupData.CloseButtonClick";
}
