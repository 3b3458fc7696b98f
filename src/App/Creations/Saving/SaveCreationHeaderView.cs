using App.Toys.Levels;
using App.UI.Decorations;
using App.Utility;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;

namespace App.Creations.Saving;

/// <summary>A creation's title, in the colours of the game mode in which it was played.</summary>
public sealed class SaveCreationHeaderView : Component
{
    /// <summary>The most characters that fit on the card.</summary>
    private const int LongestTitle = 30;

    /// <summary>The character that some keyboards insert as an apostrophe.</summary>
    private const char RightQuotationMark = '\u2019';

    private readonly CreationTitleValidator creationTitleInputValidator = new();
    private GameModeEventDataCollection gameModes = null!;

    [field: Designed] public TextInput CreationTitleInput { get; set; } = null!;
    [field: Designed] public Button CreationTitleButton { get; set; } = null!;
    [field: Designed] public LineIcon CreationTitleIcon { get; set; } = null!;
    [field: Designed] public Shape Background { get; set; } = null!;
    [field: Designed] public Swirl SwirlImage { get; set; } = null!;
    [field: Designed] public Color UserInputTextColor { get; set; } = ColorLibrary.AlmostBlack;
    [field: Designed] public Color PlaceholderTextColor { get; set; } = ColorLibrary.Blue;

    public void InjectDependencies(GameModeEventDataCollection gameModes) => this.gameModes = gameModes;

    public void UpdateHeaderAppearance(int gameModeActiveHex)
    {
        var look = gameModes.GetGameModeEventDataFromActiveHex(gameModeActiveHex)?.GameModeViewData;
        Background.Tint = look?.BackgroundColor ?? ColorLibrary.AlmostWhite;
        SwirlImage.Object.Active = look is not null;
        if (look is not null) SwirlImage.SetColors(look.SwirlArmsColor);
        var ink = ColorLibrary.InkOn(Background.Tint);
        CreationTitleInput.Ink = look is null ? UserInputTextColor : ink;
        CreationTitleInput.Hint!.Get<Label>()!.Tint = CreationTitleIcon.Tint = look is null ? PlaceholderTextColor : ink;
    }

    public void Show(string title, bool isEditable)
    {
        CreationTitleInput.Text = title;
        (CreationTitleInput.Usable, CreationTitleButton.Object.Active) = (isEditable, isEditable);
        CreationTitleInput.Rect.Fill(4, 0, isEditable ? CreationTitleButton.Rect.Width - 8 : 4);
        CreationTitleInput.Label!.Align = isEditable ? TextAlign.Left : TextAlign.Centre;
    }

    protected override void Created()
    {
        CreationTitleInput.Limit = LongestTitle;
        CreationTitleInput.Filter = (text, at, typed) =>
            creationTitleInputValidator.ValidateInput(text, at, typed == RightQuotationMark ? '\'' : typed);
        CreationTitleButton.Clicked += CreationTitleInput.Select;
    }
}
